#include "field/map/layers.h"

#include <algorithm>
#include <string>

#include "data/tables/map_files.h"
#include "field/actors/crossings.h"
#include "field/actors/terrain.h"
#include "field/map/map_file.h"
#include "runtime/log.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kTileCount = 5000;
constexpr int kEmpty = 0xffff;
constexpr int kNumberBytes = 2;  ///< size of a tile number in a file
/// Index of the upper sheet's first tile in the table of terrains, for maps with whole tiles and
/// for maps with quarter tiles.
constexpr int kFirstUpperTile = 1156, kFirstUpperQuarterTile = 1200;

struct Size {
    int width = 0, height = 0;
};

/// Reads the layer's size from the start of its file. Returns 0 x 0 if the layer is larger than a
/// map can be, or if the file is too short for it.
Size read_size(MapFile& file, int bytes_per_cell) {
    const Size size{file.u16(), file.u16()};
    const bool fits = size.width <= kMaxMapSize && size.height <= kMaxMapSize;
    const auto cells = static_cast<std::size_t>(size.width) * static_cast<std::size_t>(size.height);
    if (fits && cells * static_cast<std::size_t>(bytes_per_cell) <= file.bytes_left()) return size;
    rt::log("map layer of " + std::to_string(size.width) + " x " + std::to_string(size.height) +
            " cells is damaged");
    return {};
}

/// Calls `put(x, y)` for every cell, in the order in which the file stores them.
template <class Put>
void for_each_cell(Size size, Put put) {
    for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width; ++x) put(x, y);
    }
}

int tile_terrain(const GameLib& app, int tile) {
    return tile >= 0 && tile < kTileCount ? app.chgWlk[tile] : -1;
}

using TilePatterns = std::vector<Array<int16_t, 4>>;

/// Reads which quarter tiles make up each pattern of a layer.
TilePatterns read_tile_patterns(const GameLib& app, MapFileKind kind, MapId map) {
    MapFile file = map_data_read(app, kind, map);
    if (!file.exists()) return {};
    const auto count = static_cast<std::size_t>(file.u16());
    constexpr std::size_t kPatternBytes = 4 * kNumberBytes;
    if (count * kPatternBytes > file.bytes_left()) return {};
    TilePatterns patterns(count);
    for (auto& pattern : patterns) {
        for (int16_t& quarter_tile : pattern) quarter_tile = static_cast<int16_t>(file.u16());
    }
    return patterns;
}

/// Reads the quarter tiles of the base layer's patterns, and appends a pattern for empty ground.
/// That pattern also fills the area outside the map.
void read_base_patterns(GameLib& app, MapId map) {
    app.map_dat_put_parts = read_tile_patterns(app, kBasePatterns, map);
    app.map_convert_flg = !app.map_dat_put_parts.empty();
    if (!app.map_convert_flg) return;
    const auto empty = static_cast<int16_t>(GDAT::map_null_parts_idx_tbl[map]);
    app.map_dat_put_parts.push_back({empty, empty, empty, empty});
}

using LayerCells = Array<int16_t, kMaxMapSize, kMaxMapSize>;

void read_extra_layer(GameLib& app, MapFileKind kind, MapId map, LayerCells& patterns,
                      LayerCells& terrains) {
    MapFile file = map_data_read(app, kind, map);
    for (auto& column : patterns) column.fill(-1);
    for (auto& column : terrains) column.fill(-1);
    if (!file.exists()) return;
    const int upper = app.map_convert_flg ? kFirstUpperQuarterTile : kFirstUpperTile;
    for_each_cell(read_size(file, kNumberBytes), [&](int x, int y) {
        const int tile = file.i16();
        patterns[x][y] = static_cast<int16_t>(tile);
        terrains[x][y] = static_cast<int16_t>(tile_terrain(app, tile == -1 ? 0 : upper + tile));
    });
}

void read_plain_layer(const GameLib& app, MapFileKind kind, MapId map, LayerCells& patterns) {
    MapFile file = map_data_read(app, kind, map);
    for (auto& column : patterns) column.fill(-1);
    if (!file.exists()) return;
    for_each_cell(read_size(file, kNumberBytes),
                  [&](int x, int y) { patterns[x][y] = static_cast<int16_t>(file.u16()); });
}

/// Stores a facility that the mini map marks, if there is one at this cell. Facilities are values
/// of 16 and above in the height layer. Returns whether the facility also takes up the next cell.
bool add_facility(GameLib& app, Size size, int x, int y) {
    const int height = app.map_dat_height[x][y];
    constexpr int kFirstFacility = 16, kMaxFacilities = 20;
    if (height < kFirstFacility || app.mini_map_sisetu_data_idx >= kMaxFacilities) return false;
    const bool is_wide = x + 1 < size.width && app.map_dat_height[x + 1][y] == height;
    const int right = is_wide ? x + 1 : x, kind = height - kFirstFacility;
    app.mini_map_sisetu_data_tbl[app.mini_map_sisetu_data_idx] = {
        static_cast<int16_t>(right), static_cast<int16_t>(y), static_cast<int16_t>(kind),
        static_cast<int16_t>(is_wide)};
    ++app.mini_map_sisetu_data_idx;
    return is_wide;
}

/// Stores the facilities for the mini map.
void store_facilities(GameLib& app, Size size) {
    app.mini_map_sisetu_data_idx = 0;
    for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width; ++x) {
            const bool is_wide = add_facility(app, size, x, y);
            if (is_wide) ++x;  // skip its second cell
        }
    }
}

}  // namespace

void gctrl_map_ptn_tbl_get(GameLib& app, MapId map) {
    MapFile file = map_data_read(app, kBaseLayer, map);
    const Size size = file.exists() ? read_size(file, kNumberBytes) : Size{};
    app.map_size_x = static_cast<int16_t>(size.width);
    app.map_size_y = static_cast<int16_t>(size.height);
    app.sys->world_cells = {};
    for_each_cell(size, [&](int x, int y) {
        const int tile = file.u16();
        app.map_data_put[x][y] = tile;
        constexpr int kTileOfEmptyCells = kTileCount - 1;
        app.map_data[x][y] = tile_terrain(app, tile == kEmpty ? kTileOfEmptyCells : tile);
    });
    read_base_patterns(app, map);
}

void map_ex_ptn_tbl_get(GameLib& app, MapId map) {
    gameSystem& sys = *app.sys;
    if (app.map_convert_flg) {
        app.map_dat_put_k_parts = read_tile_patterns(app, kExtraPatterns, map);
        app.map_dat_put_k2_parts = read_tile_patterns(app, kUpperPatterns, map);
        app.map_dat_put_k3_parts = read_tile_patterns(app, kExtraPatterns2, map);
    }
    read_extra_layer(app, kExtraLayer, map, app.map_ex_data, app.map_ex_data_hit);
    read_extra_layer(app, kExtraLayer2, map, app.map_ex_data2, app.map_ex_data2_hit);
    read_plain_layer(app, kUpperLayer, map, app.map_ex2_data);
    for (auto& column : app.mapMoveData) column.fill(-1);

    CreateMLCData(app, map_data_read(app, kCrossings, map).remaining_bytes());
    if (sys.MLCDataTbl.empty()) return;
    read_plain_layer(app, kCrossingLayer, map, sys.map_data_MLC1);
    read_plain_layer(app, kCrossingLayer2, map, sys.map_data_MLC2);
    if (!app.map_convert_flg) return;
    app.map_dat_put_mlc1_parts = read_tile_patterns(app, kCrossingPatterns, map);
    app.map_dat_put_mlc2_parts = read_tile_patterns(app, kCrossingPatterns2, map);
}

void map_emy_tbl_get(GameLib& app, MapId map) {
    MapFile file = map_data_read(app, kEncounters, map);
    app.map_emy_flg = file.exists();
    const Size size = file.exists() ? read_size(file, 1) : Size{};
    for_each_cell(size,
                  [&](int x, int y) { app.map_emy_data[x][y] = static_cast<int8_t>(file.u8()); });
    app.map_emy_data_x_ed = size.width;
    app.map_emy_data_y_ed = size.height;
}

void gctrl_map_height_get(GameLib& app, MapId map) {
    constexpr int kNoFloorByte = 255;
    // Crossings with the levels 0 and 1, 1 and 2, 2 and 3, and 3 and 4.
    constexpr int kFirstCrossing = 11, kLastCrossing = 14;
    MapFile file = map_data_read(app, kHeights, map);
    for (auto& column : app.map_dat_height) column.fill(0);
    for (auto& column : app.map_dat_heightMLC) column.fill(kNoCrossing);
    const Size size = file.exists() ? read_size(file, 1) : Size{};
    for_each_cell(size, [&](int x, int y) {
        const int byte = file.u8();
        const int value = byte == kNoFloorByte ? kNoFloor : byte;
        const bool is_crossing = value >= kFirstCrossing && value <= kLastCrossing;
        const int lower_level = value - kFirstCrossing;
        app.map_dat_height[x][y] = static_cast<int8_t>(is_crossing ? lower_level + 1 : value);
        if (is_crossing) app.map_dat_heightMLC[x][y] = static_cast<int8_t>(lower_level);
    });
    HeightCreateMLCData(app);
    store_facilities(app, size);
}

void gctrl_map_stop_get(GameLib& app, MapId map) {
    constexpr std::size_t kAreaBytes = 4 * kNumberBytes;  // its left, top, right and bottom edge
    MapFile file = map_data_read(app, kScrollStops, map);
    const int count = file.u8();
    const bool is_valid = count <= static_cast<int>(app.scr_stop.size()) &&
                          static_cast<std::size_t>(count) * kAreaBytes <= file.bytes_left();
    app.scr_stop_cnt = static_cast<int8_t>(is_valid ? count : 0);
    app.scr_stop_idx = -1;
    const int unit = app.map_convert_flg ? kCellSize / 2 : kCellSize;
    for (int i = 0; i < app.scr_stop_cnt; ++i) {
        for (int16_t& edge : app.scr_stop[i]) edge = static_cast<int16_t>(file.u16() * unit);
    }
}

void gctrl_map_worp_get(GameLib& app, MapId map) {
    MapFile file = map_data_read(app, kWarps, map);
    const int count = file.u8();
    constexpr int kBytes = 15;
    const bool is_valid = count <= static_cast<int>(app.map_worp.size()) &&
                          static_cast<std::size_t>(count) * kBytes <= file.bytes_left();
    app.map_worp_cnt = static_cast<int8_t>(is_valid ? count : 0);
    for (int i = 0; i < app.map_worp_cnt; ++i) {
        for (int8_t& byte : app.map_worp[i]) byte = static_cast<int8_t>(file.u8());
    }
}

void read_box_cells(GameLib& app, MapId map) {
    MapFile file = map_data_read(app, kBoxCells, map);
    auto& cells = app.sys->box_cells;
    cells.clear();
    while (file.bytes_left() >= 2) {
        const int x = file.u8();
        cells.push_back({x, file.u8()});
    }
}

}  // namespace seirinki

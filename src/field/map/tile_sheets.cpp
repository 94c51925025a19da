#include "field/map/tile_sheets.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <utility>
#include <vector>

#include "data/engine/tiles.h"
#include "render/images.h"
#include "render/render_state.h"
#include "render/textures.h"
#include "runtime/texture.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kColumns = 34, kTileSize = 30;

using Parts = std::vector<Array<int16_t, 4>>;

std::vector<const Parts*> layers_of_sheet(const GameLib& app, bool lower) {
    const bool crossings = !app.sys->MLCDataTbl.empty();
    std::vector<const Parts*> layers;
    if (lower) {
        layers = {&app.map_dat_put_parts};
        if (crossings) layers.push_back(&app.map_dat_put_mlc1_parts);
    } else {
        layers = {&app.map_dat_put_k_parts, &app.map_dat_put_k2_parts, &app.map_dat_put_k3_parts};
        if (crossings) layers.push_back(&app.map_dat_put_mlc2_parts);
    }
    return layers;
}

/// Sorts tiles into groups. Tiles of a cell that is drawn in one piece are in the same group,
/// because they have to stay together on the sheet.
class TileGroups {
  public:
    void add(int tile) {
        if (tile < 0) return;
        while (std::ssize(leaders_) <= tile) leaders_.push_back(-1);
        if (leaders_[tile] < 0) leaders_[tile] = tile;
    }
    bool has(int tile) const { return tile < std::ssize(leaders_) && leaders_[tile] >= 0; }
    void merge(int first, int second) { leaders_[leader(second)] = leader(first); }
    std::vector<std::vector<int>> all() {
        std::map<int, std::vector<int>> groups;
        for (int tile = 0; tile < std::ssize(leaders_); ++tile) {
            if (has(tile)) groups[leader(tile)].push_back(tile);
        }
        std::vector<std::vector<int>> all;
        for (auto& [leader, tiles] : groups) all.push_back(std::move(tiles));
        return all;
    }

  private:
    int leader(int tile) {
        while (leaders_[tile] != tile) tile = leaders_[tile] = leaders_[leaders_[tile]];
        return tile;
    }
    std::vector<int> leaders_;
};

TileGroups used_tiles(const GameLib& app, bool lower) {
    TileGroups groups;
    for (const Parts* layer : layers_of_sheet(app, lower)) {
        for (const Array<int16_t, 4>& parts : *layer) {
            for (const int part : parts) groups.add(part);
            if (is_whole_on_sheet(parts)) groups.merge(parts[0], parts[1]);
            for (const int column : {0, 1}) {
                if (is_column_on_sheet(parts, column))
                    groups.merge(parts[column], parts[column + 2]);
            }
        }
    }
    if (app.map_png_idx < 0) return groups;
    const int offset = SYSDAT::map_layer_ptn_ofs_tbl[lower ? 0 : 1];
    const TileSetMotion motion = SYSDAT::map_ani_ofs_tbl[app.map_png_idx];
    for (const MovingTile& moving : lower ? motion.lower : motion.upper) {
        if (!groups.has(moving.pattern - offset)) continue;
        for (const int picture : moving.pictures) groups.add(picture - offset);
    }
    return groups;
}

/// The rectangle that a group of tiles takes up on the complete sheet, in tiles.
struct Block {
    explicit Block(std::vector<int> group) : tiles(std::move(group)) {
        for (const int tile : tiles) {
            const int x = tile % kColumns, y = tile / kColumns;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = std::max(bottom, y + 1);
        }
    }
    int width() const { return right - left; }
    int height() const { return bottom - top; }

    std::vector<int> tiles;
    int left = kColumns, top = 1 << 16, right = 0, bottom = 0;
};

}  // namespace

bool is_column_on_sheet(const Array<int16_t, 4>& parts, int column) {
    return parts[column] >= 0 && parts[column + 2] == parts[column] + kColumns;
}

bool is_whole_on_sheet(const Array<int16_t, 4>& parts) {
    return parts[0] % kColumns + 1 < kColumns && parts[1] == parts[0] + 1 &&
           is_column_on_sheet(parts, 0) && is_column_on_sheet(parts, 1);
}

void load_tile_sheet(GameLib& app, int image, const std::string& name) {
    const bool lower = image == kLowerSheet;
    if (app.sys->draw) app.sys->draw->tile_remap[lower ? 0 : 1].clear();
    if (!app.sys->draw || !app.map_convert_flg) {
        if (image_set_png(app, name, image) == -1) image_delete(app, image);
        return;
    }

    std::vector<Block> blocks;
    for (auto& group : used_tiles(app, lower).all()) blocks.emplace_back(std::move(group));
    std::ranges::stable_sort(blocks, std::ranges::greater{}, &Block::height);
    std::vector<std::int16_t> new_tiles;
    std::vector<rt::PicturePiece> pieces;
    // The new sheet is filled row by row. The next row begins at `next`.
    int x = 0, y = 0, next = 0;
    for (const Block& block : blocks) {
        if (x + block.width() > kColumns) x = 0, y = next;
        next = std::max(next, y + block.height());
        pieces.push_back({kTileSize * block.left, kTileSize * block.top, kTileSize * block.width(),
                          kTileSize * block.height(), kTileSize * x, kTileSize * y});
        for (const int tile : block.tiles) {
            if (std::ssize(new_tiles) <= tile) new_tiles.resize(static_cast<std::size_t>(tile) + 1);
            new_tiles[tile] = static_cast<std::int16_t>(
                (y + tile / kColumns - block.top) * kColumns + x + tile % kColumns - block.left);
        }
        x += block.width();
    }
    app.sys->draw->tile_remap[lower ? 0 : 1] = std::move(new_tiles);
    app.sys->shared_data.all_img[image] = compose_texture(app, image, name, kColumns * kTileSize,
                                                          std::max(next, 1) * kTileSize, pieces);
}

int loaded_tile(const GameLib& app, int image, int tile) {
    if (!app.sys->draw) return tile;
    const auto& new_tiles = app.sys->draw->tile_remap[image == kLowerSheet ? 0 : 1];
    return tile < std::ssize(new_tiles) ? new_tiles[tile] : tile;
}

}  // namespace seirinki

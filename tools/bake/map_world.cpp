#include <algorithm>
#include <array>
#include <optional>
#include <set>
#include <span>
#include <string_view>
#include <utility>

#include "bake/map_compiler.h"

namespace bake {
namespace {

constexpr int kNoTile = -1;
constexpr int kSheetTiles = 1156;  ///< tiles of the ground's sheet, and of the landmarks' sheet
constexpr int kLandFileHeader = 140;

using Layer = std::vector<std::vector<int>>;  ///< tile numbers by row and column

// Offsets of neighbouring cells
constexpr std::array<Cell, 4> kAdjacent{
    {{0, -1}, {1, 0}, {0, 1}, {-1, 0}}};  ///< above, right, below, left
constexpr std::array<Cell, 4> kDiagonal{{{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}};

/// Returns a pseudo-random number for each cell. Its upper bits are the most random ones.
unsigned cell_hash(int x, int y) { return (x * 73856093U ^ y * 19349663U) * 2654435761U; }

class WorldCompiler {
  public:
    WorldCompiler(const MapText& map, const Tiles& ground, const Tiles& objects)
        : map_(map), ground_(ground), objects_(objects) {}

    MapFiles compile() const {
        Layer ground = empty_layer();
        for (int y = 0; y < map_.height(); ++y) {
            for (int x = 0; x < map_.width(); ++x) ground[y][x] = ground_at(x, y);
        }
        Layer landmarks = empty_layer();
        for (const MapObject& object : map_.objects) place_landmark(landmarks, object);
        return {{"_mp", layer_file(ground)},
                {"_1_mp", layer_file(with_roads(landmarks))},
                {"_cel_mp", lands_file()}};
    }

  private:
    Layer empty_layer() const {
        return Layer(map_.height(), std::vector<int>(map_.width(), kNoTile));
    }

    std::string layer_file(const Layer& layer) const {
        std::string file;
        append_int16(file, map_.width());
        append_int16(file, map_.height());
        for (const std::vector<int>& row : layer) {
            for (const int tile_id : row) append_int16(file, tile_id);
        }
        return file;
    }

    int ground_at(int x, int y) const {
        const Tile& tile = ground_tile(map_, ground_, x, y);
        // The shore of the sea, or the bends of a region.
        const std::string& edge = map_.letters.at(letter_at(map_, x, y)).second_tile;
        if (edge.empty()) return varied_tile(tile, x, y);
        return tile.terrain == kSea ? sea_tile(tile, edge, x, y) : region_tile(tile, edge, x, y);
    }

    static std::string shore_beside(const std::string& ground) {
        if (ground == "far-sand") return "desert-shore";
        return ground == "far-snow" ? "snow-shore" : "grass-shore";
    }

    /// Returns the kind of shore, which matches the adjacent land. If there are two kinds of land,
    /// or only cliffs, returns `fallback`, the kind that the map's text gives for this letter of
    /// the sea.
    std::string shore_kind(const std::string& fallback, int x, int y) const {
        const auto shores_beside = [&](std::span<const Cell> offsets) {
            std::set<std::string> shores;
            for (const auto& [dx, dy] : offsets) {
                const std::string& ground = ground_tile(map_, ground_, x + dx, y + dy).ground;
                if (is_land(x + dx, y + dy) && ground != "any") shores.insert(shore_beside(ground));
            }
            return shores;
        };
        std::set<std::string> shores = shores_beside(kAdjacent);
        if (shores.empty()) shores = shores_beside(kDiagonal);
        return shores.size() == 1 ? *shores.begin() : fallback;
    }

    /// Returns the tile for land, which varies from cell to cell. Woods and mountains have no upper
    /// edge if the cell above is of the same kind.
    int varied_tile(const Tile& tile, int x, int y) const {
        const bool is_same_above = letter_at(map_, x, y - 1) == letter_at(map_, x, y);
        const int random = static_cast<int>(cell_hash(x, y) >> 30);  // 0 to 3
        // Not all ground has four variants, so take the next lower one that exists.
        for (int number = random; number >= 0; --number) {
            const std::string variant = std::to_string(number);
            const auto joined = tile.series.find(series_key(variant, is_same_above ? "1" : "0"));
            if (joined != tile.series.end()) return joined->second;
            // Other drawings don't depend on the cell above.
            const auto found = tile.series.find(series_key(variant, ""));
            if (found != tile.series.end()) return found->second;
        }
        return tile.tile_ids[0];
    }

    /// Whether the cell counts as land for shores. Reefs have no shore.
    bool is_land(int x, int y) const {
        const Tile& tile = ground_tile(map_, ground_, x, y);
        return tile.terrain != kSea && tile.ground != "sea";
    }

    /// Returns the tile for sea, which shows a shore where there is land beside it. `default_shore`
    /// is the kind of shore that is used if the adjacent land doesn't determine it.
    int sea_tile(const Tile& sea, const std::string& default_shore, int x, int y) const {
        std::string corners;
        for (const Quarter& corner : kQuarters)
            corners += land_at_corner(x, y, corner.dx(), corner.dy());
        if (corners == "0000") return open_sea_tile(sea, x, y);
        return tile_in_series(shore_kind(default_shore, x, y), corners, x, y);
    }

    /// Returns where there is land at a corner of a cell: 0 = none, 1 = beside the cell, 2 = above
    /// or below it, 3 = both, 4 = only diagonally
    char land_at_corner(int x, int y, int dx, int dy) const {
        const bool is_beside = is_land(x + dx, y), is_vertical = is_land(x, y + dy);
        if (is_beside) return is_vertical ? '3' : '1';
        if (is_vertical) return '2';
        return is_land(x + dx, y + dy) ? '4' : '0';
    }

    /// Returns the tile for open sea, which occasionally shows some detail. The world map wraps
    /// around, so its edges have to match.
    int open_sea_tile(const Tile& sea, int x, int y) const {
        constexpr int kWrapWidth = 18;
        // The chances of the details, added up, out of 4096.
        constexpr std::array kDetailLimits{90, 130, 142, 145};
        const unsigned hash =
            cell_hash(x % (map_.width() - kWrapWidth), y % (map_.height() - kWrapWidth));
        const int chance = static_cast<int>(hash >> 20);  // 0 to 4095
        const auto detail = std::ranges::upper_bound(kDetailLimits, chance) - kDetailLimits.begin();
        if (detail == std::ssize(kDetailLimits) || !ground_.contains("open-sea"))
            return sea.tile_ids[0];
        // The first drawing has no number.
        const std::string number = detail == 0 ? "" : std::to_string(detail);
        return tile_in_series("open-sea", series_key(number, ""), x, y);
    }

    /// Returns the tile for a region. A region has tiles for its corners, its sides and its middle.
    /// If only a diagonal neighbour belongs to other land, a tile from `bends` shows that land in
    /// one corner. Cliffs count as part of every region.
    int region_tile(const Tile& tile, const std::string& bends, int x, int y) const {
        const auto is_same_region = [&](int dx, int dy) {
            const std::string& beside = ground_tile(map_, ground_, x + dx, y + dy).ground;
            return beside == tile.ground || beside == "any" || !is_land(x + dx, y + dy);
        };
        // The keys of the drawings are their positions in the drawing of the whole region.
        const std::string kStart = "0", kMiddle = "30", kEnd = "60";
        const auto position = [&](bool continues_before, bool continues_after) {
            if (!continues_before) return kStart;
            return continues_after ? kMiddle : kEnd;
        };
        const std::string column = position(is_same_region(-1, 0), is_same_region(1, 0));
        const std::string row = position(is_same_region(0, -1), is_same_region(0, 1));
        if (column == kMiddle && row == kMiddle) {
            for (const Quarter& corner : kQuarters) {
                if (is_same_region(corner.dx(), corner.dy())) continue;
                // In `bends`, the position at the start is left out.
                const std::string key =
                    series_key(corner.right ? kEnd : "", corner.low ? kEnd : "");
                return tile_in_series(bends, key, x, y);
            }
        }
        return tile.series.at(series_key(column, row));
    }

    int tile_in_series(const std::string& name, const std::string& key, int x, int y) const {
        const auto tile = ground_.find(name);
        if (tile == ground_.end()) fail_at(x, y, "there is no ground tile " + name);
        const auto found = tile->second.series.find(key);
        if (found == tile->second.series.end())
            fail_at(x, y, "the tile " + name + " has no drawing that fits the cells around it");
        return found->second;
    }

    /// Returns the sides on which a road continues: '1' or '0' for above, right, below and left.
    std::string road_sides(int x, int y, const std::set<std::pair<int, int>>& gates) const {
        std::string sides(kAdjacent.size(), '0');
        const auto connect = [&](const std::set<std::pair<int, int>>& cells) {
            for (std::size_t side = 0; side < kAdjacent.size(); ++side) {
                if (cells.contains({x + kAdjacent[side].x, y + kAdjacent[side].y}))
                    sides[side] = '1';
            }
        };
        connect(map_.roads);
        // The end of a road is connected to every gate beside it. A road that already connects two
        // or more neighbours is only connected to a gate directly above it.
        constexpr int kAbove = 0;
        if (std::ranges::count(sides, '1') < 2)
            connect(gates);
        else if (gates.contains({x, y - 1}))
            sides[kAbove] = '1';
        return sides;
    }

    /// Returns the landmarks and the roads between them. Each road is connected with the roads next
    /// to it. A road with an open end is connected to the gate of a place next to it.
    Layer with_roads(const Layer& landmarks) const {
        Layer layer = landmarks;
        const auto gates = gate_cells();
        const auto tile = objects_.find("road");
        for (const auto& [x, y] : map_.roads) {
            if (landmarks[y][x] != kNoTile) continue;
            const std::string sides = road_sides(x, y, gates);
            if (tile == objects_.end() || !tile->second.series.contains(sides))
                fail_at(x, y, "there is no drawing for a road that connects these cells");
            layer[y][x] = tile->second.series.at(sides);
        }
        const auto road_to_gate = objects_.find("road-to-gate");
        if (road_to_gate == objects_.end()) return layer;
        // Lead roads to gates that are two cells wide, between these two cells.
        for (const MapObject& object : map_.objects) {
            const Tile& place = objects_.at(object.name);
            if (!can_be_entered(object.name) || place.width != 2) continue;
            const int x = to_cell(object.x), y = to_cell(object.y) + place.height;
            if (!map_.roads.contains({x, y}) || landmarks[y][x + 1] != kNoTile) continue;
            const std::optional<std::string> start = road_start(x, y);
            if (!start) continue;
            layer[y][x] = road_to_gate->second.series.at(*start + "left");
            layer[y][x + 1] = road_to_gate->second.series.at(*start + "right");
        }
        return layer;
    }

    /// Returns from where a road comes that leads to a gate above this cell and the next one on the
    /// right: "west", "east", "below", or "past" if it passes the gate. Returns nothing if no
    /// drawing fits the road.
    std::optional<std::string> road_start(int x, int y) const {
        const auto is_road = [&](int at_x, int at_y) { return map_.roads.contains({at_x, at_y}); };
        const bool is_west = is_road(x - 1, y), is_east = is_road(x + 1, y);
        const bool is_below = is_road(x, y + 1);
        if (is_below && (is_west || is_east)) return std::nullopt;
        // In the east, the road has to continue beyond the gate, without a branch below the gate.
        if (is_east && (!is_road(x + 2, y) || is_road(x + 1, y + 1))) return std::nullopt;
        if (is_below) return "below";
        if (is_west) return is_east ? "past" : "west";
        if (is_east) return "east";
        return std::nullopt;
    }

    /// Whether the party can enter a landmark, or only walk past it.
    static bool can_be_entered(std::string_view name) { return name.starts_with("see-"); }

    /// Returns the cells through which the party enters places: the middle of their lowest rows.
    std::set<std::pair<int, int>> gate_cells() const {
        std::set<std::pair<int, int>> gates;
        for (const MapObject& object : map_.objects) {
            const Tile& tile = objects_.at(object.name);
            if (can_be_entered(object.name))
                gates.emplace(to_cell(object.x) + (tile.width - 1) / 2,
                              to_cell(object.y) + tile.height - 1);
        }
        return gates;
    }

    void place_landmark(Layer& layer, const MapObject& object) const {
        const int left = to_cell(object.x), top = to_cell(object.y);
        const auto found = objects_.find(object.name);
        if (found == objects_.end()) fail_at(left, top, "there is no thing " + object.name);
        const Tile& tile = found->second;
        for (int row = 0; row < tile.height; ++row) {
            for (int column = 0; column < tile.width; ++column) {
                const int x = left + column, y = top + row;
                if (x < 0 || y < 0 || x >= map_.width() || y >= map_.height())
                    fail_at(x, y, object.name + " reaches beyond the edge of the map");
                layer[y][x] = tile.id_at(column, row);
            }
        }
    }

    /// Returns the kind of land of every tile: first those of the ground, then those of landmarks.
    std::string lands_file() const {
        std::string lands(kLandFileHeader + 2 * kSheetTiles, static_cast<char>(kWall));
        const auto set_land = [&](int tile_id, int terrain) {
            lands[kLandFileHeader + tile_id] = static_cast<char>(terrain);
        };
        std::set<int> ground_tiles;
        int first_sea = kSheetTiles;
        for (const auto& [name, tile] : ground_) {
            for (const auto& [key, tile_id] : tile.series) {
                set_land(tile_id, tile.terrain);
                ground_tiles.insert(tile_id);
                if (tile.terrain == kSea) first_sea = std::min(first_sea, tile_id);
            }
        }
        // The game takes the first sea tile as the border between land and sea and doesn't treat it
        // as sea. Therefore an unused tile is put in front.
        int unused = first_sea - 1;
        while (ground_tiles.contains(unused)) --unused;
        if (unused >= 0) set_land(unused, kSea);
        for (const auto& [name, tile] : objects_) {
            if (can_be_entered(name)) {
                // The gate is in the middle of the lowest row. It may be two cells wide.
                for (int column = (tile.width - 1) / 2; column <= tile.width / 2; ++column)
                    set_land(kSheetTiles + tile.id_at(column, tile.height - 1), kOpen);
                continue;
            }
            for (const int tile_id : tile.tile_ids) set_land(kSheetTiles + tile_id, tile.terrain);
            // The other drawings of roads.
            for (const auto& [key, tile_id] : tile.series)
                set_land(kSheetTiles + tile_id, tile.terrain);
        }
        return lands;
    }

    const MapText& map_;
    const Tiles &ground_, &objects_;
};

}  // namespace

MapFiles compile_world(const MapText& map, const Tiles& ground, const Tiles& objects) {
    return WorldCompiler(map, ground, objects).compile();
}

}  // namespace bake

#include <algorithm>
#include <array>
#include <set>
#include <string_view>
#include <utility>

#include "bake/map_compiler.h"

namespace bake {
namespace {

constexpr int kEmpty = -1;
constexpr int kFirstLandmarkTile = 1156;  ///< the landmarks' first tile in the file of land kinds
constexpr int kLandFileHeader = 140;
constexpr std::size_t kLayerHeader = 4;  ///< bytes of the map's size. Each cell then has two bytes.

class WorldCompiler {
  public:
    WorldCompiler(const MapText& map, const Tiles& ground, const Tiles& objects)
        : map_(map), ground_(ground), objects_(objects) {}

    MapFiles compile() const {
        std::string ground;
        append_int16(ground, map_.width());
        append_int16(ground, map_.height());
        std::string landmarks = ground;  // both layers begin with the size of the map
        for (int y = 0; y < map_.height(); ++y) {
            for (int x = 0; x < map_.width(); ++x) append_int16(ground, ground_at(x, y));
        }
        landmarks.resize(ground.size(), static_cast<char>(kEmpty));
        for (const MapObject& object : map_.objects) place_landmark(landmarks, object);
        add_roads(landmarks);
        return {{"_mp", ground}, {"_1_mp", landmarks}, {"_cel_mp", lands_file()}};
    }

  private:
    int ground_at(int x, int y) const {
        const Tile& tile = ground_tile(map_, ground_, x, y);
        const std::string& edges = map_.letters.at(letter_at(map_, x, y)).inner_tile;
        if (edges.empty()) return varied_tile(tile, x, y);
        return tile.terrain == kSea ? shore_tile(tile, shore_kind(edges, x, y), x, y)
                                    : region_tile(tile, edges, x, y);
    }

    static std::string shore_beside(const std::string& ground) {
        if (ground == "far-sand") return "desert-shore";
        return ground == "far-snow" ? "snow-shore" : "grass-shore";
    }

    /// Returns the kind of shore, which matches the adjacent land. If there are two kinds of land,
    /// or only cliffs, returns `fallback`, the kind that the map's text gives for this letter of
    /// the sea.
    std::string shore_kind(const std::string& fallback, int x, int y) const {
        const auto kinds = [&](std::initializer_list<Box> around) {
            std::set<std::string> found;
            for (const Box& to : around) {
                const std::string& ground = ground_tile(map_, ground_, x + to.x, y + to.y).ground;
                if (!is_land(x + to.x, y + to.y) || ground == "any") continue;
                found.insert(shore_beside(ground));
            }
            return found;
        };
        const auto adjacent = kinds({{0, -1}, {1, 0}, {0, 1}, {-1, 0}});
        const auto nearest =
            adjacent.empty() ? kinds({{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}) : adjacent;
        return nearest.size() == 1 ? *nearest.begin() : fallback;
    }

    /// Returns the tile for land, which varies from cell to cell. Woods and mountains have no upper
    /// edge if the cell above is of the same kind.
    int varied_tile(const Tile& tile, int x, int y) const {
        constexpr int kVariants = 4;
        const bool is_same_above = letter_at(map_, x, y - 1) == letter_at(map_, x, y);
        const unsigned hash = (x * 73856093U ^ y * 19349663U) * 2654435761U;
        for (int variant = static_cast<int>(hash >> 30) % kVariants; variant >= 0; --variant) {
            // The keys of drawings are "VARIANT ABOVE", or "VARIANT " if the cell above doesn't
            // matter.
            for (const char* above : {is_same_above ? " 1" : " 0", " "}) {
                const auto found = tile.series.find(std::to_string(variant) + above);
                if (found != tile.series.end()) return found->second;
            }
        }
        return tile.tile_ids[0];
    }

    /// Whether the cell counts as land for shores. Reefs have no shore.
    bool is_land(int x, int y) const {
        const Tile& tile = ground_tile(map_, ground_, x, y);
        return tile.terrain != kSea && tile.ground != "sea";
    }

    /// Returns the tile for sea. It depends on where there is land at each of its four corners:
    /// 0 = none, 1 = beside the cell, 2 = above or below it, 3 = both, 4 = only diagonally.
    int shore_tile(const Tile& sea, const std::string& edges, int x, int y) const {
        std::string form;
        for (int corner = 0; corner < 4; ++corner) {
            const int dx = corner % 2 ? 1 : -1, dy = corner / 2 ? 1 : -1;
            const int sides = is_land(x + dx, y) + 2 * is_land(x, y + dy);
            form += static_cast<char>('0' + (sides == 0 && is_land(x + dx, y + dy) ? 4 : sides));
        }
        return form == "0000" ? open_sea_tile(sea, x, y) : tile_in_series(edges, form, x, y);
    }

    /// Returns the tile for open sea, which occasionally shows some detail. The world map wraps
    /// around, so its edges have to match.
    int open_sea_tile(const Tile& sea, int x, int y) const {
        constexpr int kWrapWidth = 18, kChanceRange = 4096;
        // The chances of the variants, added up, out of `kChanceRange`.
        constexpr std::array kVariantLimits{90, 130, 142, 145};
        const auto details = ground_.find("open-sea");
        const unsigned column = x % (map_.width() - kWrapWidth),
                       row = y % (map_.height() - kWrapWidth);
        const unsigned hash = (column * 73856093U ^ row * 19349663U) * 2654435761U;
        const int chance = static_cast<int>(hash >> 20) % kChanceRange;
        const auto variant =
            std::ranges::upper_bound(kVariantLimits, chance) - kVariantLimits.begin();
        if (details == ground_.end() || variant == std::ssize(kVariantLimits))
            return sea.tile_ids[0];
        // The key of the first drawing has no number.
        return tile_in_series("open-sea", variant ? std::to_string(variant) + ' ' : " ", x, y);
    }

    /// Returns the tile for a region. A region has tiles for its corners, its sides and its middle.
    /// If only a diagonal neighbour belongs to other land, a tile from `bends` shows that land in
    /// one corner. Cliffs count as part of every region.
    int region_tile(const Tile& tile, const std::string& bends, int x, int y) const {
        const auto is_same_region = [&](int dx, int dy) {
            const std::string& beside = ground_tile(map_, ground_, x + dx, y + dy).ground;
            return beside == tile.ground || beside == "any" || !is_land(x + dx, y + dy);
        };
        // The keys of drawings are the offsets of the tile in the drawing of the whole region. In
        // `bends`, an offset of 0 is left out.
        const auto tile_offset = [](bool before, bool after) {
            if (!before) return "0";
            return after ? "30" : "60";
        };
        const std::string column = tile_offset(is_same_region(-1, 0), is_same_region(1, 0)),
                          row = tile_offset(is_same_region(0, -1), is_same_region(0, 1));
        if (column == "30" && row == "30") {
            if (!is_same_region(-1, -1)) return tile_in_series(bends, " ", x, y);
            if (!is_same_region(1, -1)) return tile_in_series(bends, "60 ", x, y);
            if (!is_same_region(-1, 1)) return tile_in_series(bends, " 60", x, y);
            if (!is_same_region(1, 1)) return tile_in_series(bends, "60 60", x, y);
        }
        return tile.series.at(column + ' ' + row);
    }

    int tile_in_series(const std::string& name, const std::string& form, int x, int y) const {
        const auto tile = ground_.find(name);
        if (tile == ground_.end()) fail_at(x, y, "there is no ground tile " + name);
        const auto found = tile->second.series.find(form);
        if (found == tile->second.series.end())
            fail_at(x, y, "the tile " + name + " has no drawing that fits the cells around it");
        return found->second;
    }

    static bool is_occupied(const std::string& layer, std::size_t cell) {
        const std::size_t at = kLayerHeader + 2 * cell;
        return layer[at] != kEmpty || layer[at + 1] != kEmpty;
    }

    /// Returns the sides on which a road continues: '1' or '0' for above, right, below and left.
    std::string road_form(int x, int y, const std::set<std::pair<int, int>>& gates) const {
        constexpr int kAbove = 0;
        constexpr Box kBeside[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
        std::string form(4, '0');
        const auto connect = [&](const std::set<std::pair<int, int>>& others) {
            for (int side = 0; side < 4; ++side) {
                const bool is_neighbour =
                    others.contains({x + kBeside[side].x, y + kBeside[side].y});
                if (is_neighbour) form[side] = '1';
            }
        };
        connect(map_.roads);
        // The end of a road is connected to every gate beside it. A road that already connects two
        // or more neighbours is only connected to a gate directly above it.
        if (std::ranges::count(form, '1') < 2) {
            connect(gates);
        } else if (gates.contains({x, y - 1})) {
            form[kAbove] = '1';
        }
        return form;
    }

    /// Connects each road with the roads next to it. A road with an open end is connected to the
    /// gate of a place next to it.
    void add_roads(std::string& layer) const {
        const std::string landmarks = layer;
        const auto gates = gate_cells();
        const auto tile = objects_.find("road");
        for (const auto& [x, y] : map_.roads) {
            if (is_occupied(landmarks, std::size_t(y) * map_.width() + x)) continue;
            const std::string form = road_form(x, y, gates);
            if (tile == objects_.end() || !tile->second.series.contains(form))
                fail_at(x, y, "there is no drawing for a road that connects these cells");
            set_tile(layer, x, y, tile->second.series.at(form));
        }
        add_roads_to_gates(layer, landmarks);
    }

    /// Leads roads to gates that are two cells wide, between these two cells.
    void add_roads_to_gates(std::string& layer, const std::string& landmarks) const {
        const auto tile = objects_.find("road-to-gate");
        if (tile == objects_.end()) return;
        const auto road = [&](int x, int y) { return map_.roads.contains({x, y}); };
        for (const MapObject& object : map_.objects) {
            const auto place = objects_.find(object.name);
            if (place == objects_.end() || !can_be_entered(object.name) || place->second.width != 2)
                continue;
            const int x = object.x / 2, y = object.y / 2 + place->second.height;
            const bool continues_east = road(x + 1, y);
            if (!road(x, y) || is_occupied(landmarks, std::size_t(y) * map_.width() + x + 1))
                continue;
            const bool comes_from_west = road(x - 1, y), comes_from_below = road(x, y + 1);
            const bool leads_on_east = continues_east && road(x + 2, y) && !road(x + 1, y + 1);
            const bool passes_gate = comes_from_west && leads_on_east && !comes_from_below;
            const bool has_one_way = comes_from_west + comes_from_below + continues_east == 1;
            const bool ends_at_gate = has_one_way && (!continues_east || leads_on_east);
            if (!passes_gate && !ends_at_gate) continue;
            std::string from = "east";
            if (comes_from_below) from = "below";
            if (comes_from_west) from = passes_gate ? "past" : "west";
            set_tile(layer, x, y, tile->second.series.at(from + "left"));
            set_tile(layer, x + 1, y, tile->second.series.at(from + "right"));
        }
    }

    /// Whether the party can enter a landmark, or only walk past it.
    static bool can_be_entered(std::string_view name) { return name.starts_with("see-"); }

    /// Returns the cells through which the party enters places: the middle of their lowest rows.
    std::set<std::pair<int, int>> gate_cells() const {
        std::set<std::pair<int, int>> gates;
        for (const MapObject& object : map_.objects) {
            const auto tile = objects_.find(object.name);
            if (tile == objects_.end() || !can_be_entered(object.name)) continue;
            gates.emplace(object.x / 2 + (tile->second.width - 1) / 2,
                          object.y / 2 + tile->second.height - 1);
        }
        return gates;
    }

    void set_tile(std::string& layer, int x, int y, int tile) const {
        std::string number;
        append_int16(number, tile);
        layer.replace(kLayerHeader + 2 * (std::size_t(y) * map_.width() + x), 2, number);
    }

    void place_landmark(std::string& layer, const MapObject& object) const {
        const int left = object.x / 2, top = object.y / 2;
        const auto tile = objects_.find(object.name);
        if (tile == objects_.end()) fail_at(left, top, "there is no thing " + object.name);
        for (int i = 0; i < tile->second.width * tile->second.height; ++i) {
            const int x = left + i % tile->second.width, y = top + i / tile->second.width;
            if (x < 0 || y < 0 || x >= map_.width() || y >= map_.height())
                fail_at(x, y, object.name + " reaches beyond the edge of the map");
            set_tile(layer, x, y, tile->second.tile_ids[i]);
        }
    }

    /// Returns the kind of land of every tile. The party enters a landmark through its gate, in the
    /// middle of its lowest row. A gate may be two cells wide.
    std::string lands_file() const {
        std::string file(kLandFileHeader + 2 * kFirstLandmarkTile, static_cast<char>(kWall));
        int first_sea = kFirstLandmarkTile;
        for (const auto& [name, tile] : ground_) {
            for (const auto& [form, number] : tile.series) {
                set_land(file, number, tile.terrain);
                if (tile.terrain == kSea) first_sea = std::min(first_sea, number);
            }
        }
        // The game takes the first sea tile as the border between land and sea and doesn't treat it
        // as sea. Therefore an unused tile is put in front.
        for (int unused = first_sea - 1; unused >= 0; --unused) {
            if (is_used(unused)) continue;
            set_land(file, unused, kSea);
            break;
        }
        for (const auto& [name, tile] : objects_) {
            if (can_be_entered(name)) {
                open_gate(file, tile);
                continue;
            }
            for (const int number : tile.tile_ids)
                set_land(file, kFirstLandmarkTile + number, tile.terrain);
            for (const auto& [form, number] : tile.series)
                set_land(file, kFirstLandmarkTile + number, tile.terrain);
        }
        return file;
    }
    static void set_land(std::string& file, int number, int terrain) {
        file[kLandFileHeader + number] = static_cast<char>(terrain);
    }
    static void open_gate(std::string& file, const Tile& tile) {
        const auto open = [&](int number) { set_land(file, kFirstLandmarkTile + number, kOpen); };
        if (tile.height == 1) {
            for (const auto& [form, number] : tile.series) open(number);
        }
        const int gate = tile.width * (tile.height - 1) + (tile.width - 1) / 2;
        open(tile.tile_ids[gate]);
        if (tile.width == 2) open(tile.tile_ids[gate + 1]);
    }
    bool is_used(int number) const {
        for (const auto& [name, tile] : ground_) {
            for (const auto& [form, other] : tile.series) {
                if (other == number) return true;
            }
        }
        return false;
    }

    const MapText& map_;
    const Tiles &ground_, &objects_;
};

}  // namespace

MapFiles compile_world(const MapText& map, const Tiles& ground, const Tiles& objects) {
    return WorldCompiler(map, ground, objects).compile();
}

}  // namespace bake

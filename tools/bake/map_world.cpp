#include <algorithm>
#include <array>
#include <set>
#include <string_view>
#include <utility>

#include "bake/map_compiler.h"

namespace bake {
namespace {

constexpr int kEmpty = -1;
constexpr int kUpperTiles = 1156;  ///< the landmarks' first tile in the file of land kinds
constexpr int kLandsHead = 140;

class WorldCompiler {
  public:
    WorldCompiler(const MapText& map, const Tiles& ground, const Tiles& things)
        : map_(map), ground_(ground), things_(things) {}

    MapFiles compile() const {
        std::string ground;
        add16(ground, map_.width());
        add16(ground, map_.height());
        std::string landmarks = ground;
        for (int y = 0; y < map_.height(); ++y) {
            for (int x = 0; x < map_.width(); ++x) add16(ground, ground_at(x, y));
        }
        landmarks.resize(ground.size(), static_cast<char>(kEmpty));
        for (const Thing& thing : map_.things) place(landmarks, thing);
        lay_roads(landmarks);
        return {{"_mp", ground}, {"_1_mp", landmarks}, {"_cel_mp", lands_file()}};
    }

  private:
    int ground_at(int x, int y) const {
        const Tile& tile = ground_tile(map_, ground_, x, y);
        const std::string& edges = map_.letters.at(letter_at(map_, x, y)).middle;
        if (edges.empty()) return standing(tile, x, y);
        return tile.land == kSea ? shore(tile, coast(edges, x, y), x, y)
                                 : region(tile, edges, x, y);
    }

    /// Returns the kind of shore, which matches the adjacent land. If there are two kinds of land,
    /// or only cliffs, returns `told`, the kind that the map's text gives for this letter of the
    /// sea.
    std::string coast(const std::string& told, int x, int y) const {
        const auto kinds = [&](std::initializer_list<Box> around) {
            std::set<std::string> found;
            for (const Box& to : around) {
                const std::string& ground = ground_tile(map_, ground_, x + to.x, y + to.y).ground;
                if (!is_land(x + to.x, y + to.y) || ground == "any") continue;
                found.insert(ground == "far-sand"   ? "desert-shore"
                             : ground == "far-snow" ? "snow-shore"
                                                    : "grass-shore");
            }
            return found;
        };
        const auto beside = kinds({{0, -1}, {1, 0}, {0, 1}, {-1, 0}});
        const auto near = beside.empty() ? kinds({{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}) : beside;
        return near.size() == 1 ? *near.begin() : told;
    }

    /// Returns the tile for land, which varies from cell to cell. Woods and mountains have no upper
    /// edge if the cell above is of the same kind.
    int standing(const Tile& tile, int x, int y) const {
        constexpr int kLooks = 4;
        const bool closed = letter_at(map_, x, y - 1) == letter_at(map_, x, y);
        const unsigned mixed = (x * 73856093U ^ y * 19349663U) * 2654435761U;
        for (int look = static_cast<int>(mixed >> 30) % kLooks; look >= 0; --look) {
            for (const char* above : {closed ? " 1" : " 0", " "}) {
                const auto found = tile.forms.find(std::to_string(look) + above);
                if (found != tile.forms.end()) return found->second;
            }
        }
        return tile.parts[0];
    }

    /// Whether the cell counts as land for shores. Reefs have no shore.
    bool is_land(int x, int y) const {
        const Tile& tile = ground_tile(map_, ground_, x, y);
        return tile.land != kSea && tile.ground != "sea";
    }

    /// Returns the tile for sea. It depends on where there is land at each of its four corners:
    /// 0 = none, 1 = beside the cell, 2 = above or below it, 3 = both, 4 = only diagonally.
    int shore(const Tile& sea, const std::string& edges, int x, int y) const {
        std::string form;
        for (int corner = 0; corner < 4; ++corner) {
            const int dx = corner % 2 ? 1 : -1, dy = corner / 2 ? 1 : -1;
            const int sides = is_land(x + dx, y) + 2 * is_land(x, y + dy);
            form += static_cast<char>('0' + (sides == 0 && is_land(x + dx, y + dy) ? 4 : sides));
        }
        return form == "0000" ? open_sea(sea, x, y) : form_of(edges, form, x, y);
    }

    /// Returns the tile for open sea, which occasionally shows some detail. The world map wraps
    /// around, so its edges have to match.
    int open_sea(const Tile& sea, int x, int y) const {
        constexpr int kSame = 18, kMost = 4096;
        constexpr std::array kShares{90, 130, 142, 145};  // cumulative, out of kMost
        const auto sights = ground_.find("open-sea");
        const unsigned column = x % (map_.width() - kSame), row = y % (map_.height() - kSame);
        const unsigned mixed = (column * 73856093U ^ row * 19349663U) * 2654435761U;
        const int chance = static_cast<int>(mixed >> 20) % kMost;
        const auto look = std::ranges::upper_bound(kShares, chance) - kShares.begin();
        if (sights == ground_.end() || look == std::ssize(kShares)) return sea.parts[0];
        return form_of("open-sea", look ? std::to_string(look) + ' ' : " ", x, y);
    }

    /// Returns the tile for a region. A region has tiles for its corners, its sides and its middle.
    /// If only a diagonal neighbour belongs to other land, a tile from `bends` shows that land in
    /// one corner. Cliffs count as part of every region.
    int region(const Tile& tile, const std::string& bends, int x, int y) const {
        const auto same = [&](int dx, int dy) {
            const std::string& beside = ground_tile(map_, ground_, x + dx, y + dy).ground;
            return beside == tile.ground || beside == "any" || !is_land(x + dx, y + dy);
        };
        const auto piece = [](bool before, bool after) {
            return !before ? "0" : after ? "30" : "60";
        };
        const std::string across = piece(same(-1, 0), same(1, 0)),
                          down = piece(same(0, -1), same(0, 1));
        if (across == "30" && down == "30") {
            if (!same(-1, -1)) return form_of(bends, " ", x, y);
            if (!same(1, -1)) return form_of(bends, "60 ", x, y);
            if (!same(-1, 1)) return form_of(bends, " 60", x, y);
            if (!same(1, 1)) return form_of(bends, "60 60", x, y);
        }
        return tile.forms.at(across + ' ' + down);
    }

    int form_of(const std::string& name, const std::string& form, int x, int y) const {
        const auto tile = ground_.find(name);
        if (tile == ground_.end()) fail_at(x, y, "there is no ground tile " + name);
        const auto found = tile->second.forms.find(form);
        if (found == tile->second.forms.end())
            fail_at(x, y, "the tile " + name + " has no drawing that fits the cells around it");
        return found->second;
    }

    static bool taken(const std::string& layer, std::size_t cell) {
        return layer[4 + 2 * cell] != kEmpty || layer[5 + 2 * cell] != kEmpty;
    }

    /// Connects each road with the roads next to it. A road with an open end is connected to the
    /// gate of a place next to it.
    void lay_roads(std::string& layer) const {
        const std::string places = layer;
        const auto gates = this->gates();
        const auto cell = [&](int x, int y) { return std::size_t(y) * map_.width() + x; };
        constexpr Box kBeside[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
        for (const auto& [x, y] : map_.roads) {
            if (taken(places, cell(x, y))) continue;
            std::string form(4, '0');
            const auto join = [&](const std::set<std::pair<int, int>>& others) {
                for (int side = 0; side < 4; ++side) {
                    const bool there = others.contains({x + kBeside[side].x, y + kBeside[side].y});
                    if (there) form[side] = '1';
                }
            };
            join(map_.roads);
            // The end of a road is connected to every gate beside it. A road that already connects
            // two or more neighbours is only connected to a gate directly above it.
            if (std::ranges::count(form, '1') < 2) {
                join(gates);
            } else if (gates.contains({x, y - 1})) {
                form[0] = '1';
            }
            const auto tile = things_.find("road");
            if (tile == things_.end() || !tile->second.forms.contains(form))
                fail_at(x, y, "there is no drawing for a road that connects these cells");
            put(layer, x, y, tile->second.forms.at(form));
        }
        lead_to_gates(layer, places);
    }

    /// Leads roads to gates that are two cells wide, between these two cells.
    void lead_to_gates(std::string& layer, const std::string& places) const {
        const auto tile = things_.find("road-to-gate");
        if (tile == things_.end()) return;
        const auto road = [&](int x, int y) { return map_.roads.contains({x, y}); };
        for (const Thing& thing : map_.things) {
            const auto place = things_.find(thing.name);
            if (place == things_.end() || !is_entered(thing.name) || place->second.width != 2)
                continue;
            const int x = thing.x / 2, y = thing.y / 2 + place->second.height;
            const bool beside = road(x + 1, y);
            if (!road(x, y) || taken(places, std::size_t(y) * map_.width() + x + 1)) continue;
            const bool west = road(x - 1, y), below = road(x, y + 1);
            const bool on = beside && road(x + 2, y) && !road(x + 1, y + 1);
            const bool past = west && on && !below;
            if (!past && (west + below + beside != 1 || (beside && !on))) continue;
            const std::string from = past ? "past" : west ? "west" : below ? "below" : "east";
            put(layer, x, y, tile->second.forms.at(from + "left"));
            put(layer, x + 1, y, tile->second.forms.at(from + "right"));
        }
    }

    /// Whether the party can enter a landmark, or only walk past it.
    static bool is_entered(std::string_view name) { return name.starts_with("see-"); }

    /// Returns the cells through which the party enters places: the middle of their lowest rows.
    std::set<std::pair<int, int>> gates() const {
        std::set<std::pair<int, int>> gates;
        for (const Thing& thing : map_.things) {
            const auto tile = things_.find(thing.name);
            if (tile == things_.end() || !is_entered(thing.name)) continue;
            gates.emplace(thing.x / 2 + (tile->second.width - 1) / 2,
                          thing.y / 2 + tile->second.height - 1);
        }
        return gates;
    }

    void put(std::string& layer, int x, int y, int tile) const {
        std::string number;
        add16(number, tile);
        layer.replace(4 + 2 * (std::size_t(y) * map_.width() + x), 2, number);
    }

    void place(std::string& layer, const Thing& thing) const {
        const int left = thing.x / 2, top = thing.y / 2;
        const auto tile = things_.find(thing.name);
        if (tile == things_.end()) fail_at(left, top, "there is no thing " + thing.name);
        for (int i = 0; i < tile->second.width * tile->second.height; ++i) {
            const int x = left + i % tile->second.width, y = top + i / tile->second.width;
            if (x < 0 || y < 0 || x >= map_.width() || y >= map_.height())
                fail_at(x, y, thing.name + " reaches beyond the edge of the map");
            put(layer, x, y, tile->second.parts[i]);
        }
    }

    /// Returns the kind of land of every tile. The party enters a landmark through its gate, in the
    /// middle of its lowest row. A gate may be two cells wide.
    std::string lands_file() const {
        std::string file(kLandsHead + 2 * kUpperTiles, static_cast<char>(kWall));
        const auto set = [&](int number, int land) {
            file[kLandsHead + number] = static_cast<char>(land);
        };
        int first_sea = kUpperTiles;
        for (const auto& [name, tile] : ground_) {
            for (const auto& [form, number] : tile.forms) {
                set(number, tile.land);
                if (tile.land == kSea) first_sea = std::min(first_sea, number);
            }
        }
        // The game takes the first sea tile as the border between land and sea and doesn't treat it
        // as sea. Therefore an unused tile is put in front.
        for (int spare = first_sea - 1; spare >= 0; --spare) {
            if (used(spare)) continue;
            set(spare, kSea);
            break;
        }
        for (const auto& [name, tile] : things_) {
            if (!is_entered(name)) {
                for (const int number : tile.parts) set(kUpperTiles + number, tile.land);
                for (const auto& [form, number] : tile.forms) set(kUpperTiles + number, tile.land);
                continue;
            }
            for (const auto& [form, number] : tile.forms) {
                if (tile.height == 1) set(kUpperTiles + number, kOpen);
            }
            const int gate = tile.width * (tile.height - 1) + (tile.width - 1) / 2;
            set(kUpperTiles + tile.parts[gate], kOpen);
            if (tile.width == 2) set(kUpperTiles + tile.parts[gate + 1], kOpen);
        }
        return file;
    }
    bool used(int number) const {
        for (const auto& [name, tile] : ground_) {
            for (const auto& [form, other] : tile.forms) {
                if (other == number) return true;
            }
        }
        return false;
    }

    const MapText& map_;
    const Tiles &ground_, &things_;
};

}  // namespace

MapFiles compile_world(const MapText& map, const Tiles& ground, const Tiles& things) {
    return WorldCompiler(map, ground, things).compile();
}

}  // namespace bake

#include <algorithm>
#include <array>
#include <cstdlib>
#include <map>
#include <set>
#include <string>
#include <utility>

#include "bake/map_compiler.h"
#include "bake/map_ground.h"

namespace bake {
namespace {

constexpr int kEmpty = -1;
/// The file of land kinds lists the patterns of the ground first. Those of the upper layers begin
/// at this number.
constexpr int kUpperPatterns = 1200;
constexpr int kLandsHead = 140;

using Quarters = std::array<int, 4>;
constexpr Quarters kNothing{kEmpty, kEmpty, kEmpty, kEmpty};

/// Kinds of land by blocked quarters. The index is a bit mask: 1 = upper left, 2 = upper right, 4 =
/// lower left, 8 = lower right
constexpr int kWalls[16] = {kOpen, 16,    17, 8,  18, 10, kWall, 12,
                            19,    kWall, 11, 13, 9,  14, 15,    kWall};

/// All distinct cells of a layer and their numbers in the layer's file.
struct Patterns {
    std::map<std::pair<Quarters, int>, int> numbers;
    std::vector<std::pair<Quarters, int>> rows;  ///< the four quarters and the kind of land

    int number(const Quarters& quarters, int land) {
        const std::pair cell(quarters, land);
        const auto [pattern, fresh] = numbers.emplace(cell, static_cast<int>(rows.size()));
        if (fresh) rows.push_back(cell);
        return pattern->second;
    }
};

class LandCompiler {
  public:
    LandCompiler(MapText& map, const Tiles& ground, const Tiles& things)
        : map_(map),
          ground_(ground),
          things_(things),
          look_(map, ground, things),
          blocked_(map.width(), map.height()),
          stairs_(map.height(), std::vector<char>(map.width())),
          holes_(stairs_) {
        for (auto& layer : layers_) {
            layer.assign(map.height(), std::vector<Quarters>(map.width(), kNothing));
        }
    }

    MapFiles compile() {
        lay_ground();
        mark_ways();
        place_things();
        close_upper_edges();
        for (const Door& door : map_.doors) open(door.place);
        check_ways(map_, blocked_, stairs_, holes_);
        Patterns ground, things, roofs;
        MapFiles files{{"_cnv_mp", layer_file(kGround, ground)},
                       {"_1_cnv_mp", layer_file(kThings, things)},
                       {"_4_cnv_mp", layer_file(kThingsInFront, things)},
                       {"_2_cnv_mp", layer_file(kRoofs, roofs)},
                       {"_st_mp", areas_file()},
                       {"_wp_cnv_mp", doors_file()},
                       {"_MLC_cnv_mp", crossings_file()},
                       {"_5_cnv_mp", layer_file(kGround, ground, Cells::crossings)},
                       {"_6_cnv_mp", layer_file(kThings, things, Cells::crossings)}};
        files["_cnv_parts_mp"] = files["_5_cnv_parts_mp"] = parts_file(ground);
        files["_1_cnv_parts_mp"] = files["_4_cnv_parts_mp"] = files["_6_cnv_parts_mp"] =
            parts_file(things);
        files["_2_cnv_parts_mp"] = parts_file(roofs);
        files["_cel_cnv_mp"] = lands_file(ground, things);
        return files;
    }

  private:
    /// Layers from the ground up. If two things overlap, the one in front goes into the higher
    /// layer.
    enum LayerName { kGround, kThings, kThingsInFront, kRoofs, kLayers };

    void lay_ground() {
        for (int y = 0; y < map_.height(); ++y) {
            for (int x = 0; x < map_.width(); ++x) {
                const Tile& tile = ground_tile(map_, ground_, x, y);
                for (int q = 0; q < 4; ++q) {
                    layers_[kGround][y][x][q] = look_.part(x, y, q);
                    blocked_.set(2 * x + q % 2, 2 * y + q / 2,
                                 tile.land == kWall || tile.land == kSea);
                }
                lay_surface(x, y);
                holes_[y][x] = tile.land == kSea;
                stairs_[y][x] = tile.land == kStairs;
            }
        }
    }

    /// Draws ground whose image spans many cells into the layer above the ground, because the
    /// ground layer needs the tile by which the game recognises this ground.
    void lay_surface(int x, int y) {
        const auto found = things_.find(map_.letters.at(letter_at(map_, x, y)).tile + "-surface");
        if (found == things_.end()) return;
        const Tile& tile = found->second;
        for (int q = 0; q < 4; ++q) {
            const int column = (2 * x + q % 2) % tile.width, row = (2 * y + q / 2) % tile.height;
            layers_[kThings][y][x][q] = tile.parts[row * tile.width + column];
        }
    }

    /// Adds arrows on the floor and steps in the wall at doors that would otherwise look like any
    /// other edge.
    void mark_ways() {
        // An exit at the top has no arrow, because it is visible anyway.
        constexpr std::array kMarks{"way-right", "", "way-left", "way-down"};
        for (const Door& door : map_.doors) {
            const std::string mark = kMarks[door.facing];
            if (!things_.contains(mark)) continue;
            const auto [x, y, width, height] = door.place;
            const bool down = door.facing == 3;
            const int ahead = down ? 0 : 1 - door.facing, aside = down ? 1 : 0;
            const char floor = letter_at(map_, x, y);
            const bool plain = letter_at(map_, x + aside, y + 1 - aside) == floor ||
                               letter_at(map_, x - aside, y - 1 + aside) == floor;
            const bool ends = blocked_.for_person(2 * (x + ahead), 2 * (y + aside));
            if (!plain || !ends) continue;
            if (ground_tile(map_, ground_, x, y).land == kWall) {  // the door is in the wall itself
                map_.things.push_back({"gap-" + mark.substr(4), 2 * x, 2 * y, door.line});
                continue;
            }
            // The sill of the wall in front of the floor already shows the passage, so only the
            // arrow is added.
            if (down && !map_.empty(x, y) && map_.leads_through_front(x, y)) {
                map_.things.push_back({mark, 2 * x, 2 * y - 2, door.line});
                continue;
            }
            map_.things.push_back({mark, 2 * x, 2 * y, door.line});
            const int next_x = x + ahead, next_y = y + aside;
            // A floating floor has no wall to go through, so a ladder hangs over its edge. At piers
            // there are ships instead.
            const bool floats = down && holes_[next_y][next_x] && things_.contains("over-down");
            const bool dug =
                map_.letters.at(letter_at(map_, next_x, next_y)).tile.ends_with("rock");
            const std::string gap = (floats ? "over-" : dug ? "gap-dug-" : "gap-") + mark.substr(4);
            const bool open = std::ranges::any_of(map_.things, [&](const Thing& thing) {
                // There is already something here, such as a ladder. The walls of rooms are things
                // as well, but have no line number.
                return thing.line > 0 && thing.x == 2 * next_x && thing.y == 2 * next_y;
            });
            const bool ship = map_.letters.at(letter_at(map_, next_x, next_y)).tile == "water";
            if (open || ship || !things_.contains(gap)) continue;
            // If another floor ends directly above the gap, the wall of that floor reaches into
            // this cell.
            const bool wall =
                !down && map_.empty(next_x, next_y) && !map_.empty(next_x, next_y - 1);
            if (wall && things_.contains(gap + "-narrow"))
                map_.things.push_back(
                    {gap + "-narrow", 2 * next_x + (ahead < 0), 2 * next_y, door.line});
            else
                map_.things.push_back({gap, 2 * next_x, 2 * next_y, door.line});
        }
        join_gaps();
        end_gaps_at_rooms();
        match_wooden_walls();
    }

    /// Two adjacent doors share one gap, without posts in the middle.
    void join_gaps() {
        const std::string gap = "gap-down";
        if (!things_.contains(gap + "-begins")) return;
        std::set<std::pair<int, int>> gaps;
        for (const Thing& thing : map_.things) {
            if (thing.name == gap) gaps.emplace(thing.x, thing.y);
        }
        for (Thing& thing : map_.things) {
            if (thing.name != gap) continue;
            const bool before = gaps.contains({thing.x - 2, thing.y});
            const bool after = gaps.contains({thing.x + 2, thing.y});
            if (before != after) thing.name += after ? "-begins" : "-ends";
        }
    }

    /// The wall at the lower edge of a room is less than a cell high, so a passage through it needs
    /// a lower drawing.
    void end_gaps_at_rooms() {
        const std::string gap = "gap-down", low = gap + "-of-room";
        if (!things_.contains(low)) return;
        for (Thing& thing : map_.things) {
            if (thing.name != gap) continue;
            if (map_.empty(thing.x / 2, thing.y / 2)) thing.name = low;
        }
    }

    /// Uses wooden steps in wooden walls.
    void match_wooden_walls() {
        const auto is_beside = [](const Thing& wall, const Thing& gap) {
            return wall.line == 0 && wall.name.starts_with("room-") &&
                   std::abs(wall.x - gap.x) <= 2 && std::abs(wall.y - gap.y) <= 2;
        };
        for (Thing& gap : map_.things) {
            const std::string wooden = gap.name + "-of-wood";
            if (!gap.name.starts_with("gap-") || !things_.contains(wooden)) continue;
            if (std::ranges::any_of(map_.things,
                                    [&](const Thing& wall) { return is_beside(wall, gap); }))
                gap.name = wooden;
        }
    }

    void place_things() {
        std::vector<Standing> all;
        for (const Thing& thing : map_.things) {
            const Tile& tile = things_.at(thing.name);
            const int foot = thing.y + tile.height;
            if (tile.pieces.empty()) all.push_back({&tile, thing.x, thing.y, foot, &thing});
            for (const Sheet::Piece& piece : tile.pieces) {
                all.push_back(
                    {&things_.at(piece.tile), thing.x + piece.x, thing.y + piece.y, foot, &thing});
            }
        }
        std::ranges::stable_sort(
            all, {}, [](const Standing& piece) { return piece.tile->flat ? 0 : piece.foot; });
        for (const auto& [tile, x, y, foot, thing] : all) {
            placing_ = thing;
            check_foot(*tile, x, foot);
            check_end(x + tile->width / 2, y, foot);
            // Leave out parts that reach into another area, where they would be visible without the
            // rest of the thing.
            const int ground = (foot - 1) / 2;
            for (int i = 0; i < tile->width * tile->height; ++i) {
                const int part_x = x + i % tile->width, part_y = y + i / tile->width;
                if (look_.leaves_view(part_x / 2, ground, part_x / 2, part_y / 2)) continue;
                place(*tile, i, part_x, part_y);
            }
        }
    }

    /// Blocks the first visible row: the head of a character there would be outside the view.
    void close_upper_edges() {
        for (const Box& area : map_.areas) {
            for (int x = area.x; x < area.x + area.width; ++x) {
                const bool leads_out = std::ranges::any_of(
                    map_.exits, [&](const Marked& exit) { return exit.place.holds(x, area.y); });
                if (leads_out) continue;
                for (int q = 0; q < 4; ++q) blocked_.set(2 * x + q % 2, 2 * area.y + q / 2, true);
            }
        }
    }

    /// A thing, or a piece of a group, in half cells. Things with a lower foot are in front.
    struct Standing {
        const Tile* tile;
        int x, y, foot;
        const Thing* thing;
    };

    /// Whether the current thing may reach beyond the edge of the ground, as walls, ladders and
    /// steps through walls do.
    bool hangs() const {
        return placing_->line == 0 || placing_->name.starts_with("over-") ||
               placing_->name.starts_with("gap-");
    }

    /// Reports a thing that reaches over the edge of a pit, unless it is meant to hang there.
    void check_foot(const Tile& tile, int x, int foot) {
        if (tile.flat || tile.land != kWall || hangs()) return;
        const int cell_x = (x + tile.width / 2) / 2, cell_y = (foot - 1) / 2;
        const std::string& ground = map_.letters.at(letter_at(map_, cell_x, cell_y)).tile;
        if (ground_.contains(ground + "-depth"))
            map_.troubles.push_back({placing_->line,
                                     placing_->name + " reaches over the edge of a pit; move it up",
                                     {cell_x, cell_y, 1, 1}});
    }

    /// Reports a thing that ends below the map or in the dark below its area, where it wouldn't be
    /// visible.
    void check_end(int x, int top, int foot) {
        const int middle = std::max(0, (top + foot) / 4), end = (foot - 1) / 2;
        const int column = std::clamp(x / 2, 0, map_.width() - 1);
        const bool below = end >= map_.height() || (map_.empty(column, end) &&
                                                    look_.leaves_view(column, middle, column, end));
        if (!below || hangs()) return;
        map_.troubles.push_back(
            {placing_->line,
             placing_->name + " reaches beyond the lower edge of its area; move it up",
             {column, std::min(middle, map_.height() - 1), 1, 1}});
    }

    void place(const Tile& tile, int part, int x, int y) {
        if (x < 0 || y < 0 || x >= 2 * map_.width() || y >= 2 * map_.height()) return;
        const int q = x % 2 + 2 * (y % 2);
        const auto at = [&](LayerName layer) -> int& { return layers_[layer][y / 2][x / 2][q]; };
        const auto put_low = [&](int number) {
            const LayerName layer = at(kThings) == kEmpty ? kThings : kThingsInFront;
            if (at(layer) != kEmpty) crowded(x / 2, y / 2);
            at(layer) = number;
        };
        // Each place has room for only one tile above the characters. If the new thing covers a
        // roof, move the roof's tile below the characters.
        if (at(kRoofs) != kEmpty) put_low(std::exchange(at(kRoofs), kEmpty));
        if (part / tile.width < tile.over) {
            at(kRoofs) = tile.parts[part];
            return;
        }
        put_low(tile.parts[part]);
        blocked_.set(x, y, tile.land == kWall || part / tile.width < tile.head);
        if (tile.land == kWall) holes_[y / 2][x / 2] = false;
        if (tile.land == kStairs) stairs_[y / 2][x / 2] = true;
    }

    /// Reports a third thing in the same place, once per thing.
    void crowded(int x, int y) {
        const std::string& name = placing_->name;
        const int line = placing_->line;
        const auto& told = map_.troubles;
        if (!told.empty() && told.back().line == line && told.back().what.starts_with(name)) return;
        map_.troubles.push_back(
            {line,
             name + " overlaps two other things, but only two can be in the same place",
             {x, y, 1, 1}});
    }

    void open(const Box& door) {
        for (int q = 0; q < 4; ++q) blocked_.set(2 * door.x + q % 2, 2 * door.y + q / 2, false);
    }

    int land(int x, int y) const {
        int walls = 0;
        for (int q = 0; q < 4; ++q) walls |= blocked_.at(2 * x + q % 2, 2 * y + q / 2) << q;
        if (walls == 0 && stairs_[y][x]) return kStairs;
        return walls == 15 && holes_[y][x] ? int{kSea} : kWalls[walls];
    }

    enum class Cells { all, crossings };
    std::string layer_file(LayerName layer, Patterns& patterns, Cells which = Cells::all) const {
        std::string file;
        add16(file, map_.width());
        add16(file, map_.height());
        for (int y = 0; y < map_.height(); ++y) {
            for (int x = 0; x < map_.width(); ++x) {
                const bool left_out = which == Cells::crossings && !map_.crossing(x, y);
                const Quarters& cell = left_out ? kNothing : layers_[layer][y][x];
                add16(file, cell == kNothing ? kEmpty : patterns.number(cell, land(x, y)));
            }
        }
        return file;
    }
    static std::string parts_file(const Patterns& patterns) {
        std::string file;
        add16(file, static_cast<int>(patterns.rows.size()));
        for (const auto& [quarters, land] : patterns.rows) {
            for (const int part : quarters) add16(file, part);
        }
        return file;
    }
    static std::string lands_file(const Patterns& ground, const Patterns& things) {
        if (ground.rows.size() > kUpperPatterns)
            fail_at(
                0, 0,
                "the ground has too many different cells; use fewer kinds of edges and corners");
        std::string file(kLandsHead + kUpperPatterns, '\0');
        for (std::size_t i = 0; i < ground.rows.size(); ++i) {
            file[kLandsHead + i] = static_cast<char>(ground.rows[i].second);
        }
        // The game only lets the party fall into holes if some pattern has the kind `kPassable`
        // (see field/actors/land.h). So give this kind to the last pattern of the ground, which is
        // unused.
        constexpr char kBorder = 1;
        const bool holes =
            std::ranges::any_of(ground.rows, [](const auto& row) { return row.second == kSea; });
        if (holes && ground.rows.size() < kUpperPatterns) file.back() = kBorder;
        for (const auto& [quarters, land] : things.rows) file += static_cast<char>(land);
        return file;
    }

    /// Returns the file with the map's areas. The game expects their edges in half cells.
    std::string areas_file() const {
        std::string file(1, static_cast<char>(map_.areas.size()));
        for (std::size_t i = 0; i < map_.areas.size(); ++i) {
            const Box& area = map_.areas[i];
            const auto near = map_.near.find(i);
            const Box seen = near != map_.near.end()
                                 ? near->second
                                 : Box{2 * area.x, 2 * area.y, 2 * area.width, 2 * area.height};
            add16(file, seen.x);
            add16(file, seen.y);
            add16(file, seen.x + seen.width);
            add16(file, seen.y + seen.height);
        }
        return file;
    }

    /// Returns the file with bridges that characters can also walk under. They are drawn a second
    /// time above these characters.
    std::string crossings_file() const {
        std::string file(1, static_cast<char>(map_.crossings.size()));
        for (const Box& bridge : map_.crossings) {
            for (const int value : {bridge.x, bridge.y, bridge.width, bridge.height})
                file += static_cast<char>(value);
        }
        return file;
    }

    std::string doors_file() const {
        std::string file(1, static_cast<char>(map_.doors.size()));
        for (const Door& door : map_.doors) {
            const auto other = std::ranges::find_if(map_.doors, [&](const Door& end) {
                return &end != &door && end.name == door.name;
            });
            add16(file, door.place.x);
            add16(file, door.place.y);
            file += {static_cast<char>(door.facing), 1, 1};
            file += static_cast<char>(map_.level(door.place.x, door.place.y));
            const Box to = other == map_.doors.end() ? door.place : other->place;
            add16(file, to.x);
            add16(file, to.y);
            file += {0, 1, 1};
        }
        return file;
    }

    MapText& map_;
    const Tiles &ground_, &things_;
    const GroundLook look_;
    std::array<std::vector<std::vector<Quarters>>, kLayers> layers_;
    Blocked blocked_;
    std::vector<std::vector<char>> stairs_, holes_;
    const Thing* placing_ = nullptr;  ///< the thing that is currently being placed
};

}  // namespace

MapFiles compile_land(MapText& map, const Tiles& ground, const Tiles& things) {
    return LandCompiler(map, ground, things).compile();
}

}  // namespace bake

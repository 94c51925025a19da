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
constexpr int kFirstUpperPattern = 1200;
constexpr int kLandFileHeader = 140;

using Quarters = std::array<int, 4>;
constexpr Quarters kNothing{kEmpty, kEmpty, kEmpty, kEmpty};

/// Kinds of land by blocked quarters. The index is a bit mask: 1 = upper left, 2 = upper right, 4 =
/// lower left, 8 = lower right
constexpr int kTerrainByWalls[16] = {kOpen, 16,    17, 8,  18, 10, kWall, 12,
                                     19,    kWall, 11, 13, 9,  14, 15,    kWall};

/// All distinct cells of a layer and their numbers in the layer's file.
struct CellPatterns {
    std::map<std::pair<Quarters, int>, int> ids;
    std::vector<std::pair<Quarters, int>> rows;  ///< the four quarters and the kind of land

    int pattern_id(const Quarters& quarters, int land) {
        const std::pair cell(quarters, land);
        const auto [pattern, is_new] = ids.emplace(cell, static_cast<int>(rows.size()));
        if (is_new) rows.push_back(cell);
        return pattern->second;
    }
};

class LandCompiler {
  public:
    LandCompiler(MapText& map, const Tiles& ground, const Tiles& objects)
        : map_(map),
          ground_(ground),
          objects_(objects),
          ground_tiler_(map, ground, objects),
          blocked_(map.width(), map.height()),
          stairs_(map.height(), std::vector<char>(map.width())),
          holes_(stairs_) {
        for (auto& layer : layers_) {
            layer.assign(map.height(), std::vector<Quarters>(map.width(), kNothing));
        }
    }

    MapFiles compile() {
        place_ground();
        mark_exits();
        place_objects();
        block_upper_edges();
        for (const Door& door : map_.doors) unblock(door.bounds);
        check_reachability(map_, blocked_, stairs_, holes_);
        CellPatterns ground, objects, roofs;
        MapFiles files{{"_cnv_mp", layer_file(kGround, ground)},
                       {"_1_cnv_mp", layer_file(kObjects, objects)},
                       {"_4_cnv_mp", layer_file(kThingsInFront, objects)},
                       {"_2_cnv_mp", layer_file(kRoofs, roofs)},
                       {"_st_mp", areas_file()},
                       {"_wp_cnv_mp", doors_file()},
                       {"_MLC_cnv_mp", crossings_file()},
                       {"_5_cnv_mp", layer_file(kGround, ground, Cells::crossings)},
                       {"_6_cnv_mp", layer_file(kObjects, objects, Cells::crossings)}};
        files["_cnv_parts_mp"] = files["_5_cnv_parts_mp"] = quarters_file(ground);
        files["_1_cnv_parts_mp"] = files["_4_cnv_parts_mp"] = files["_6_cnv_parts_mp"] =
            quarters_file(objects);
        files["_2_cnv_parts_mp"] = quarters_file(roofs);
        files["_cel_cnv_mp"] = terrain_file(ground, objects);
        return files;
    }

  private:
    /// Layers from the ground up. If two things overlap, the one in front goes into the higher
    /// layer.
    enum Layer { kGround, kObjects, kThingsInFront, kRoofs, kLayers };

    void place_ground() {
        for (int y = 0; y < map_.height(); ++y) {
            for (int x = 0; x < map_.width(); ++x) {
                const Tile& tile = ground_tile(map_, ground_, x, y);
                for (int q = 0; q < 4; ++q) {
                    layers_[kGround][y][x][q] = ground_tiler_.tile_id_at(x, y, q);
                    blocked_.set(2 * x + q % 2, 2 * y + q / 2,
                                 tile.terrain == kWall || tile.terrain == kSea);
                }
                place_surface(x, y);
                holes_[y][x] = tile.terrain == kSea;
                stairs_[y][x] = tile.terrain == kStairs;
            }
        }
    }

    /// Draws ground whose image spans many cells into the layer above the ground, because the
    /// ground layer needs the tile by which the game recognises this ground.
    void place_surface(int x, int y) {
        const auto found = objects_.find(map_.letters.at(letter_at(map_, x, y)).tile + "-surface");
        if (found == objects_.end()) return;
        const Tile& tile = found->second;
        for (int q = 0; q < 4; ++q) {
            const int column = (2 * x + q % 2) % tile.width, row = (2 * y + q / 2) % tile.height;
            layers_[kObjects][y][x][q] = tile.tile_ids[row * tile.width + column];
        }
    }

    /// Adds arrows on the floor and steps in the wall at doors that would otherwise look like any
    /// other edge.
    void mark_exits() {
        for (const Door& door : map_.doors) mark_exit(door);
        join_adjacent_gaps();
        use_low_gaps_at_rooms();
        match_wooden_walls();
    }

    void mark_exit(const Door& door) {
        if (door.facing == kFacesUp) return;  // such an exit is visible anyway
        const std::string direction = direction_name(door), arrow = "way-" + direction;
        if (!objects_.contains(arrow) || !looks_like_edge(door)) return;
        const int x = door.bounds.x, y = door.bounds.y;
        const bool is_in_wall = ground_tile(map_, ground_, x, y).terrain == kWall;
        if (is_in_wall) return add_marker(door, "gap-" + direction, 2 * x, 2 * y);
        // The sill of the wall in front of the floor already shows the passage, so only the arrow
        // is added.
        if (door.facing == kFacesDown && !map_.is_empty(x, y) && map_.is_gap_in_front_wall(x, y))
            return add_marker(door, arrow, 2 * x, 2 * y - 2);
        add_marker(door, arrow, 2 * x, 2 * y);
        add_gap(door);
    }

    void add_marker(const Door& door, const std::string& name, int half_x, int half_y) {
        map_.objects.push_back({name, half_x, half_y, door.line});
    }

    static std::string direction_name(const Door& door) {
        constexpr std::array kNames{"right", "up", "left", "down"};
        return kNames[door.facing];
    }

    /// Returns the cell behind a door that leads right, left or down.
    static std::pair<int, int> cell_ahead(const Door& door) {
        const int x = door.bounds.x, y = door.bounds.y;
        if (door.facing == kFacesRight) return {x + 1, y};
        if (door.facing == kFacesLeft) return {x - 1, y};
        return {x, y + 1};
    }

    /// Whether a door looks like any other edge of its floor: the floor continues beside the door,
    /// and the cell ahead is blocked.
    bool looks_like_edge(const Door& door) const {
        const int x = door.bounds.x, y = door.bounds.y;
        const bool is_down = door.facing == kFacesDown;
        const int side_x = is_down ? 1 : 0, side_y = is_down ? 0 : 1;  // along the edge
        const char floor = letter_at(map_, x, y);
        const bool is_open_beside = letter_at(map_, x + side_x, y + side_y) == floor ||
                                    letter_at(map_, x - side_x, y - side_y) == floor;
        const auto [next_x, next_y] = cell_ahead(door);
        return is_open_beside && blocked_.is_blocked_for_character(2 * next_x, 2 * next_y);
    }

    /// Shows a passage through the cell behind a door, unless there is a thing or water.
    void add_gap(const Door& door) {
        const bool is_down = door.facing == kFacesDown;
        const auto [x, y] = cell_ahead(door);
        const std::string gap = gap_kind(x, y, is_down) + direction_name(door);
        const bool is_water = map_.letters.at(letter_at(map_, x, y)).tile == "water";
        if (has_object_at(x, y) || is_water || !objects_.contains(gap)) return;
        // If another floor ends directly above the gap, the wall of that floor reaches into this
        // cell.
        const bool covers_wall = !is_down && map_.is_empty(x, y) && !map_.is_empty(x, y - 1);
        if (!covers_wall || !objects_.contains(gap + "-narrow"))
            return add_marker(door, gap, 2 * x, 2 * y);
        const int nearer_half = door.facing == kFacesLeft ? 1 : 0;  // next to the door's floor
        add_marker(door, gap + "-narrow", 2 * x + nearer_half, 2 * y);
    }

    /// Returns the start of the name of the tile that shows a passage through this cell.
    std::string gap_kind(int x, int y, bool is_down) const {
        // A floating floor has no wall to go through, so a ladder hangs over its edge. At piers
        // there are ships instead.
        if (is_down && holes_[y][x] && objects_.contains("over-down")) return "over-";
        const bool is_rock = map_.letters.at(letter_at(map_, x, y)).tile.ends_with("rock");
        return is_rock ? "gap-dug-" : "gap-";
    }

    /// Whether the map's text places a thing here, such as a ladder. The walls of rooms are things
    /// as well, but have no line number.
    bool has_object_at(int x, int y) const {
        return std::ranges::any_of(map_.objects, [&](const MapObject& object) {
            return object.line > 0 && object.x == 2 * x && object.y == 2 * y;
        });
    }

    /// Two adjacent doors share one gap, without posts in the middle.
    void join_adjacent_gaps() {
        const std::string gap = "gap-down";
        if (!objects_.contains(gap + "-begins")) return;
        std::set<std::pair<int, int>> gaps;
        for (const MapObject& object : map_.objects) {
            if (object.name == gap) gaps.emplace(object.x, object.y);
        }
        for (MapObject& object : map_.objects) {
            if (object.name != gap) continue;
            const bool before = gaps.contains({object.x - 2, object.y});
            const bool after = gaps.contains({object.x + 2, object.y});
            if (before != after) object.name += after ? "-begins" : "-ends";
        }
    }

    /// The wall at the lower edge of a room is less than a cell high, so a passage through it needs
    /// a lower drawing.
    void use_low_gaps_at_rooms() {
        const std::string gap = "gap-down", low = gap + "-of-room";
        if (!objects_.contains(low)) return;
        for (MapObject& object : map_.objects) {
            if (object.name != gap) continue;
            if (map_.is_empty(object.x / 2, object.y / 2)) object.name = low;
        }
    }

    /// Uses wooden steps in wooden walls.
    void match_wooden_walls() {
        const auto is_beside = [](const MapObject& wall, const MapObject& gap) {
            return wall.line == 0 && wall.name.starts_with("room-") &&
                   std::abs(wall.x - gap.x) <= 2 && std::abs(wall.y - gap.y) <= 2;
        };
        for (MapObject& gap : map_.objects) {
            const std::string wooden = gap.name + "-of-wood";
            if (!gap.name.starts_with("gap-") || !objects_.contains(wooden)) continue;
            if (std::ranges::any_of(map_.objects,
                                    [&](const MapObject& wall) { return is_beside(wall, gap); }))
                gap.name = wooden;
        }
    }

    /// A thing, or a piece of a group, in half cells. Things with a lower foot are in front.
    struct PlacedPart {
        const Tile* tile;
        int x, y, foot;
        const MapObject* object;
    };

    /// Returns all things and the pieces of groups, from back to front.
    std::vector<PlacedPart> sorted_parts() const {
        std::vector<PlacedPart> all;
        for (const MapObject& object : map_.objects) {
            const Tile& tile = objects_.at(object.name);
            const int foot = object.y + tile.height;
            if (tile.pieces.empty()) all.push_back({&tile, object.x, object.y, foot, &object});
            for (const Sheet::Piece& piece : tile.pieces) {
                all.push_back({&objects_.at(piece.tile), object.x + piece.x, object.y + piece.y,
                               foot, &object});
            }
        }
        // Flat things are part of the floor, so they come first.
        std::ranges::stable_sort(
            all, {}, [](const PlacedPart& piece) { return piece.tile->is_flat ? 0 : piece.foot; });
        return all;
    }

    void place_objects() {
        for (const auto& [tile, x, y, foot, object] : sorted_parts()) {
            current_object_ = object;
            check_pit_edge(*tile, x, foot);
            check_lower_edge(x + tile->width / 2, y, foot);
            // Leave out parts that reach into another area, where they would be visible without the
            // rest of the thing.
            const int foot_row = (foot - 1) / 2;
            for (int i = 0; i < tile->width * tile->height; ++i) {
                const int part_x = x + i % tile->width, part_y = y + i / tile->width;
                if (ground_tiler_.are_in_separate_areas(part_x / 2, foot_row, part_x / 2,
                                                        part_y / 2))
                    continue;
                place_part(*tile, i, part_x, part_y);
            }
        }
    }

    /// Blocks the first visible row: the head of a character there would be outside the view.
    void block_upper_edges() {
        for (const Box& area : map_.areas) {
            for (int x = area.x; x < area.x + area.width; ++x) {
                const bool is_exit = std::ranges::any_of(map_.exits, [&](const NumberedArea& exit) {
                    return exit.bounds.contains(x, area.y);
                });
                if (is_exit) continue;
                for (int q = 0; q < 4; ++q) blocked_.set(2 * x + q % 2, 2 * area.y + q / 2, true);
            }
        }
    }

    /// Whether the current thing may reach beyond the edge of the ground, as walls, ladders and
    /// steps through walls do.
    bool may_overhang() const {
        return current_object_->line == 0 || current_object_->name.starts_with("over-") ||
               current_object_->name.starts_with("gap-");
    }

    /// Reports a thing that reaches over the edge of a pit, unless it is meant to hang there.
    void check_pit_edge(const Tile& tile, int x, int foot) {
        if (tile.is_flat || tile.terrain != kWall || may_overhang()) return;
        const int cell_x = (x + tile.width / 2) / 2, cell_y = (foot - 1) / 2;
        const std::string& ground = map_.letters.at(letter_at(map_, cell_x, cell_y)).tile;
        if (ground_.contains(ground + "-depth"))
            map_.errors.push_back(
                {current_object_->line,
                 current_object_->name + " reaches over the edge of a pit; move it up",
                 {cell_x, cell_y, 1, 1}});
    }

    /// Reports a thing that ends below the map or in the dark below its area, where it wouldn't be
    /// visible.
    void check_lower_edge(int x, int top, int foot) {
        const int middle = std::max(0, (top + foot) / 2 / 2), end = (foot - 1) / 2;  // in cells
        const int column = std::clamp(x / 2, 0, map_.width() - 1);
        const bool below = end >= map_.height() ||
                           (map_.is_empty(column, end) &&
                            ground_tiler_.are_in_separate_areas(column, middle, column, end));
        if (!below || may_overhang()) return;
        map_.errors.push_back(
            {current_object_->line,
             current_object_->name + " reaches beyond the lower edge of its area; move it up",
             {column, std::min(middle, map_.height() - 1), 1, 1}});
    }

    void place_part(const Tile& tile, int part, int x, int y) {
        if (x < 0 || y < 0 || x >= 2 * map_.width() || y >= 2 * map_.height()) return;
        const int q = x % 2 + 2 * (y % 2);
        const auto at = [&](Layer layer) -> int& { return layers_[layer][y / 2][x / 2][q]; };
        const auto put_below_characters = [&](int number) {
            const Layer layer = at(kObjects) == kEmpty ? kObjects : kThingsInFront;
            if (at(layer) != kEmpty) report_overlap(x / 2, y / 2);
            at(layer) = number;
        };
        // Each place has room for only one tile above the characters. If the new thing covers a
        // roof, move the roof's tile below the characters.
        if (at(kRoofs) != kEmpty) {
            const int roof = std::exchange(at(kRoofs), kEmpty);
            put_below_characters(roof);
        }
        if (part / tile.width < tile.foreground_rows) {
            at(kRoofs) = tile.tile_ids[part];
            return;
        }
        put_below_characters(tile.tile_ids[part]);
        blocked_.set(x, y, tile.terrain == kWall || part / tile.width < tile.lintel_rows);
        if (tile.terrain == kWall) holes_[y / 2][x / 2] = false;
        if (tile.terrain == kStairs) stairs_[y / 2][x / 2] = true;
    }

    /// Reports a third thing in the same place, once per thing.
    void report_overlap(int x, int y) {
        const std::string& name = current_object_->name;
        const int line = current_object_->line;
        const auto& errors = map_.errors;
        if (!errors.empty() && errors.back().line == line &&
            errors.back().message.starts_with(name))
            return;
        map_.errors.push_back(
            {line,
             name + " overlaps two other things, but only two can be in the same place",
             {x, y, 1, 1}});
    }

    void unblock(const Box& door) {
        for (int q = 0; q < 4; ++q) blocked_.set(2 * door.x + q % 2, 2 * door.y + q / 2, false);
    }

    int terrain_at(int x, int y) const {
        constexpr int kAllQuarters = 15;
        int blocked_quarters = 0;  // a bit mask, see `kTerrainByWalls`
        for (int q = 0; q < 4; ++q)
            blocked_quarters |= blocked_.is_blocked(2 * x + q % 2, 2 * y + q / 2) << q;
        if (blocked_quarters == 0 && stairs_[y][x]) return kStairs;
        if (blocked_quarters == kAllQuarters && holes_[y][x]) return kSea;
        return kTerrainByWalls[blocked_quarters];
    }

    enum class Cells { all, crossings };
    std::string layer_file(Layer layer, CellPatterns& patterns, Cells cells = Cells::all) const {
        std::string file;
        append_int16(file, map_.width());
        append_int16(file, map_.height());
        for (int y = 0; y < map_.height(); ++y) {
            for (int x = 0; x < map_.width(); ++x) {
                const bool is_omitted = cells == Cells::crossings && !map_.is_crossing(x, y);
                const Quarters& cell = is_omitted ? kNothing : layers_[layer][y][x];
                append_int16(
                    file, cell == kNothing ? kEmpty : patterns.pattern_id(cell, terrain_at(x, y)));
            }
        }
        return file;
    }
    static std::string quarters_file(const CellPatterns& patterns) {
        std::string file;
        append_int16(file, static_cast<int>(patterns.rows.size()));
        for (const auto& [quarters, land] : patterns.rows) {
            for (const int part : quarters) append_int16(file, part);
        }
        return file;
    }
    static std::string terrain_file(const CellPatterns& ground, const CellPatterns& objects) {
        if (ground.rows.size() > kFirstUpperPattern)
            fail_at(
                0, 0,
                "the ground has too many different cells; use fewer kinds of edges and corners");
        std::string file(kLandFileHeader + kFirstUpperPattern, '\0');
        for (std::size_t i = 0; i < ground.rows.size(); ++i) {
            file[kLandFileHeader + i] = static_cast<char>(ground.rows[i].second);
        }
        // The game only lets the party fall into holes if some pattern has the kind `kPassable`
        // (see field/actors/terrain.h). So give this kind to the last pattern of the ground,
        // which is unused.
        constexpr char kPassable = 1;
        const bool has_holes =
            std::ranges::any_of(ground.rows, [](const auto& row) { return row.second == kSea; });
        if (has_holes && ground.rows.size() < kFirstUpperPattern) file.back() = kPassable;
        for (const auto& [quarters, land] : objects.rows) file += static_cast<char>(land);
        return file;
    }

    /// Returns the file with the map's areas. The game expects their edges in half cells.
    std::string areas_file() const {
        std::string file(1, static_cast<char>(map_.areas.size()));
        for (std::size_t i = 0; i < map_.areas.size(); ++i) {
            const Box& area = map_.areas[i];
            const auto close_up = map_.close_ups.find(i);
            const Box view = close_up != map_.close_ups.end()
                                 ? close_up->second
                                 : Box{2 * area.x, 2 * area.y, 2 * area.width, 2 * area.height};
            append_int16(file, view.x);
            append_int16(file, view.y);
            append_int16(file, view.x + view.width);
            append_int16(file, view.y + view.height);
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

    /// Returns the file with the map's doors, see `WarpByte` in field/actors/warps.cpp.
    std::string doors_file() const {
        constexpr char kWidth = 1, kHeight = 1, kUnused = 0;
        std::string file(1, static_cast<char>(map_.doors.size()));
        for (const Door& door : map_.doors) {
            const auto other_end = std::ranges::find_if(map_.doors, [&](const Door& end) {
                return &end != &door && end.name == door.name;
            });
            append_int16(file, door.bounds.x);
            append_int16(file, door.bounds.y);
            file += {static_cast<char>(door.facing), kWidth, kHeight};
            file += static_cast<char>(map_.level_at(door.bounds.x, door.bounds.y));
            const Box to = other_end == map_.doors.end() ? door.bounds : other_end->bounds;
            append_int16(file, to.x);
            append_int16(file, to.y);
            file += {kUnused, kWidth, kHeight};
        }
        return file;
    }

    MapText& map_;
    const Tiles &ground_, &objects_;
    const GroundTiler ground_tiler_;
    std::array<std::vector<std::vector<Quarters>>, kLayers> layers_;
    BlockedCells blocked_;
    std::vector<std::vector<char>> stairs_, holes_;
    const MapObject* current_object_ = nullptr;  ///< the thing that is currently being placed
};

}  // namespace

MapFiles compile_land(MapText& map, const Tiles& ground, const Tiles& objects) {
    return LandCompiler(map, ground, objects).compile();
}

}  // namespace bake

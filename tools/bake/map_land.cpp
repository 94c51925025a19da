#include <algorithm>
#include <array>
#include <cstdlib>
#include <map>
#include <set>
#include <string>
#include <utility>

#include "bake/map_compiler.h"
#include "bake/map_ground.h"
#include "field/actors/terrain.h"

namespace bake {
namespace {

constexpr int kNoTile = -1;
/// The file of land kinds lists the patterns of the ground first. Those of the upper layers begin
/// at this number.
constexpr int kFirstUpperPattern = 1200;
constexpr int kLandFileHeader = 140;

/// The tiles of a cell, by `Quarter::index`.
using CellTiles = std::array<int, 4>;
constexpr CellTiles kEmptyCell{kNoTile, kNoTile, kNoTile, kNoTile};

/// Kinds of land by blocked quarters. The index is a bit mask with a bit for each `Quarter::index`.
constexpr std::array kTerrainByWalls = [] {
    using enum seirinki::TerrainKind;
    return std::array{kGround,     kTopLeftQuarter,    kTopRightQuarter,
                      kTopWall,    kBottomLeftQuarter, kLeftWall,
                      kWall,       kTopLeftWall,       kBottomRightQuarter,
                      kWall,       kRightWall,         kTopRightWall,
                      kBottomWall, kBottomLeftWall,    kBottomRightWall,
                      kWall};
}();

/// The tiles and the kind of land of a cell.
struct CellPattern {
    CellTiles tiles;
    int terrain;
    auto operator<=>(const CellPattern&) const = default;
};

/// All distinct cells of a layer and their numbers in the layer's file.
struct CellPatterns {
    std::map<CellPattern, int> ids;
    std::vector<CellPattern> by_id;

    /// Returns the number of a pattern. Adds it if it is new.
    int pattern_id(const CellPattern& pattern) {
        const auto [found, is_new] = ids.emplace(pattern, static_cast<int>(by_id.size()));
        if (is_new) by_id.push_back(pattern);
        return found->second;
    }
};

/// The directions in which doors lead, by `Facing`.
struct Direction {
    std::string name;
    int dx, dy;
};
const std::array<Direction, 4> kDirections{
    {{"right", 1, 0}, {"up", 0, -1}, {"left", -1, 0}, {"down", 0, 1}}};

class LandCompiler {
  public:
    LandCompiler(MapText& map, const Tiles& ground, const Tiles& objects)
        : map_(map),
          ground_(ground),
          objects_(objects),
          ground_tiler_(map, ground, objects),
          blocked_(map.width(), map.height()),
          stairs_(no_cells(map.width(), map.height())),
          holes_(no_cells(map.width(), map.height())) {
        for (auto& layer : layers_) {
            layer.assign(map.height(), std::vector<CellTiles>(map.width(), kEmptyCell));
        }
    }

    MapFiles compile() {
        place_ground();
        mark_exits();
        place_objects();
        block_upper_edges();
        for (const Door& door : map_.doors) set_blocked(door.bounds.x, door.bounds.y, false);
        check_reachability(map_, blocked_, stairs_, holes_);
        // Each layer has a file with the number of each cell's pattern and one with the patterns.
        CellPatterns ground, things, roofs;
        MapFiles files{{"_cnv_mp", layer_file(kGround, ground)},
                       {"_1_cnv_mp", layer_file(kThings, things)},
                       {"_4_cnv_mp", layer_file(kThingsInFront, things)},
                       {"_2_cnv_mp", layer_file(kAboveCharacters, roofs)},
                       // Crossings are drawn a second time, above the characters below them.
                       {"_5_cnv_mp", layer_file(kGround, ground, Cells::crossings)},
                       {"_6_cnv_mp", layer_file(kThings, things, Cells::crossings)},
                       {"_MLC_cnv_mp", crossings_file()},
                       {"_st_mp", areas_file()},
                       {"_wp_cnv_mp", doors_file()}};
        files["_cnv_parts_mp"] = files["_5_cnv_parts_mp"] = patterns_file(ground);
        files["_1_cnv_parts_mp"] = files["_4_cnv_parts_mp"] = files["_6_cnv_parts_mp"] =
            patterns_file(things);
        files["_2_cnv_parts_mp"] = patterns_file(roofs);
        files["_cel_cnv_mp"] = terrain_file(ground, things);
        return files;
    }

  private:
    /// Layers from the ground up.
    enum Layer {
        kGround,
        kThings,
        kThingsInFront,    ///< the one in front where two things overlap
        kAboveCharacters,  ///< parts of things that hide characters, such as roofs and treetops
        kLayerCount
    };

    void place_ground() {
        for (int y = 0; y < map_.height(); ++y) {
            for (int x = 0; x < map_.width(); ++x) {
                const Tile& tile = ground_tile(map_, ground_, x, y);
                for (const Quarter& quarter : kQuarters)
                    layers_[kGround][y][x][quarter.index()] =
                        ground_tiler_.tile_id_at(x, y, quarter);
                place_surface(x, y);
                set_blocked(x, y, tile.terrain == kWall || tile.terrain == kHole);
                holes_[y][x] = tile.terrain == kHole;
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
        for (const Quarter& quarter : kQuarters)
            layers_[kThings][y][x][quarter.index()] =
                tile.repeated_id_at(quarter.half_x(x), quarter.half_y(y));
    }

    /// Sets whether a whole cell is blocked.
    void set_blocked(int x, int y, bool blocked) {
        blocked_.set_cell(to_half_cells(x), to_half_cells(y), blocked);
    }

    /// Adds arrows on the floor and gaps in the wall at doors that would otherwise look like any
    /// other edge. A gap shows steps that lead through the wall.
    void mark_exits() {
        for (const Door& door : map_.doors) mark_exit(door);
        join_adjacent_gaps();
        use_low_gaps_at_rooms();
        match_wooden_walls();
    }

    /// Adds the arrow, the gap, or both for a door.
    void mark_exit(const Door& door) {
        if (door.facing == kFacesUp) return;  // such an exit is visible anyway
        const std::string& direction = kDirections[door.facing].name;
        const std::string arrow = "way-" + direction;
        if (!objects_.contains(arrow) || !looks_like_edge(door)) return;
        const int x = door.bounds.x, y = door.bounds.y;
        const bool is_in_wall = ground_tile(map_, ground_, x, y).terrain == kWall;
        if (is_in_wall)
            return add_marker(door, "gap-" + direction, to_half_cells(x), to_half_cells(y));
        // If the door is between the two halves of the wall in front of a floor, there is already a
        // sill. It only needs the arrow, which is on the floor above it.
        const bool has_sill =
            door.facing == kFacesDown && !map_.is_empty(x, y) && map_.is_gap_in_front_wall(x, y);
        add_marker(door, arrow, to_half_cells(x), to_half_cells(has_sill ? y - 1 : y));
        if (!has_sill) add_gap(door);
    }

    void add_marker(const Door& door, const std::string& name, int half_x, int half_y) {
        map_.objects.push_back({name, half_x, half_y, door.line});
    }

    /// Whether a door looks like any other edge of its floor: the floor continues beside the door,
    /// and the cell ahead is blocked.
    bool looks_like_edge(const Door& door) const {
        const int x = door.bounds.x, y = door.bounds.y;
        const auto& [name, dx, dy] = kDirections[door.facing];
        const char floor = letter_at(map_, x, y);
        // The edge of the floor is at a right angle to the door's direction.
        const bool is_open_beside =
            letter_at(map_, x + dy, y + dx) == floor || letter_at(map_, x - dy, y - dx) == floor;
        return is_open_beside &&
               blocked_.is_blocked_for_character(to_half_cells(x + dx), to_half_cells(y + dy));
    }

    /// Shows a gap in the cell behind a door, unless there is a thing or water.
    void add_gap(const Door& door) {
        const auto& [direction, dx, dy] = kDirections[door.facing];
        const int x = door.bounds.x + dx, y = door.bounds.y + dy;
        const std::string gap = gap_prefix(door, x, y) + direction;
        const bool is_water = map_.letters.at(letter_at(map_, x, y)).tile == "water";
        if (has_object_at(x, y) || is_water || !objects_.contains(gap)) return;
        // If another floor ends directly above the gap, the wall of that floor reaches into this
        // cell. Only the half next to the door is free then.
        const bool is_beside_wall =
            door.facing != kFacesDown && map_.is_empty(x, y) && !map_.is_empty(x, y - 1);
        const std::string narrow_gap = gap + "-narrow";
        if (!is_beside_wall || !objects_.contains(narrow_gap))
            return add_marker(door, gap, to_half_cells(x), to_half_cells(y));
        const int half = door.facing == kFacesLeft ? 1 : 0;
        add_marker(door, narrow_gap, to_half_cells(x) + half, to_half_cells(y));
    }

    /// Returns the start of the name of the tile that shows a passage through this cell.
    std::string gap_prefix(const Door& door, int x, int y) const {
        // A floating floor has no wall to go through, so a ladder hangs over its edge. At piers
        // there are ships instead.
        const bool is_hole = ground_tile(map_, ground_, x, y).terrain == kHole;
        if (door.facing == kFacesDown && is_hole && objects_.contains("over-down")) return "over-";
        const bool is_rock = map_.letters.at(letter_at(map_, x, y)).tile.ends_with("rock");
        return is_rock ? "gap-dug-" : "gap-";
    }

    /// Whether the map's text places a thing here, such as a ladder.
    bool has_object_at(int x, int y) const {
        return std::ranges::any_of(map_.objects, [&](const MapObject& object) {
            return !object.is_added_wall() && object.x == to_half_cells(x) &&
                   object.y == to_half_cells(y);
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
        constexpr int kWidth = to_half_cells(1);
        for (MapObject& object : map_.objects) {
            if (object.name != gap) continue;
            const bool before = gaps.contains({object.x - kWidth, object.y});
            const bool after = gaps.contains({object.x + kWidth, object.y});
            if (before != after) object.name += after ? "-begins" : "-ends";
        }
    }

    /// The wall at the lower edge of a room is in the empty cells below the floor. It is less than
    /// a cell high, so a gap in it needs a lower drawing.
    void use_low_gaps_at_rooms() {
        const std::string gap = "gap-down", low_gap = gap + "-of-room";
        if (!objects_.contains(low_gap)) return;
        for (MapObject& object : map_.objects) {
            const bool is_in_room_wall = map_.is_empty(to_cell(object.x), to_cell(object.y));
            if (object.name == gap && is_in_room_wall) object.name = low_gap;
        }
    }

    /// Uses gaps with wooden steps in wooden walls.
    void match_wooden_walls() {
        const auto is_beside_wooden_wall = [&](const MapObject& gap) {
            constexpr int kMaxDistance = to_half_cells(1);
            return std::ranges::any_of(map_.objects, [&](const MapObject& wall) {
                return wall.is_added_wall() && wall.name.starts_with("room-") &&
                       std::abs(wall.x - gap.x) <= kMaxDistance &&
                       std::abs(wall.y - gap.y) <= kMaxDistance;
            });
        };
        for (MapObject& object : map_.objects) {
            const std::string wooden = object.name + "-of-wood";
            if (object.name.starts_with("gap-") && objects_.contains(wooden) &&
                is_beside_wooden_wall(object))
                object.name = wooden;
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
            for (int row = 0; row < tile->height; ++row) {
                for (int column = 0; column < tile->width; ++column) {
                    // Leave out pieces that reach into another area, where they would be visible
                    // without the rest of the thing.
                    const int cell_x = to_cell(x + column), cell_y = to_cell(y + row);
                    if (!ground_tiler_.are_in_separate_areas(cell_x, to_cell(foot - 1), cell_x,
                                                             cell_y))
                        place_piece(*tile, column, row, x + column, y + row);
                }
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
                if (!is_exit) set_blocked(x, area.y, true);
            }
        }
    }

    /// Whether the current thing may reach beyond the edge of the ground, as walls, ladders and
    /// steps through walls do.
    bool may_overhang() const {
        return current_object_->is_added_wall() || current_object_->name.starts_with("over-") ||
               current_object_->name.starts_with("gap-");
    }

    /// Reports a thing that reaches over the edge of a pit, unless it is meant to hang there.
    void check_pit_edge(const Tile& tile, int x, int foot) {
        if (tile.is_flat || tile.terrain != kWall || may_overhang()) return;
        const int cell_x = to_cell(x + tile.width / 2), cell_y = to_cell(foot - 1);
        const std::string& ground = map_.letters.at(letter_at(map_, cell_x, cell_y)).tile;
        if (ground_.contains(ground + "-depth"))
            map_.errors.push_back(
                {current_object_->line,
                 current_object_->name + " reaches over the edge of a pit; move it up",
                 {cell_x, cell_y, 1, 1}});
    }

    /// Reports a thing that ends below the map or in the dark below its area, where it wouldn't be
    /// visible. `x` is the middle of the thing.
    void check_lower_edge(int x, int top, int foot) {
        const int column = std::clamp(to_cell(x), 0, map_.width() - 1);
        const int middle_row = std::max(0, to_cell((top + foot) / 2)), last_row = to_cell(foot - 1);
        const bool is_below_area =
            map_.is_empty(column, last_row) &&
            ground_tiler_.are_in_separate_areas(column, middle_row, column, last_row);
        const bool below = last_row >= map_.height() || is_below_area;
        if (!below || may_overhang()) return;
        map_.errors.push_back(
            {current_object_->line,
             current_object_->name + " reaches beyond the lower edge of its area; move it up",
             {column, std::min(middle_row, map_.height() - 1), 1, 1}});
    }

    /// Places a piece of a thing. `column` and `row` are its position in the thing, `half_x` and
    /// `half_y` that on the map.
    void place_piece(const Tile& tile, int column, int row, int half_x, int half_y) {
        const int x = to_cell(half_x), y = to_cell(half_y);
        if (half_x < 0 || half_y < 0 || x >= map_.width() || y >= map_.height()) return;
        const int quarter = quarter_at(half_x, half_y).index();
        const auto tile_in = [&](Layer layer) -> int& { return layers_[layer][y][x][quarter]; };
        const auto place_below_characters = [&](int tile_id) {
            const Layer layer = tile_in(kThings) == kNoTile ? kThings : kThingsInFront;
            if (tile_in(layer) != kNoTile) report_overlap(x, y);
            tile_in(layer) = tile_id;
        };
        // Each place has room for only one tile above the characters. If the new thing covers a
        // roof, move the roof's tile below the characters.
        if (tile_in(kAboveCharacters) != kNoTile)
            place_below_characters(std::exchange(tile_in(kAboveCharacters), kNoTile));
        if (row < tile.foreground_rows) {
            tile_in(kAboveCharacters) = tile.id_at(column, row);
            return;
        }
        place_below_characters(tile.id_at(column, row));
        blocked_.set(half_x, half_y, tile.terrain == kWall || row < tile.lintel_rows);
        if (tile.terrain == kWall) holes_[y][x] = false;
        if (tile.terrain == kStairs) stairs_[y][x] = true;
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

    int terrain_at(int x, int y) const {
        constexpr int kAllQuarters = 0b1111;
        int walls = 0;  // a bit mask, see `kTerrainByWalls`
        for (const Quarter& quarter : kQuarters)
            walls |= blocked_.is_blocked(quarter.half_x(x), quarter.half_y(y)) << quarter.index();
        if (walls == 0 && stairs_[y][x]) return kStairs;
        if (walls == kAllQuarters && holes_[y][x]) return kHole;
        return kTerrainByWalls[walls];
    }

    enum class Cells { all, crossings };
    /// Returns the file with the number of each cell's pattern, and adds new patterns to
    /// `patterns`.
    std::string layer_file(Layer layer, CellPatterns& patterns, Cells cells = Cells::all) const {
        std::string file;
        append_int16(file, map_.width());
        append_int16(file, map_.height());
        for (int y = 0; y < map_.height(); ++y) {
            for (int x = 0; x < map_.width(); ++x) {
                const bool is_omitted = cells == Cells::crossings && !map_.is_crossing(x, y);
                const CellTiles& cell = is_omitted ? kEmptyCell : layers_[layer][y][x];
                append_int16(file, cell == kEmptyCell
                                       ? kNoTile
                                       : patterns.pattern_id({cell, terrain_at(x, y)}));
            }
        }
        return file;
    }
    /// Returns the file with the four tiles of each pattern.
    static std::string patterns_file(const CellPatterns& patterns) {
        std::string file;
        append_int16(file, static_cast<int>(patterns.by_id.size()));
        for (const CellPattern& pattern : patterns.by_id) {
            for (const int tile_id : pattern.tiles) append_int16(file, tile_id);
        }
        return file;
    }
    /// Returns the file with the kind of land of each pattern.
    static std::string terrain_file(const CellPatterns& ground, const CellPatterns& things) {
        if (ground.by_id.size() > kFirstUpperPattern)
            fail_at(
                0, 0,
                "the ground has too many different cells; use fewer kinds of edges and corners");
        std::string file(kLandFileHeader + kFirstUpperPattern, '\0');
        for (std::size_t i = 0; i < ground.by_id.size(); ++i) {
            file[kLandFileHeader + i] = static_cast<char>(ground.by_id[i].terrain);
        }
        // The game only lets the party fall into holes if some pattern has the kind `kPassable`
        // (see field/actors/terrain.h). So give this kind to the last pattern of the ground,
        // which is unused.
        const bool has_holes = std::ranges::count(ground.by_id, kHole, &CellPattern::terrain) > 0;
        if (has_holes && ground.by_id.size() < kFirstUpperPattern)
            file.back() = seirinki::kPassable;
        for (const CellPattern& pattern : things.by_id) file += static_cast<char>(pattern.terrain);
        return file;
    }

    /// Returns the file with the map's areas. The game expects their edges in half cells.
    std::string areas_file() const {
        std::string file(1, static_cast<char>(map_.areas.size()));
        for (std::size_t i = 0; i < map_.areas.size(); ++i) {
            const Box& area = map_.areas[i];
            const auto close_up = map_.close_ups.find(i);
            const Box view =
                close_up != map_.close_ups.end() ? close_up->second : to_half_cells(area);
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
    std::array<std::vector<std::vector<CellTiles>>, kLayerCount> layers_;
    BlockedCells blocked_;
    CellFlags stairs_, holes_;
    const MapObject* current_object_ = nullptr;  ///< the thing that is currently being placed
};

}  // namespace

MapFiles compile_land(MapText& map, const Tiles& ground, const Tiles& objects) {
    return LandCompiler(map, ground, objects).compile();
}

}  // namespace bake

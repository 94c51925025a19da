#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "bake/map_canvas.h"

// Adds walls where floors border on empty cells.

namespace bake {
namespace {

/// A side of a cell. Its value is the distance to the neighbouring column on this side.
enum Side : int { kLeft = -1, kRight = 1 };
constexpr std::array kSides{kLeft, kRight};
constexpr Side opposite(Side side) { return side == kLeft ? kRight : kLeft; }
std::string name_of(Side side) { return side == kLeft ? "left" : "right"; }

/// Returns the column of half cells at this side of a cell, inside the cell.
constexpr int half_cell_inside(int x, Side side) { return to_half_cells(x) + (side == kRight); }
/// Returns the column of half cells next to a cell on this side.
constexpr int half_cell_beside(int x, Side side) { return half_cell_inside(x, side) + side; }

class WallBuilder {
  public:
    explicit WallBuilder(Canvas& canvas) : canvas_(canvas) {}

    void build() {
        for (int y = 0; y < canvas_.map.height(); ++y) {
            for (int x = 0; x < canvas_.map.width(); ++x) {
                if (is_empty(x, y)) continue;
                if (is_wall(x, y)) add_wall_ends(x, y);
                if (is_wall_top(x, y)) join_wall_top(x, y);
                for (const Side side : kSides) add_side_wall(x, y, side);
                if (!is_wall(x, y) && !is_doorway(x, y)) add_front_wall(x, y);
                if (is_doorway(x, y)) add_sill(x, y);
            }
        }
    }

  private:
    const MapText::Ground& ground(int x, int y) const {
        return canvas_.map.letters.at(canvas_.letter_at(x, y));
    }
    bool is_empty(int x, int y) const { return canvas_.map.is_empty(x, y); }
    bool is_wall(int x, int y) const {
        const Tile* tile = canvas_.ground_at(x, y);
        return tile && tile->is_wall_front();
    }
    bool is_doorway(int x, int y) const { return canvas_.map.has_door_down(x, y); }
    /// Whether two cells can be on the screen together.
    bool are_in_same_area(int x, int y, int next_x, int next_y) const {
        return std::ranges::any_of(canvas_.map.areas, [&](const Box& area) {
            return area.contains(x, y) && area.contains(next_x, next_y);
        });
    }
    /// Whether the next cell is empty and visible together with this floor.
    bool is_visible_edge(int x, int y, int next_x, int next_y) const {
        return canvas_.is_inside(next_x, next_y) && is_empty(next_x, next_y) &&
               are_in_same_area(x, y, next_x, next_y);
    }

    /// Returns the tile of the wall behind a floor, or an empty string if there is none.
    std::string wall_behind(int x, int y) const {
        const auto wall_at = [&](int wall_x) { return !is_empty(wall_x, y) && is_wall(wall_x, y); };
        while (y > 0 && !is_empty(x, y) && !wall_at(x)) {
            // Behind a gap in the wall is another room's wall, so use the wall next to the gap.
            if (wall_at(x - 1) || wall_at(x + 1))
                x += wall_at(x + 1) ? 1 : -1;
            else
                --y;
        }
        return is_empty(x, y) ? "" : ground(x, y).tile;
    }

    /// Returns the name prefix of a floor's walls, which is that of the wall behind it: "hall-wall"
    /// gives "hall-left" and so on, if these tiles exist. Passages between rooms use the walls of
    /// the rooms.
    std::string wall_prefix_at(int x, int y) const {
        constexpr int kLongPassage = 8;
        std::string wall = wall_behind(x, y);
        for (int distance = 1; wall.empty() && distance <= kLongPassage; ++distance) {
            wall = wall_behind(x - distance, y);
            if (wall.empty()) wall = wall_behind(x + distance, y);
        }
        const std::string kind = wall.substr(0, wall.find("-wall")) + '-';
        if (kind == "glass-" || kind == "lost-") return "lab-";  // these walls are in laboratories
        return canvas_.object_tiles.contains(kind + "front") ? kind : "room-";
    }

    /// Adds a piece of a wall, if it exists for this kind of wall.
    void add_piece(const std::string& name, int half_x, int half_y) {
        if (canvas_.object_tiles.contains(name))
            canvas_.map.objects.push_back({name, half_x, half_y});
    }

    /// Returns the lowest row of the wall at this cell.
    int lowest_row(int x, int y) const {
        const char wall = canvas_.letter_at(x, y);
        while (canvas_.is_inside(x, y + 1) && canvas_.letter_at(x, y + 1) == wall) ++y;
        return y;
    }

    bool is_top_row(int x, int y) const {
        return y == 0 || canvas_.letter_at(x, y - 1) != canvas_.letter_at(x, y);
    }

    /// Whether the cell shows the top of a wall within a room, which is a whole cell wide.
    bool is_wall_top(int x, int y) const {
        const Tile* tile = canvas_.ground_at(x, y);
        return tile && tile->ground == "wall-top";
    }

    /// Connects the edges of a wall within a room with the edge of the wall at the lower end of the
    /// room.
    void join_wall_top(int x, int y) {
        const Tile* below = canvas_.ground_at(x, y + 1);
        if (!below || !below->is_patch || below->ground != "hall-top") return;
        for (const Side side : kSides) {
            if (!is_wall_top(x + side, y))
                add_piece("top-ends-" + name_of(side), half_cell_inside(x, side),
                          to_half_cells(y + 1));
        }
    }

    /// Whether a half cell is covered by a thing from the map's text.
    bool is_covered(int half_x, int half_y) const {
        return std::ranges::any_of(canvas_.map.objects, [&](const MapObject& object) {
            const Tile& tile = canvas_.object_tiles.at(object.name);
            return !object.is_added_wall() &&
                   Box{object.x, object.y, tile.width, tile.height}.contains(half_x, half_y);
        });
    }

    /// Whether the wall at the edge of the floor (x, y) joins the wall at (wall_x, wall_y): this
    /// has to be the top of a wall of the same kind.
    bool joins_wall(int x, int y, int wall_x, int wall_y) const {
        return !is_empty(wall_x, wall_y) && is_wall(wall_x, wall_y) && is_top_row(wall_x, wall_y) &&
               wall_prefix_at(wall_x, wall_y) == wall_prefix_at(x, y);
    }

    /// Whether the side of a wall's front is visible, because the wall ends next to this neighbour
    /// or stands in front of it.
    bool shows_side(int x, int y, Side side) const {
        const int next_x = x + side;
        // Next to an empty cell, the wall continues with the side wall of the room.
        if (!canvas_.is_inside(next_x, y) || is_empty(next_x, y)) return false;
        // The neighbouring piece is further back if its foot is higher up.
        if (canvas_.letter_at(next_x, y) == canvas_.letter_at(x, y))
            return lowest_row(next_x, y) < lowest_row(x, y);
        const Tile* next = canvas_.ground_at(next_x, y);
        const bool ends_here = next && (next->terrain == kOpen || next->terrain == kHole);
        return ends_here && are_in_same_area(x, y, next_x, y);
    }

    /// Continues a quay's wall below the planks of a pier, which starts in front of it.
    void add_pier_gaps(const std::string& wall, int x, int y) {
        if (!is_top_row(x, y)) return;
        for (const Side side : kSides) {
            // The pier's left edge is on the right of this wall.
            if (shows_side(x, y, side))
                add_piece(wall + "-gap-" + name_of(opposite(side)), half_cell_beside(x, side),
                          to_half_cells(y));
        }
    }

    /// Adds a corner where a wall ends next to a floor. Rock and cliffs have their own tiles for
    /// that.
    void add_wall_ends(int x, int y) {
        const MapText::Ground& wall = ground(x, y);
        if (!wall.second_tile.empty() || canvas_.ground_tiles.contains(wall.tile + "-ends")) return;
        if (canvas_.object_tiles.contains(wall.tile + "-gap-left"))
            return add_pier_gaps(wall.tile, x, y);
        const bool has_own_top = is_top_row(x, y) && !is_wall_top(x, y - 1);
        std::string corner = "wall-side-";
        if (has_own_top)
            corner = canvas_.ground_at(x, y)->has_battlements ? "battlement-" : "wall-end-";
        for (const Side side : kSides) {
            if (has_own_top && is_wall_top(x + side, y))
                add_piece("top-meets-" + name_of(side), half_cell_beside(x, side),
                          to_half_cells(y));
            if (shows_side(x, y, side))
                add_piece(corner + name_of(side), half_cell_inside(x, side), to_half_cells(y));
        }
    }

    /// Adds the wall at the left or right edge of a floor.
    void add_side_wall(int x, int y, Side side) {
        // If there is another floor above the neighbouring cell, the front of that floor already
        // covers it.
        if (!is_visible_edge(x, y, x + side, y) || !is_empty(x + side, y - 1)) return;
        const int facing = side == kLeft ? kFacesLeft : kFacesRight;
        if (std::ranges::any_of(canvas_.map.doors, [&](const Door& door) {
                return door.facing == facing && door.bounds.contains(x, y);
            }))
            return;
        const std::string wall = wall_prefix_at(x, y) + name_of(side);
        std::string ending;
        if (is_wall(x, y) && is_top_row(x, y)) ending = is_empty(x, y - 1) ? "-top" : "-join";
        const int half_x = half_cell_beside(x, side), below = to_half_cells(y + 1);
        add_piece(wall + ending, half_x, to_half_cells(y));
        if (joins_wall(x, y, x + side, y + 1) && !is_covered(half_x, below))
            add_piece(wall + "-foot", half_x, below);
    }

    /// Whether another room continues beside this cell, and not just an exit of this room.
    bool leads_to_room(int x, int y, Side side) const {
        constexpr int kMaxDoorWidth = 5;
        for (const Door& door : canvas_.map.doors) {
            if (door.bounds.contains(x, y)) return false;  // the steps of the door need the space
        }
        for (int cells = 0; cells <= kMaxDoorWidth; ++cells) {
            if (is_empty(x + side * cells, y)) return false;
        }
        return true;
    }

    /// Returns the pieces for the left or right half of the wall at the lower edge of a floor. Next
    /// to a door, this wall ends with a post. Next to a passage, it joins the passage's wall.
    std::vector<std::string> front_pieces(int x, int y, Side side) const {
        const int next = x + side;
        if (is_empty(next, y + 1)) {
            const bool is_between_areas = ground(x, y).tile.starts_with("wall-between");
            return {is_between_areas ? "front-between" : "front"};
        }
        // A passage on the right begins with its left wall.
        const std::string passage_wall = name_of(opposite(side));
        if (is_empty(next, y + 2) && !leads_to_room(next, y + 1, side))
            return {passage_wall + "-post"};
        if (joins_wall(x, y, next, y + 1)) return {passage_wall + "-under"};
        if (!is_wall(next, y + 1)) return {passage_wall + "-turn"};
        return {"front", passage_wall};
    }

    /// Adds the wall at the lower edge of a floor, and its corners.
    void add_front_wall(int x, int y) {
        if (!is_visible_edge(x, y, x, y + 1) || is_doorway(x, y + 1)) return;
        const std::string prefix = wall_prefix_at(x, y);
        const int below = to_half_cells(y + 1);
        for (const Side side : kSides) {
            for (const std::string& piece : front_pieces(x, y, side))
                add_piece(prefix + piece, half_cell_inside(x, side), below);
            if (is_empty(x + side, y) && is_empty(x + side, y + 1))
                add_piece(prefix + name_of(side) + "-corner", half_cell_beside(x, side), below);
        }
    }

    /// Adds a sill, so that an exit between two posts ends at the wall and not out in the dark.
    void add_sill(int x, int y) {
        if (is_visible_edge(x, y, x, y + 1) && canvas_.map.is_gap_in_front_wall(x, y))
            add_piece(wall_prefix_at(x, y) + "sill", to_half_cells(x), to_half_cells(y) + 1);
    }

    Canvas& canvas_;
};

}  // namespace

void add_walls(Canvas& canvas) {
    auto& objects = canvas.map.objects;
    const auto old_count = static_cast<std::ptrdiff_t>(objects.size());
    WallBuilder(canvas).build();
    // Things with their feet on the same line are drawn in list order. Walls come first, so that a
    // tower hides the ends of the walls beside it.
    std::ranges::rotate(objects, objects.begin() + old_count);
}

}  // namespace bake

#include <algorithm>
#include <string>

#include "bake/map_canvas.h"

// Adds walls where floors border on empty cells.

namespace bake {
namespace {

class WallBuilder {
  public:
    explicit WallBuilder(Canvas& canvas) : canvas_(canvas) {}

    void build() {
        for (int y = 0; y < canvas_.map.height(); ++y) {
            for (int x = 0; x < canvas_.map.width(); ++x) {
                if (is_empty(x, y)) continue;
                if (is_wall(x, y)) add_wall_ends(x, y);
                if (is_wall_top(x, y)) join_rims(x, y);
                add_side_wall(x, y, -1);
                add_side_wall(x, y, 1);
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
        return tile && tile->is_face();
    }
    bool is_doorway(int x, int y) const { return canvas_.map.has_door_down(x, y); }
    /// Whether the next cell is empty and visible together with this floor.
    bool is_visible_edge(int x, int y, int next_x, int next_y) const {
        return canvas_.is_inside(next_x, next_y) && is_empty(next_x, next_y) &&
               std::ranges::any_of(canvas_.map.areas, [&](const Box& area) {
                   return area.contains(x, y) && area.contains(next_x, next_y);
               });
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
    std::string wall_kind_at(int x, int y) const {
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

    void add_part(const std::string& part, int x, int y, int half_x, int half_y) {
        const std::string name = wall_kind_at(x, y) + part;
        if (canvas_.object_tiles.contains(name))
            canvas_.map.objects.push_back({name, half_x, half_y});
    }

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
    void join_rims(int x, int y) {
        const Tile* below = canvas_.ground_at(x, y + 1);
        if (!below || !below->is_patch || below->ground != "hall-top") return;
        if (!is_wall_top(x - 1, y))
            canvas_.map.objects.push_back({"top-ends-left", 2 * x, 2 * y + 2});
        if (!is_wall_top(x + 1, y))
            canvas_.map.objects.push_back({"top-ends-right", 2 * x + 1, 2 * y + 2});
    }

    /// Whether a half cell is covered by a thing from the map's text.
    bool is_covered(int x, int y) const {
        return std::ranges::any_of(canvas_.map.objects, [&](const MapObject& object) {
            const Tile& tile = canvas_.object_tiles.at(object.name);
            return object.line > 0 &&
                   Box{object.x, object.y, tile.width, tile.height}.contains(x, y);
        });
    }

    /// Whether the wall at the edge of the floor (x, y) joins the wall at (wall_x, wall_y): this
    /// has to be the top of a wall of the same kind.
    bool joins_wall(int x, int y, int wall_x, int wall_y) const {
        return !is_empty(wall_x, wall_y) && is_wall(wall_x, wall_y) && is_top_row(wall_x, wall_y) &&
               wall_kind_at(wall_x, wall_y) == wall_kind_at(x, y);
    }

    /// Whether the side of a wall is visible, because the wall ends next to this neighbour or
    /// stands in front of it.
    bool shows_side(int x, int y, int next_x) const {
        if (!canvas_.is_inside(next_x, y) || is_empty(next_x, y)) return false;
        // The neighbouring piece is further back if its foot is higher up.
        if (canvas_.letter_at(next_x, y) == canvas_.letter_at(x, y))
            return lowest_row(next_x, y) < lowest_row(x, y);
        const Tile* tile = canvas_.ground_at(next_x, y);
        // A wall also ends next to a pit or the sky.
        return tile && (tile->terrain == kOpen || tile->terrain == kSea) &&
               std::ranges::any_of(canvas_.map.areas, [&](const Box& area) {
                   return area.contains(x, y) && area.contains(next_x, y);
               });
    }

    /// Continues a quay's wall below the planks of a pier, which starts in front of it.
    void add_pier_gaps(const std::string& wall, int x, int y) {
        if (!is_top_row(x, y)) return;
        if (shows_side(x, y, x + 1))
            canvas_.map.objects.push_back({wall + "-gap-left", 2 * x + 2, 2 * y});
        if (shows_side(x, y, x - 1))
            canvas_.map.objects.push_back({wall + "-gap-right", 2 * x - 1, 2 * y});
    }

    /// Adds a corner where a wall ends next to a floor. Rock and cliffs have their own tiles for
    /// that.
    void add_wall_ends(int x, int y) {
        const MapText::Ground& wall = ground(x, y);
        if (!wall.inner_tile.empty() || canvas_.ground_tiles.contains(wall.tile + "-ends")) return;
        if (canvas_.object_tiles.contains(wall.tile + "-gap-left"))
            return add_pier_gaps(wall.tile, x, y);
        const Tile* tile = canvas_.ground_at(x, y);
        const bool has_battlements = tile && tile->has_battlements;
        const bool has_own_top = is_top_row(x, y) && !is_wall_top(x, y - 1);
        std::string side = "wall-side-";
        if (has_own_top) side = has_battlements ? "battlement-" : "wall-end-";
        if (has_own_top && is_wall_top(x - 1, y))
            canvas_.map.objects.push_back({"top-meets-left", 2 * x - 1, 2 * y});
        if (has_own_top && is_wall_top(x + 1, y))
            canvas_.map.objects.push_back({"top-meets-right", 2 * x + 2, 2 * y});
        if (shows_side(x, y, x - 1) && canvas_.object_tiles.contains(side + "left"))
            canvas_.map.objects.push_back({side + "left", 2 * x, 2 * y});
        if (shows_side(x, y, x + 1) && canvas_.object_tiles.contains(side + "right"))
            canvas_.map.objects.push_back({side + "right", 2 * x + 1, 2 * y});
    }

    void add_side_wall(int x, int y, int direction) {
        // If there is another floor above the neighbouring cell, the front of that floor already
        // covers it.
        if (!is_visible_edge(x, y, x + direction, y) || !is_empty(x + direction, y - 1)) return;
        const int facing = direction < 0 ? kFacesLeft : kFacesRight;
        if (std::ranges::any_of(canvas_.map.doors, [&](const Door& door) {
                return door.facing == facing && door.bounds.contains(x, y);
            }))
            return;
        const std::string side = direction < 0 ? "left" : "right";
        const int half = direction < 0 ? 2 * x - 1 : 2 * x + 2;
        std::string part = side;
        if (is_wall(x, y) && is_top_row(x, y)) part += is_empty(x, y - 1) ? "-top" : "-join";
        add_part(part, x, y, half, 2 * y);
        if (joins_wall(x, y, x + direction, y + 1) && !is_covered(half, 2 * y + 2))
            add_part(side + "-foot", x, y, half, 2 * y + 2);
    }

    /// Whether another room continues beside this cell, and not just an exit of this room.
    bool leads_to_room(int x, int y, int direction) const {
        constexpr int kMaxDoorWidth = 5;
        for (const Door& door : canvas_.map.doors) {
            if (door.bounds.contains(x, y)) return false;  // the steps of the door need the space
        }
        for (int cells = 0; cells <= kMaxDoorWidth; ++cells) {
            if (is_empty(x + direction * cells, y)) return false;
        }
        return true;
    }

    /// Adds the left (-1) or right (1) half of the wall at the lower edge of a floor. Next to a
    /// door, this wall ends with a post. Next to a passage, it joins the passage's wall.
    void add_half_front(int x, int y, int direction) {
        const int half = 2 * x + (direction > 0), low = 2 * y + 2;
        const std::string facing = direction > 0 ? "left" : "right";
        if (is_empty(x + direction, y + 1)) {
            const bool is_between_areas = ground(x, y).tile.starts_with("wall-between");
            return add_part(is_between_areas ? "front-between" : "front", x, y, half, low);
        }
        if (is_empty(x + direction, y + 2) && !leads_to_room(x + direction, y + 1, direction))
            return add_part(facing + "-post", x, y, half, low);
        if (joins_wall(x, y, x + direction, y + 1))
            return add_part(facing + "-under", x, y, half, low);
        if (!is_wall(x + direction, y + 1)) return add_part(facing + "-turn", x, y, half, low);
        add_part("front", x, y, half, low);
        add_part(facing, x, y, half, low);
    }

    void add_front_wall(int x, int y) {
        if (!is_visible_edge(x, y, x, y + 1) || is_doorway(x, y + 1)) return;
        const int low = 2 * y + 2;
        add_half_front(x, y, -1);
        add_half_front(x, y, 1);
        if (is_empty(x - 1, y) && is_empty(x - 1, y + 1))
            add_part("left-corner", x, y, 2 * x - 1, low);
        if (is_empty(x + 1, y) && is_empty(x + 1, y + 1))
            add_part("right-corner", x, y, 2 * x + 2, low);
    }

    /// Adds a sill, so that an exit between two posts ends at the wall and not out in the dark.
    void add_sill(int x, int y) {
        if (is_visible_edge(x, y, x, y + 1) && canvas_.map.is_gap_in_front_wall(x, y))
            add_part("sill", x, y, 2 * x, 2 * y + 1);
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

#include <algorithm>
#include <string>

#include "bake/map_canvas.h"

// Adds walls where floors border on empty cells.

namespace bake {
namespace {

class Walls {
  public:
    explicit Walls(Canvas& canvas) : canvas_(canvas) {}

    void put_up() {
        for (int y = 0; y < canvas_.map.height(); ++y) {
            for (int x = 0; x < canvas_.map.width(); ++x) {
                if (nothing(x, y)) continue;
                if (is_wall(x, y)) show_sides(x, y);
                if (stone_top(x, y)) end_rims(x, y);
                beside(x, y, -1);
                beside(x, y, 1);
                if (!is_wall(x, y) && !is_way_out(x, y)) in_front(x, y);
                if (is_way_out(x, y)) sill(x, y);
            }
        }
    }

  private:
    const MapText::Ground& ground(int x, int y) const {
        return canvas_.map.letters.at(canvas_.at(x, y));
    }
    bool nothing(int x, int y) const { return canvas_.map.empty(x, y); }
    bool is_wall(int x, int y) const {
        const Tile* tile = canvas_.ground_at(x, y);
        return tile && tile->is_face();
    }
    bool is_way_out(int x, int y) const { return canvas_.map.leads_down(x, y); }
    /// Whether the next cell is empty and visible together with this floor.
    bool ends(int x, int y, int next_x, int next_y) const {
        return canvas_.inside(next_x, next_y) && nothing(next_x, next_y) &&
               std::ranges::any_of(canvas_.map.areas, [&](const Box& area) {
                   return area.holds(x, y) && area.holds(next_x, next_y);
               });
    }

    /// Returns the tile of the wall behind a floor, or an empty string if there is none.
    std::string wall_behind(int x, int y) const {
        const auto wall_at = [&](int wall_x) { return !nothing(wall_x, y) && is_wall(wall_x, y); };
        while (y > 0 && !nothing(x, y) && !wall_at(x)) {
            // Behind a gap in the wall is another room's wall, so use the wall next to the gap.
            if (wall_at(x - 1) || wall_at(x + 1))
                x += wall_at(x + 1) ? 1 : -1;
            else
                --y;
        }
        return nothing(x, y) ? "" : ground(x, y).tile;
    }

    /// Returns the name prefix of a floor's walls, which is that of the wall behind it: "hall-wall"
    /// gives "hall-left" and so on, if these tiles exist. Passages between rooms use the walls of
    /// the rooms.
    std::string kind_at(int x, int y) const {
        constexpr int kLongPassage = 8;
        std::string wall = wall_behind(x, y);
        for (int far = 1; wall.empty() && far <= kLongPassage; ++far) {
            wall = wall_behind(x - far, y);
            if (wall.empty()) wall = wall_behind(x + far, y);
        }
        const std::string kind = wall.substr(0, wall.find("-wall")) + '-';
        if (kind == "glass-" || kind == "lost-") return "lab-";  // these walls are in laboratories
        return canvas_.things.contains(kind + "front") ? kind : "room-";
    }

    void put(const std::string& part, int x, int y, int half_x, int half_y) {
        const std::string name = kind_at(x, y) + part;
        if (canvas_.things.contains(name)) canvas_.map.things.push_back({name, half_x, half_y, 0});
    }

    int foot(int x, int y) const {
        const char wall = canvas_.at(x, y);
        while (canvas_.inside(x, y + 1) && canvas_.at(x, y + 1) == wall) ++y;
        return y;
    }

    bool at_top(int x, int y) const { return y == 0 || canvas_.at(x, y - 1) != canvas_.at(x, y); }

    /// Whether the cell shows the top of a wall within a room, which is a whole cell wide.
    bool stone_top(int x, int y) const {
        const Tile* tile = canvas_.ground_at(x, y);
        return tile && tile->ground == "wall-top";
    }

    /// Connects the edges of a wall within a room with the edge of the wall at the lower end of the
    /// room.
    void end_rims(int x, int y) {
        const Tile* below = canvas_.ground_at(x, y + 1);
        if (!below || !below->patch || below->ground != "hall-top") return;
        if (!stone_top(x - 1, y))
            canvas_.map.things.push_back({"top-ends-left", 2 * x, 2 * y + 2, 0});
        if (!stone_top(x + 1, y))
            canvas_.map.things.push_back({"top-ends-right", 2 * x + 1, 2 * y + 2, 0});
    }

    /// Whether a half cell is covered by a thing from the map's text.
    bool hidden(int x, int y) const {
        return std::ranges::any_of(canvas_.map.things, [&](const Thing& thing) {
            const Tile& tile = canvas_.things.at(thing.name);
            return thing.line > 0 && Box{thing.x, thing.y, tile.width, tile.height}.holds(x, y);
        });
    }

    /// Whether the wall at the edge of the floor (x, y) joins the wall at (wall_x, wall_y): this
    /// has to be the top of a wall of the same kind.
    bool runs_on(int x, int y, int wall_x, int wall_y) const {
        return !nothing(wall_x, wall_y) && is_wall(wall_x, wall_y) && at_top(wall_x, wall_y) &&
               kind_at(wall_x, wall_y) == kind_at(x, y);
    }

    /// Adds a corner where a wall ends next to a floor. Rock and cliffs have their own tiles for
    /// that.
    void show_sides(int x, int y) {
        const MapText::Ground& wall = ground(x, y);
        if (!wall.middle.empty() || canvas_.ground.contains(wall.tile + "-ends")) return;
        const auto open = [&](int next_x) {
            if (!canvas_.inside(next_x, y) || nothing(next_x, y)) return false;
            // The neighbouring piece is further back if its foot is higher up.
            if (canvas_.at(next_x, y) == canvas_.at(x, y)) return foot(next_x, y) < foot(x, y);
            const Tile* tile = canvas_.ground_at(next_x, y);
            // A wall also ends next to a pit or the sky.
            return tile && (tile->land == kOpen || tile->land == kSea) &&
                   std::ranges::any_of(canvas_.map.areas, [&](const Box& area) {
                       return area.holds(x, y) && area.holds(next_x, y);
                   });
        };
        // A pier starts in front of the quay's wall, which continues below its planks.
        if (canvas_.things.contains(wall.tile + "-gap-left")) {
            if (at_top(x, y) && open(x + 1))
                canvas_.map.things.push_back({wall.tile + "-gap-left", 2 * x + 2, 2 * y, 0});
            if (at_top(x, y) && open(x - 1))
                canvas_.map.things.push_back({wall.tile + "-gap-right", 2 * x - 1, 2 * y, 0});
            return;
        }
        const Tile* tile = canvas_.ground_at(x, y);
        const bool battlements = tile && tile->battlements;
        const bool own_top = at_top(x, y) && !stone_top(x, y - 1);
        const std::string side = !own_top      ? "wall-side-"
                                 : battlements ? "battlement-"
                                               : "wall-end-";
        if (own_top && stone_top(x - 1, y))
            canvas_.map.things.push_back({"top-meets-left", 2 * x - 1, 2 * y, 0});
        if (own_top && stone_top(x + 1, y))
            canvas_.map.things.push_back({"top-meets-right", 2 * x + 2, 2 * y, 0});
        if (open(x - 1) && canvas_.things.contains(side + "left"))
            canvas_.map.things.push_back({side + "left", 2 * x, 2 * y, 0});
        if (open(x + 1) && canvas_.things.contains(side + "right"))
            canvas_.map.things.push_back({side + "right", 2 * x + 1, 2 * y, 0});
    }

    void beside(int x, int y, int way) {
        // If there is another floor above the neighbouring cell, the front of that floor already
        // covers it.
        if (!ends(x, y, x + way, y) || !nothing(x + way, y - 1)) return;
        const int facing = way < 0 ? 2 : 0;
        if (std::ranges::any_of(canvas_.map.doors, [&](const Door& door) {
                return door.facing == facing && door.place.holds(x, y);
            }))
            return;
        const std::string side = way < 0 ? "left" : "right";
        const int half = way < 0 ? 2 * x - 1 : 2 * x + 2;
        const bool top = is_wall(x, y) && at_top(x, y);
        put(side + (!top ? "" : nothing(x, y - 1) ? "-top" : "-join"), x, y, half, 2 * y);
        if (runs_on(x, y, x + way, y + 1) && !hidden(half, 2 * y + 2))
            put(side + "-foot", x, y, half, 2 * y + 2);
    }

    /// Whether another room continues beside this cell, and not just an exit of this room.
    bool goes_on(int x, int y, int way) const {
        constexpr int kWidestDoor = 5;
        for (const Door& door : canvas_.map.doors) {
            if (door.place.holds(x, y)) return false;  // the steps of the door need the space
        }
        for (int cells = 0; cells <= kWidestDoor; ++cells) {
            if (nothing(x + way * cells, y)) return false;
        }
        return true;
    }

    /// Adds the left (-1) or right (1) half of the wall at the lower edge of a floor. Next to a
    /// door, this wall ends with a post. Next to a passage, it joins the passage's wall.
    void half_front(int x, int y, int way) {
        const int half = 2 * x + (way > 0), low = 2 * y + 2;
        const std::string facing = way > 0 ? "left" : "right";
        if (nothing(x + way, y + 1)) {
            const bool between = ground(x, y).tile.starts_with("wall-between");
            return put(between ? "front-between" : "front", x, y, half, low);
        }
        if (nothing(x + way, y + 2) && !goes_on(x + way, y + 1, way))
            return put(facing + "-post", x, y, half, low);
        if (runs_on(x, y, x + way, y + 1)) return put(facing + "-under", x, y, half, low);
        if (!is_wall(x + way, y + 1)) return put(facing + "-turn", x, y, half, low);
        put("front", x, y, half, low);
        put(facing, x, y, half, low);
    }

    void in_front(int x, int y) {
        if (!ends(x, y, x, y + 1) || is_way_out(x, y + 1)) return;
        const int low = 2 * y + 2;
        half_front(x, y, -1);
        half_front(x, y, 1);
        if (nothing(x - 1, y) && nothing(x - 1, y + 1)) put("left-corner", x, y, 2 * x - 1, low);
        if (nothing(x + 1, y) && nothing(x + 1, y + 1)) put("right-corner", x, y, 2 * x + 2, low);
    }

    /// Adds a sill, so that an exit between two posts ends at the wall and not out in the dark.
    void sill(int x, int y) {
        if (ends(x, y, x, y + 1) && canvas_.map.leads_through_front(x, y))
            put("sill", x, y, 2 * x, 2 * y + 1);
    }

    Canvas& canvas_;
};

}  // namespace

void put_up_walls(Canvas& canvas) {
    auto& things = canvas.map.things;
    const auto others = static_cast<std::ptrdiff_t>(things.size());
    Walls(canvas).put_up();
    // Things with their feet on the same line are drawn in list order. Walls come first, so that a
    // tower hides the ends of the walls beside it.
    std::ranges::rotate(things, things.begin() + others);
}

}  // namespace bake

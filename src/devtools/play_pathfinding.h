#pragma once

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <vector>

#include "data/engine/world.h"
#include "field/actors/character_flags.h"
#include "field/actors/collisions.h"
#include "field/actors/route.h"
#include "field/actors/tap_walk.h"
#include "runtime/devices.h"
#include "state/save_layout.h"

namespace seirinki {

// Pathfinding for plays: on a map, through its doors, and from map to map. A `PixelPosition` is a
// position on a map in pixels; characters and cells are at their upper left corner. A `Position` is
// a cell: column and row.

/// Whether the party walks straight to the tapped point, instead of around obstacles.
inline bool walks_straight_to_taps(const GameLib& app) {
    constexpr int kStraightMode = 1;
    return get(app, saved::option_move_mode) == kStraightMode;
}

inline int distance_between(PixelPosition a, PixelPosition b) {
    return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y));
}

inline rt::Key key_towards(int dx, int dy) {
    if (dx != 0) return dx < 0 ? rt::Key::left : rt::Key::right;
    return dy < 0 ? rt::Key::up : rt::Key::down;
}
inline rt::Key key_towards(Direction direction) { return key_towards(direction.x, direction.y); }
/// Returns the arrow key that turns a character at `from` towards the adjacent position `to`.
inline rt::Key key_towards(PixelPosition from, PixelPosition to) {
    const int dx = to.x - from.x, dy = to.y - from.y;
    return std::abs(dx) > std::abs(dy) ? key_towards(dx, 0) : key_towards(0, dy);
}

constexpr PixelPosition position_of_cell(Position cell) {
    return {cell.x * kCellSize, cell.y * kCellSize};
}
constexpr Position cell_at(PixelPosition position) {
    return {position.x / kCellSize, position.y / kCellSize};
}
/// Returns the middle of the cell whose upper left corner is at this position.
constexpr PixelPosition middle_of_cell(PixelPosition corner) {
    return {corner.x + kCellSize / 2, corner.y + kCellSize / 2};
}

/// The state of a walk on one map.
struct Walk {
    PixelPosition goal;
    TapTarget target{};  ///< what the party wants to reach at `goal`
    int map = -1, stuck_count = 0, frames = 0, taps = 0;
    /// `interrupted`: the walk was interrupted by a scene or battle.
    bool has_passed_door = false, interrupted = false;
    bool has_reached_character = false;     ///< the party has reached the character in `target`
    std::optional<PixelPosition> corner{};  ///< the next corner of the path
    rt::Key held_key = rt::Key::none;
    PixelPosition last_position{-1, -1};
    int resting_frames = 0;  ///< how long the party hasn't moved since the last tap
    /// Positions from which the play has already tapped. At the same position again, it taps
    /// somewhere else.
    std::vector<PixelPosition> tapped_from{};

    /// Resets the path, because the game forgets it after a battle.
    void reset_path() {
        last_position = {-1, -1};
        interrupted = false;
        corner.reset();
    }
};

/// Makes the game rebuild its pathfinding data for this map, because bridges and doors may have
/// moved. Does nothing on the world map, where rebuilding would take too long.
void reset_pathfinding(GameLib& app);
/// Finds a path from the party to a cell, a character or a door, without going through other doors.
/// Returns false if there is none.
bool find_path(GameLib& app, PixelPosition cell, const TapTarget& target = kTappedGround,
               HarmfulGround harm = HarmfulGround::avoid);
/// Removes and returns the next corner of the path found last, or returns no value at its end.
inline std::optional<PixelPosition> take_next_corner(GameLib& app) {
    return next_map_posi_ctrl(app);
}
/// Returns the end of the path found last. The path must have corners left.
PixelPosition path_end(const GameLib& app);

/// Returns where to tap to continue along `walk`: the goal, or the furthest point of the path that
/// is on the screen. Returns none if there is no path.
std::optional<PixelPosition> find_tap_position(GameLib& app, const Walk& walk);
/// Returns the screen position of a position on the map, measured from the upper left corner.
Vec2 window_position(const GameLib& app, PixelPosition position);

/// Returns the doors on this map that the party has to go through to reach `goal`: an empty list if
/// the path needs no door, none if there is no path. `target` is what the party wants to reach
/// there. If it is a door, `goal` isn't used.
std::optional<std::vector<int>> find_doors_to(GameLib& app, PixelPosition goal,
                                              const TapTarget& target);
/// Whether the party can reach something on this map, including through doors.
bool can_reach_ground(GameLib& app, PixelPosition cell);
bool can_reach_character(GameLib& app, int character);
bool can_reach_door(GameLib& app, int door);

/// Returns all positions on this map that the party can reach, including through doors.
std::vector<PixelPosition> reachable_ground(GameLib& app);

/// Returns the doors that lead from this map to another map or, if there is no direct way, to the
/// world map. If `preferred_exit` is given, prefers the exit closest to that position on the world
/// map.
std::vector<int> find_exit(GameLib& app, int map, std::optional<PixelPosition> preferred_exit);

/// The places on the world map that lead to other maps.
inline const List<WarpDestination>& world_places = SYSDAT::map_escape_tbl;
/// Returns the number of the place on the world map that leads to this map. If there are several,
/// prefers the story's current goal.
int world_place_index(const GameLib& app, int map);
/// Returns the position of a map's entrance on the world map, or none for the world map itself.
std::optional<PixelPosition> entrance_on_world(const GameLib& app, int map);

/// The next part of the way to another map, from the world map on foot.
struct LandRoute {
    int gate;  ///< the entrance on the world map to go through next
    /// If that is a cave with two exits: a position on the world map beyond the exit to take.
    std::optional<PixelPosition> exit;
};
/// Returns no value if the map can't be reached on foot.
std::optional<LandRoute> find_land_route(GameLib& app, int map);

}  // namespace seirinki

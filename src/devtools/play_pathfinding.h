#pragma once

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <vector>

#include "field/actors/character_flags.h"
#include "field/actors/collisions.h"
#include "field/actors/tap_walk.h"
#include "runtime/devices.h"
#include "state/save_layout.h"

namespace seirinki {

// Pathfinding for plays: on a map, through its doors, and from map to map. A `PixelPosition` is a
// position on a map, in pixels.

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
/// Returns the arrow key that turns a character at `from` towards the adjacent position `to`.
inline rt::Key key_towards(PixelPosition from, PixelPosition to) {
    const int dx = to.x - from.x, dy = to.y - from.y;
    return std::abs(dx) > std::abs(dy) ? key_towards(dx, 0) : key_towards(0, dy);
}

/// The state of a walk on one map.
struct Walk {
    PixelPosition goal;
    int target = kTappedGround;
    int map = -1, stuck_count = 0, frames = 0, taps = 0;
    /// `interrupted`: the walk was interrupted by a scene or battle.
    bool has_passed_door = false, interrupted = false;
    bool has_greeted = false;  ///< the party has reached the character that was tapped
    std::optional<PixelPosition> corner{};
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

/// Returns where to tap to continue along `walk`: the goal, or the furthest point of the path that
/// is on the screen. Returns none if there is no path.
std::optional<PixelPosition> find_tap_position(GameLib& app, const Walk& walk);
/// Returns the screen position of a position on the map, measured from the upper left corner.
Vec2 window_position(const GameLib& app, PixelPosition position);

/// Returns the doors on this map that the party has to go through to reach `goal`: an empty list if
/// the path needs no door, none if there is no path. `target` is the character, door or ground at
/// the goal, as in `Walk`.
std::optional<std::vector<int>> find_doors_to(GameLib& app, PixelPosition goal, int target);

/// Returns all positions on this map that the party can reach, including through doors.
std::vector<PixelPosition> reachable_ground(GameLib& app);

/// Returns the doors that lead from this map to another map or, if there is no direct way, to the
/// world map. If `preferred_exit` is given, prefers the exit closest to that position on the world
/// map.
std::vector<int> find_exit(GameLib& app, int map, std::optional<PixelPosition> preferred_exit);

/// Returns the number of the place on the world map that leads to this map. If there are several,
/// prefers the story's current goal.
int world_place_index(const GameLib& app, int map);
/// Returns the position of a map's entrance on the world map, or none for the world map itself.
std::optional<PixelPosition> entrance_on_world(const GameLib& app, int map);

/// Returns the next entrance on the world map to go through, on foot, to reach another map. Empty
/// if the map can't be reached on foot. If the path leads through a cave with two exits, sets
/// `exit` to a position beyond the exit to take.
std::vector<int> find_land_route(GameLib& app, int map, std::optional<PixelPosition>& exit);

}  // namespace seirinki

#pragma once

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <vector>

#include "field/actors/bodies.h"
#include "field/actors/hits.h"
#include "field/actors/tap_walk.h"
#include "runtime/devices.h"

namespace seirinki {

// Pathfinding for plays: on a map, through its doors, and from map to map. A `Dot` is a position on
// a map, in pixels.

inline Dot place_of(const GameLib& app, int num) { return {app.gchr_x[num], app.gchr_y[num]}; }
inline bool is_there(const GameLib& app, int num) {
    return gchr_chk_life(app, num) && !has(app, num, flag::hidden);
}

inline int between(Dot a, Dot b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

inline rt::Key key_towards(int dx, int dy) {
    if (dx != 0) return dx < 0 ? rt::Key::left : rt::Key::right;
    return dy < 0 ? rt::Key::up : rt::Key::down;
}
/// Returns the arrow key that turns a character at `from` towards the adjacent position `to`.
inline rt::Key key_towards(Dot from, Dot to) {
    const int dx = to.x - from.x, dy = to.y - from.y;
    return std::abs(dx) > std::abs(dy) ? key_towards(dx, 0) : key_towards(0, dy);
}

/// The state of a walk on one map.
struct Way {
    Dot goal;
    int target = kTappedGround;
    int map = -1, stuck = 0, frames = 0, taps = 0;
    /// `begun`: the walk was interrupted by a scene or battle.
    bool through_door = false, begun = false;
    bool greeted = false;  ///< the party has reached the character that was tapped
    std::optional<Dot> corner{};
    rt::Key held = rt::Key::none;
    Dot before{-1, -1};
    /// Positions from which the play has already tapped. At the same position again, it taps
    /// somewhere else.
    std::vector<Dot> tapped_from{};

    /// Resets the path, because the game forgets it after a battle.
    void look_again() {
        before = {-1, -1};
        begun = false;
        corner.reset();
    }
};

/// Makes the game rebuild its pathfinding data for this map, because bridges and doors may have
/// moved. Does nothing on the world map, where rebuilding would take too long.
void forget_land(GameLib& app);

/// Returns where to tap to continue along `way`: the goal, or the furthest point of the path that
/// is on the screen. Returns none if there is no path.
std::optional<Dot> dot_to_tap(GameLib& app, const Way& way);
/// Returns the screen position of a position on the map, measured from the upper left corner.
Vec2 place_on_picture(const GameLib& app, Dot dot);

/// Returns the doors on this map that the party has to go through to reach `goal`: an empty list if
/// the path needs no door, none if there is no path. `target` is the character, door or ground at
/// the goal, as in `Way`.
std::optional<std::vector<int>> doors_to(GameLib& app, Dot goal, int target);

/// Returns all positions on this map that the party can reach, including through doors.
std::vector<Dot> ground_through_doors(GameLib& app);

/// Returns the doors that lead from this map to another map or, if there is no direct way, to the
/// world map. If `out` is given, prefers the exit closest to that position on the world map.
std::vector<int> way_out(GameLib& app, int map, std::optional<Dot> out);

/// Returns the number of the place on the world map that leads to this map. If there are several,
/// prefers the story's current goal.
int place_on(const GameLib& app, int map);
/// Returns the position of a map's entrance on the world map, or none for the world map itself.
std::optional<Dot> gate_of(const GameLib& app, int map);

/// Returns the next entrance on the world map to go through, on foot, to reach another map. Empty
/// if the map can't be reached on foot. If the path leads through a cave with two exits, sets `out`
/// to a position beyond the exit to take.
std::vector<int> way_over_land(GameLib& app, int map, std::optional<Dot>& out);

}  // namespace seirinki

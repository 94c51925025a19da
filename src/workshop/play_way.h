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

// Finds ways for a play: on a map, through its doors, and from map to map.

inline Dot place_of(const GameLib& app, int num) { return {app.gchr_x[num], app.gchr_y[num]}; }
inline bool is_there(const GameLib& app, int num) {
    return gchr_chk_life(app, num) && !has(app, num, flag::hidden);
}

inline int between(Dot a, Dot b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

inline rt::Key key_towards(int dx, int dy) {
    if (dx != 0) return dx < 0 ? rt::Key::left : rt::Key::right;
    return dy < 0 ? rt::Key::up : rt::Key::down;
}
/// The arrow key that turns somebody at `from` towards the place `to` beside them.
inline rt::Key key_towards(Dot from, Dot to) {
    const int dx = to.x - from.x, dy = to.y - from.y;
    return std::abs(dx) > std::abs(dy) ? key_towards(dx, 0) : key_towards(0, dy);
}

/// The state of a walk on one map.
struct Way {
    Dot goal;
    int target = kTappedGround;
    int map = -1, stuck = 0, frames = 0, taps = 0;
    /// `begun`: a scene or battle has interrupted the walk.
    bool through_door = false, begun = false;
    bool greeted = false;  ///< the way of a tap has ended at the person who was tapped
    std::optional<Dot> corner{};
    rt::Key held = rt::Key::none;
    Dot before{-1, -1};
    /// Places of earlier taps; who comes to one again tries another tap.
    std::vector<Dot> tapped_from{};

    /// After a battle the game has forgotten its path: looks for one again.
    void look_again() {
        before = {-1, -1};
        begun = false;
        corner.reset();
    }
};

/// Makes the game look at the land again, for bridges and doors may have moved; not on the world
/// map, which is too large for that.
void forget_land(GameLib& app);

/// Where a finger has to tap to go on along `way`: the goal, or the furthest part of the path that
/// is on the screen. None if nothing leads there.
std::optional<Dot> dot_to_tap(GameLib& app, const Way& way);
/// The pixel that shows a dot of the map, counted from the upper left corner.
Vec2 place_on_picture(const GameLib& app, Dot dot);

/// The doors of this map on the way from the party to a goal: empty if it can be walked to at once,
/// none if nothing leads there. `target` is what was tapped there.
std::optional<std::vector<int>> doors_to(GameLib& app, Dot goal, int target);

/// All places of this map that the party can reach, through its doors as well.
std::vector<Dot> ground_through_doors(GameLib& app);

/// The doors to go through from a town or cave to another map, or else out onto the world map:
/// there nearest to `out`, if that is given.
std::vector<int> way_out(GameLib& app, int map, std::optional<Dot> out);

/// The number of the place of the world that is on this map; the story's goal if there are several.
int place_on(const GameLib& app, int map);
/// The map's gate on the world map; none for the world map itself.
std::optional<Dot> gate_of(const GameLib& app, int map);

/// The gate of the world map to go through next, on foot, to reach another map; empty if there is
/// none. If it is a cave with two mouths, `out` becomes the side on which the way goes on.
std::vector<int> way_over_land(GameLib& app, int map, std::optional<Dot>& out);

}  // namespace seirinki

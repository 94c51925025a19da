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

// Ways that a play takes: on a map, through its doors, and from map to map.

inline Dot place_of(const GameLib& app, int num) { return {app.gchr_x[num], app.gchr_y[num]}; }
inline bool is_there(const GameLib& app, int num) {
    return gchr_chk_life(app, num) && !has(app, num, flag::hidden);
}

inline int between(Dot a, Dot b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

inline rt::Key key_towards(int dx, int dy) {
    if (dx != 0) return dx < 0 ? rt::Key::left : rt::Key::right;
    return dy < 0 ? rt::Key::up : rt::Key::down;
}
/// Turns somebody towards a place beside them.
inline rt::Key key_towards(Dot from, Dot to) {
    const int dx = to.x - from.x, dy = to.y - from.y;
    return std::abs(dx) > std::abs(dy) ? key_towards(dx, 0) : key_towards(0, dy);
}

/// A walk on one map, as far as it has come.
struct Way {
    Dot goal;
    int target = kTappedGround;
    int map = -1, stuck = 0, frames = 0, taps = 0;
    bool through_door = false, begun = false;  ///< whether a scene or battle came between
    bool greeted = false;                      ///< a finger's way has ended at whoever was tapped
    std::optional<Dot> corner{};
    rt::Key held = rt::Key::none;
    Dot before{-1, -1};
    std::vector<Dot> tapped_from{};  ///< where one comes again, one tries another tap

    /// After a battle the game has forgotten where the way led.
    void look_again() {
        before = {-1, -1};
        begun = false;
        corner.reset();
    }
};

/// Bridges and doors may have moved since the land was last looked at; not on the world map, which
/// is large.
void forget_land(GameLib& app);

/// Where a finger taps to go that way: what is to be reached, or as much of the way as is seen. No
/// answer when nothing leads there.
std::optional<Dot> dot_to_tap(GameLib& app, const Way& way);
/// The pixel that shows a dot of the map, from the upper left corner.
Vec2 place_on_picture(const GameLib& app, Dot dot);

/// The doors of this map between the party and a goal, none when it can be walked to at once.
/// `target` is what was tapped there. No answer when nothing leads there.
std::optional<std::vector<int>> doors_to(GameLib& app, Dot goal, int target);

/// All places of this map to which the party gets, through its doors as well.
std::vector<Dot> ground_through_doors(GameLib& app);

/// The doors that lead from a town or cave to another map, or else out onto the world: nearest to
/// `out` if that is given.
std::vector<int> way_out(GameLib& app, int map, std::optional<Dot> out);

/// The place of the world that is on this map, the story's goal if there are several.
int place_on(const GameLib& app, int map);
/// Its gate on the world map; none for the world itself.
std::optional<Dot> gate_of(const GameLib& app, int map);

/// The gate of the world map through which the way to another map goes on, on foot. Where that is a
/// cave with two mouths, `out` becomes the other one.
std::vector<int> way_over_land(GameLib& app, int map, std::optional<Dot>& out);

}  // namespace seirinki

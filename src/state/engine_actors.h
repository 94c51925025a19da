#pragma once

#include <cstdint>
#include <vector>

#include "state/engine_input.h"

// State of the characters on a map that is stored in the engine object, outside `GameLib`.

namespace seirinki {

/// A position on the map in half cells; x is -1 if there is none.
struct RouteCell {
    int x = -1, y = -1;
    friend bool operator==(RouteCell, RouteCell) = default;
};

/// The route to a tapped position. All positions are map positions in pixels.
struct RouteWork {
    std::vector<RouteCell> corners;  ///< remaining corners; the next one is the last element
    int wish_x = 0, wish_y = 0;      ///< the tapped position
    Point finger;  ///< where the finger touched the screen; unset once the finger steers the party
    int finger_came = 0;  ///< frame in which the finger touched the screen
    /// Number of new routes searched because something blocked the old one.
    int detours = 0;
    bool stops_short = false;  ///< the route ends in front of harmful ground instead of at its goal
    bool greets = false;       ///< the player has reached a character and is facing it
    int refused_x = 0, refused_y = 0;  ///< a tapped position that can't be reached
    /// Frames for which the unreachable position is still marked.
    int refused_for = 0;
    struct Opening {
        int x, y, width, height;  ///< in pixels
    };
    std::vector<Opening> openings;  ///< doorways and gates drawn on the map
};

/// Taps and clicks on the map that arrived while the party couldn't react to them.
struct FieldPresses {
    struct Click {
        int x, y;    ///< in pixels
        int frames;  ///< frames until the click expires
    };
    Click click{};             ///< handled as soon as the party can move
    std::int64_t buttons = 0;  ///< presses of field buttons, handled as soon as the party can move
    Point read_at;             ///< last press on something that is drawn above the map
    int read_when = 0;         ///< frame in which the press in `read_at` happened
};

/// The player's route, early presses and other field state that is stored in the engine object.
struct ActorWork {
    RouteWork route;
    FieldPresses presses;
    /// The y position of the closed bar of field buttons when it was last drawn.
    int field_bar_top = 0;
    int player_old_mov = 0;    ///< above 0 while walking: turning then takes no extra frame
    int game_q_save_wait = 0;  ///< frames until the automatic save after a walk or a scene
};

}  // namespace seirinki

#pragma once

#include <cstdint>
#include <vector>

#include "state/engine_input.h"

// State of the characters on a map that the engine keeps beside `GameLib`.

namespace seirinki {

/// A position on the map in half cells; x is -1 for none.
struct RouteCell {
    int x = -1, y = -1;
    friend bool operator==(RouteCell, RouteCell) = default;
};

/// The route to a tapped place. Positions are in dots of the map.
struct RouteWork {
    std::vector<RouteCell> corners;  ///< corners still ahead; the next one is the last element
    int wish_x = 0, wish_y = 0;      ///< the tapped position
    Point finger;                    ///< where the finger touched the screen, until it steers
    int finger_came = 0;             ///< frame of that touch
    int detours = 0;                 ///< new routes since then, because a character was in the way
    bool stops_short = false;        ///< the route ends before ground that hurts, not at its goal
    bool greets = false;             ///< the player has reached a character and faces it
    int refused_x = 0, refused_y = 0;  ///< a tapped place without a route to it
    int refused_for = 0;               ///< frames for which that place is still marked
    struct Opening {
        int x, y, width, height;  ///< dots
    };
    std::vector<Opening> openings;  ///< drawn doorways and gates of the map
};

/// Presses on the map at times when the party couldn't react to them.
struct FieldPresses {
    struct Click {
        int x, y;    ///< dots
        int frames;  ///< frames for which the click still counts
    };
    Click click{};             ///< carried out as soon as the party is free
    std::int64_t buttons = 0;  ///< buttons of the field, pressed as soon as it is free
    Point read_at;             ///< last press on something drawn above the map
    int read_when = 0;         ///< frame of that press
};

/// Part of the engine object.
struct ActorWork {
    RouteWork route;
    FieldPresses presses;
    int field_bar_top = 0;     ///< y of the field's button bar when last drawn closed
    int player_old_mov = 0;    ///< above 0 while the player walks: turning then takes no frame
    int game_q_save_wait = 0;  ///< frames until the automatic save after a walk
};

}  // namespace seirinki

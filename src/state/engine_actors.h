#pragma once

#include <cstdint>
#include <vector>

#include "state/engine_input.h"

// What those who walk on a map remember beyond the game's own records.

namespace seirinki {

/// A half cell of the map; x is -1 for none.
struct RouteCell {
    int x = -1, y = -1;
    friend bool operator==(RouteCell, RouteCell) = default;
};

/// The way to a tapped place. Places are in dots of the map.
struct RouteWork {
    std::vector<RouteCell> corners;    ///< still to come, the next one last
    int wish_x = 0, wish_y = 0;        ///< what was tapped
    Point finger;                      ///< where it came down on the screen, until it steers,
    int finger_came = 0;               ///< and in which frame
    int detours = 0;                   ///< ways looked for since, because somebody stood in the way
    bool stops_short = false;          ///< before harm, not where one wanted to go
    bool greets = false;               ///< the player has come to somebody and looks at them
    int refused_x = 0, refused_y = 0;  ///< a tap that nothing leads to,
    int refused_for = 0;               ///< shown for so many frames
    struct Opening {
        int x, y, width, height;  ///< dots
    };
    std::vector<Opening> openings;  ///< drawn doorways and gates of the map
};

/// What was pressed on the map while the party couldn't hear it yet, or not any more.
struct FieldPresses {
    struct Click {
        int x, y;    ///< dots
        int frames;  ///< for which it still counts
    };
    Click click{};             ///< it is taken up as soon as the party is free,
    std::int64_t buttons = 0;  ///< and so are those of the field
    Point read_at;             ///< where the hand last pressed something above the map,
    int read_when = 0;         ///< and in which frame
};

/// Part of the engine object.
struct ActorWork {
    RouteWork route;
    FieldPresses presses;
    int field_bar_top = 0;     ///< where the field's closed bar was last seen
    int player_old_mov = 0;    ///< above 0 while it walks: then a turn costs no frame
    int game_q_save_wait = 0;  ///< frames until the automatic save after a walk
};

}  // namespace seirinki

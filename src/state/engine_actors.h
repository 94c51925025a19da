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
    std::vector<RouteCell> waypoints;  ///< remaining corners; the next one is the last element
    int target_x = 0, target_y = 0;    ///< the tapped position
    Point touch_start;    ///< where the finger touched the screen; unset once the finger steers the
                          ///< party
    int touch_frame = 0;  ///< frame in which the finger touched the screen
    /// Number of new routes searched because something blocked the old one.
    int reroute_count = 0;
    /// The route ends in front of harmful ground instead of at its goal.
    bool stops_before_harm = false;
    bool has_reached_character = false;  ///< the player has reached a character and is facing it
    int unreachable_x = 0, unreachable_y = 0;  ///< a tapped position that can't be reached
    /// Frames for which the unreachable position is still marked.
    int unreachable_marker_frames = 0;
    struct Doorway {
        int x, y, width, height;  ///< in pixels
    };
    std::vector<Doorway> doorways;  ///< doorways and gates drawn on the map
};

/// Taps and clicks on the map that arrived while the party couldn't react to them.
struct BufferedInput {
    struct Click {
        int x, y;    ///< in pixels
        int frames;  ///< frames until the click expires
    };
    Click click{};             ///< handled as soon as the party can move
    std::int64_t buttons = 0;  ///< presses of field buttons, handled as soon as the party can move
    Point overlay_press;       ///< last press on something that is drawn above the map
    int overlay_press_frame = 0;  ///< frame in which the press in `overlay_press` happened
};

/// The player's route, early presses and other field state that is stored in the engine object.
struct ActorWork {
    RouteWork route;
    BufferedInput buffered_input;
    /// The y position of the closed bar of field buttons when it was last drawn.
    int field_bar_top = 0;
    int player_old_mov = 0;    ///< above 0 while walking: turning then takes no extra frame
    int game_q_save_wait = 0;  ///< frames until the automatic save after a walk or a scene
};

}  // namespace seirinki

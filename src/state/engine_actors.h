#pragma once

#include <vector>

// What those who walk on a map ask of other rooms.

namespace seirinki {

struct GameLib;

/// Event scripts, battles and the field menu put their own functions here when they are set up.
/// Until then nothing holds the field, nobody has an event, and no menu takes a key.
struct FieldOutside {
    /// Whether an event holds the field: nobody can walk or open a menu.
    bool (*event_holds)(GameLib& app) = [](GameLib&) { return false; };
    /// Looks for the event of a character and answers its kind, 0 for none. `start` also makes it
    /// the running event's script position.
    int (*event_kind)(GameLib& app, int character, bool start) = [](GameLib&, int, bool) {
        return 0;
    };
    /// An event begins: speakers and inserted names of the last one are forgotten.
    void (*event_begins)(GameLib& app) = [](GameLib&) {};
    /// Applies the map area around a place (dots) to `map_move_ofs_x` and its companions.
    void (*map_area)(GameLib& app, int x, int y) = [](GameLib&, int, int) {};
    /// The view jumps to somebody.
    void (*view_follows)(GameLib& app, int character) = [](GameLib&, int) {};
    /// The field menu; true when it took this frame's keys.
    bool (*field_menu)(GameLib& app) = [](GameLib&) { return false; };
    /// The player has walked: a random encounter may begin.
    void (*steps_taken)(GameLib& app) = [](GameLib&) {};
};

/// A half cell of the map; x is -1 for none.
struct RouteCell {
    int x = -1, y = -1;
    friend bool operator==(RouteCell, RouteCell) = default;
};

/// The way to a tapped place. Places are in dots of the map.
struct RouteWork {
    std::vector<RouteCell> corners;    ///< still to come, the next one last
    int wish_x = 0, wish_y = 0;        ///< what was tapped
    int detours = 0;                   ///< ways looked for since, because somebody stood in the way
    bool greets = false;               ///< the player has come to somebody and looks at them
    int refused_x = 0, refused_y = 0;  ///< a tap that nothing leads to,
    int refused_for = 0;               ///< shown for so many frames
    struct Opening {
        int x, y, width, height;  ///< dots
    };
    std::vector<Opening> openings;  ///< drawn doorways and gates of the map
};

/// Part of the engine object.
struct ActorWork {
    RouteWork route;
    int player_old_mov = 0;    ///< above 0 while it walks: then a turn costs no frame
    int game_q_save_wait = 0;  ///< frames until the automatic save after a walk
    FieldOutside outside;
};

}  // namespace seirinki

#pragma once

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

/// The way that the player follows.
struct RouteWork {
    bool set = false;     ///< there is a way to search; else the goal is walked to straight
    RouteCell goal;       ///< its place stays after the last corner, until the next question
    RouteCell character;  ///< whoever was tapped: the way may end on them
    RouteCell next, old;  ///< the corner handed out last, and the one before
};

/// Part of the engine object.
struct ActorWork {
    RouteWork route;
    bool player_move_flg = false;  ///< the party took a step in this frame
    int player_old_mov = 0;        ///< above 0 while it walks: then a turn costs no frame
    int cntPlayMoveStop = 0;       ///< frames in which it tried to walk and didn't move
    int game_q_save_wait = 0;      ///< frames until the automatic save after a walk
    FieldOutside outside;
};

}  // namespace seirinki

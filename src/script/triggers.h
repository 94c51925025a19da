#pragma once

namespace seirinki {
struct GameLib;

// Event tables define which characters are on a map, what kind of event each of them starts, and
// which message the event has. Every entry has a head, followed by conditions and actions with one
// code each.

/// What to search for in an event table. The value is the number of the corresponding script
/// operation, minus 6.
enum class EventTable {
    characters = 0,  ///< all entries whose conditions hold: the characters to create
    kinds = 1,       ///< the next entry about `event_target`, from `event_kind_scan_offset` on
    messages = 2,    ///< the first entry whose conditions hold
};
/// Searches an event table. Returns the position of the entry that was found, 0 for a table of
/// characters, or -1. If `look_only` is set, no actions are carried out.
int scr_action_chk_sub(GameLib& app, int start, EventTable table, bool look_only = false);
/// Creates the map's characters again if a flag or variable has changed.
void mes_chr_make_chk(GameLib& app);

// Scripts can describe a part of a map as if it were at another place on the map. Such a part is
// called an offset area. Its offset is added to all positions that the script has in it.

/// Sets the current offset and the limits of the view for the offset area that contains a position
/// from the script, or for the character in view if the position is (-1, -1).
void chk_area_move(GameLib& app, int x, int y);

// Events that start automatically.

inline constexpr int kNoEvent = 9999;
/// An automatic event begins at the section with this number + the number of the event.
inline constexpr int kFirstEventSection = 10'000;
/// Events up to this number are remembered (`saved::events_seen`) and run only once.
inline constexpr int kLastRememberedEvent = 149;
void make_eve_field_map_tbl(GameLib& app, int idx);
void delete_eve_field_map_tbl(GameLib& app);
/// Returns the first event of a map whose conditions hold, or `kNoEvent`.
int chk_event(const GameLib& app, int map);
/// Starts the event that is due on this map, or a given one. Returns false if there is no message
/// for it.
bool eve_msg_go_chk(GameLib& app);
bool eve_msg_go_chk_sub(GameLib& app, int event);

/// The value of `worpMap` for a warp within the current map.
inline constexpr int kWarpWithinMap = 207;
/// Values of `saved::warp_kind`: how the picture opens after a warp.
namespace warp_kind {
enum : int {
    none = 0,
    leave_dungeon = 1,  ///< requests a warp to the exit of the dungeon, which then becomes `iris`
    iris = 2,
    iris_around_airship = 3,
    fade = 4,  ///< only within the same map; on other maps the same as `iris`
};
}
/// Carries out the warp that a message has requested.
void mes_worp_chk(GameLib& app);

// Not called yet: the function below.

/// Makes the offset area that contains a position on the map the current one. Returns its number,
/// or -1 if there is none.
int chk_area_move_no(GameLib& app, int x, int y);

}  // namespace seirinki

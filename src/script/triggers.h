#pragma once

namespace seirinki {
struct GameLib;

// Event tables say which characters are on a map, what kind of event each of them starts, and which
// message it has. Every entry has a head, then conditions and actions, one code each.

/// What to look for in a table. The value is the number of the operation that does it, minus 6.
enum class EventTable {
    characters = 0,  ///< all entries whose conditions hold: the characters to make
    kinds = 1,       ///< the next entry about `event_target`, from `kind_scan_at` on
    messages = 2,    ///< the first entry whose conditions hold
};
/// Searches an event table. Returns the position of the entry found, 0 for a table of characters,
/// or -1. With `look_only` no actions are carried out.
int scr_action_chk_sub(GameLib& app, int start, EventTable table, bool look_only = false);
/// Makes the map's characters anew when a flag or variable has changed.
void mes_chr_make_chk(GameLib& app);

// Offset areas: parts of a map that lie elsewhere than the script's positions say. The offset of
// such an area is added to all positions in it.

/// Sets the offset and the limits of the view for the area around a place, or with (-1, -1) around
/// the character in view.
void chk_area_move(GameLib& app, int x, int y);

// Events that begin by themselves.

inline constexpr int kNoEvent = 9999;
void make_eve_field_map_tbl(GameLib& app, int idx);
void delete_eve_field_map_tbl(GameLib& app);
/// Returns the first event of a map whose conditions hold, or `kNoEvent`.
int chk_event(const GameLib& app, int map);
/// Starts the event that is due on this map, or a given one. False if there is no message for it.
bool eve_msg_go_chk(GameLib& app);
bool eve_msg_go_chk_sub(GameLib& app, int event);

/// Carries out the warp that a message asked for.
void mes_worp_chk(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Returns the offset area that really lies around a place of the map, or -1.
int chk_area_move_no(GameLib& app, int x, int y);

}  // namespace seirinki

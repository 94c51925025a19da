#pragma once

namespace seirinki {
struct GameLib;

// Event tables tell who is on a map, what talking to them starts and which message it has. Every
// entry has a head and then conditions and small deeds, one code each.

/// What a table is searched for. The value is the operation that does it, less 6.
enum class EventTable {
    characters = 0,  ///< all entries that hold, for the builder of characters
    kinds = 1,       ///< the next entry about `event_target`, from `kind_scan_at` on
    messages = 2,    ///< the first entry that holds
};
/// The position of the entry found, 0 for a table of characters, or -1. `look_only` does no deeds.
int scr_action_chk_sub(GameLib& app, int start, EventTable table, bool look_only = false);
/// Makes the map's characters anew when a flag or variable has changed.
void mes_chr_make_chk(GameLib& app);

// Parts of a map may be drawn somewhere else (offset areas).

/// Finds the area around a place, or with (-1, -1) around the character in view.
void chk_area_move(GameLib& app, int x, int y);

// Events that begin by themselves.

inline constexpr int kNoEvent = 9999;
void make_eve_field_map_tbl(GameLib& app, int idx);
void delete_eve_field_map_tbl(GameLib& app);
/// The first one of a map that is due, or `kNoEvent`.
int chk_event(const GameLib& app, int map);
/// Begins the one of this map, or a given one, if there is a message for it.
bool eve_msg_go_chk(GameLib& app);
bool eve_msg_go_chk_sub(GameLib& app, int event);

/// Carries out the warp that a message asked for.
void mes_worp_chk(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// The area that lies, moved, around a place, or -1.
int chk_area_move_no(GameLib& app, int x, int y);

}  // namespace seirinki

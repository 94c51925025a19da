/*
 * Carries a finished game over into the next start. `store_clear_data` changes the running game
 * only until the copy is made, while `clear_save_make` replaces its flags and values for good and
 * puts the player at a fixed place.
 */
#include "party/new_game_plus.h"

#include "platform/saves.h"
#include "state/cell_size.h"
#include "state/event_kinds.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {

void store_clear_data(GameLib& app, int count) {
    // `remember_last_saved_game` makes the copy. These changes are only for the copy, so restore
    // the running game afterwards.
    const auto values = app.scr_hensu;
    const auto flags = app.scr_flg;
    for (const SavedValue value : {saved::event_request, saved::event_kind_scan_offset,
                                   saved::event_kind, saved::event_running})
        set(app, value, 0);
    // For these two, `kNoEventCharacter` means that no character is involved, so they can't be
    // cleared with 0 like the others.
    for (const SavedValue value : {saved::event_target, saved::event_initiator})
        set(app, value, kNoEventCharacter);
    set(app, saved::clear_count, count);
    remember_last_saved_game(app);
    app.scr_hensu = values;
    app.scr_flg = flags;
}

void clear_save_make(GameLib& app) {
    constexpr int kMusic = 4, kSerena = 1, kFacingUp = 1;
    constexpr int kStartColumn = 13, kStartRow = 82;
    // `mem_flg` and `mem_hensu` have to be filled beforehand. They replace everything, so the
    // start values must be set after them.
    app.scr_flg = app.mem_flg;
    app.scr_hensu = app.mem_hensu;
    set(app, saved::map_entry_fill, 1);
    set(app, saved::music_request, kMusic);
    set(app, saved::player_x, kStartColumn * kCellSize);
    set(app, saved::player_y, kStartRow * kCellSize);
    set(app, saved::player_start_facing, kFacingUp);
    set(app, saved::map, kSerena);
    set(app, saved::map_part, 0);
    set(app, saved::location, kSerena);
    set(app, saved::clear_save_mark, 0);
}

}  // namespace seirinki

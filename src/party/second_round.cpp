/*
 * Keeps a copy of the script variables and flags for play after the ending, and later turns it
 * back into the running state at a new starting place.
 */
#include "party/second_round.h"

#include "platform/saves.h"
#include "state/cell.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {

// The running game is altered just long enough to be copied: its variables and flags are set aside
// first and put back afterwards, so the resets and the new count remain in the copy alone.
void keep_clear_data(GameLib& app, int count) {
    const auto values = app.scr_hensu;
    const auto flags = app.scr_flg;
    constexpr int kNobody = 230;
    using namespace place;
    for (const Place value : {event_request, kind_scan_at, event_kind, event_running})
        set(app, value, 0);
    for (const Place value : {event_target, event_causer}) set(app, value, kNobody);
    set(app, place::clear_count, count);
    copy_to_memory(app);
    app.scr_hensu = values;
    app.scr_flg = flags;
}

void clear_save_make(GameLib& app) {
    constexpr int kMusic = 4, kSerena = 1, kFacingUp = 1;
    // The copy has to be loaded before the values below are set, or it would overwrite them.
    app.scr_flg = app.mem_flg;
    app.scr_hensu = app.mem_hensu;
    set(app, place::enter_faded, 1);
    set(app, place::music_request, kMusic);
    set(app, place::player_x, 13 * kCell);
    set(app, place::player_y, 82 * kCell);
    set(app, place::player_start_facing, kFacingUp);
    set(app, place::map, kSerena);
    set(app, place::map_part, 0);
    set(app, place::place_name, kSerena);
    set(app, place::clear_save_mark, 0);
}

}  // namespace seirinki

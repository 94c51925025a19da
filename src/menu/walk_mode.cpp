/*
 * Changes how the player makes the party walk and keeps the related start-up flags in step. Both
 * the toggle key and the automatic switch-off go through `set_walk_mode_permanently`, which clears
 * those flags before it stores the mode.
 */
#include "menu/walk_mode.h"

#include "field/actors/character_table.h"
#include "field/actors/route.h"
#include "field/actors/tap_walk.h"
#include "input/keys.h"
#include "platform/sound.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

void set_walk_mode_permanently(GameLib& app, int mode) {
    make_walk_mode_permanent(app);
    set(app, saved::option_move_mode, mode);
    // Move the party onto the grid on which routes start.
    if (mode == walk_mode::route) app.event_after_chk_time = 1;
    ResetAtrSizePlayer(app);
}

}  // namespace

void pad_chg_chk(GameLib& app) {
    constexpr int kToggleKey = 41;
    const bool is_menu_idle = app.menu_open_flg && !app.menu_open_anime;
    const bool is_key_shown = app.key_pad_chg_draw && !app.pad_chg_wait && is_menu_idle;
    const bool is_key_pressed =
        app.joyTrg & key_bits(kToggleKey) && !get(app, saved::is_using_buttons);
    // -1 in both coordinates means that there is no target. The key is ignored until the party has
    // no target left.
    const bool is_walking_to_tap = app.ply_next_pos_x != -1 || app.ply_next_pos_y != -1;
    if (!is_key_shown || !is_key_pressed || is_walking_to_tap) return;

    snd_req_sub(app, sound::confirm, kChannelEffect);
    ply_next_pos_init(app);
    route_ctrl_init(app, RouteReset::all);
    // The pad size is saved as an offset from the first pad mode: a saved 1 gives 2 + 1 = 3, the
    // large pad.
    const int tap_mode = get(app, saved::last_tap_mode),
              pad_mode = kFirstPadMode + get(app, saved::last_pad_size);
    // `uses_pad` still sees the old mode here, so a pad leads to the last tap mode and the other
    // way round.
    set_walk_mode_permanently(app, uses_pad(app) ? tap_mode : pad_mode);
}

void make_walk_mode_permanent(GameLib& app) {
    set(app, kComputerFlags,
        get(app, kComputerFlags) & ~(kFirstRunFlag | kPadSuspendedFlag | kPadAutoEnabledFlag));
}

// Pads of another size stay on, even if the flag is set. Switching off also clears the flag, so
// further calls change nothing.
void disable_auto_enabled_pad(GameLib& app) {
    const bool was_auto_enabled = get(app, kComputerFlags) & kPadAutoEnabledFlag;
    if (was_auto_enabled && get(app, saved::option_move_mode) == kFirstPadMode)
        set_walk_mode_permanently(app, walk_mode::route);
}

}  // namespace seirinki

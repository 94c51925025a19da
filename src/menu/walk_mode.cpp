#include "menu/walk_mode.h"

#include "field/actors/character_table.h"
#include "field/actors/route.h"
#include "field/actors/tap_walk.h"
#include "input/keys.h"
#include "platform/sound.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

void walk_by(GameLib& app, int mode) {
    keep_walk_mode(app);
    set(app, place::option_move_mode, mode);
    if (mode == 0) app.event_after_chk_time = 1;
    ResetAtrSizePlayer(app);
}

}  // namespace

void pad_chg_chk(GameLib& app) {
    constexpr int kToggleKey = 41;
    const bool menu_rests = app.menu_open_flg && !app.menu_open_anime;
    const bool walks_to_a_tap = app.ply_next_pos_x != -1 || app.ply_next_pos_y != -1;
    if (!app.key_pad_chg_draw || app.pad_chg_wait || !menu_rests || walks_to_a_tap) return;
    if (get(app, place::keys_in_use) || !(app.joyTrg & key_bits(kToggleKey))) return;

    snd_req_sub(app, sound::confirm, kChannelEffect);
    ply_next_pos_init(app);
    route_ctrl_init(app, Forget::everything);
    const bool by_pad = get(app, place::option_move_mode) >= kFirstPadMode;
    walk_by(app, by_pad ? get(app, place::last_tap_mode)
                        : get(app, place::last_pad_size) + kFirstPadMode);
}

void keep_walk_mode(GameLib& app) {
    set(app, kComputerFacts, get(app, kComputerFacts) & ~(kNewHere | kPadAway | kPadGiven));
}

void lay_given_pad_aside(GameLib& app) {
    const bool given = get(app, kComputerFacts) & kPadGiven;
    if (given && get(app, place::option_move_mode) == kFirstPadMode) walk_by(app, 0);
}

}  // namespace seirinki

#include "script/field_lock.h"

#include <algorithm>

#include "common/notify.h"
#include "field/actors/move_slots.h"
#include "menu/notices.h"
#include "script/message.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kLocked = 0x100;  ///< bit of `sys_window_flg`

bool is_any(int kind, std::initializer_list<int> kinds) {
    return std::ranges::find(kinds, kind) != kinds.end();
}

bool nothing_runs(const GameLib& app) {
    return !get(app, place::event_running) && !get(app, place::event_kind) && !app.chr_mov_flg &&
           !message_runs(app);
}

}  // namespace

bool Scr_lock_chk(GameLib& app) {
    constexpr int kWalkEnded = 7;
    if (app.scr_msg_wait_time >= 1) return true;
    auto& window = app.sys->shared_data.sys_window_flg;
    if (app.npc_eve_req != -1 && app.player_walk_end_flg != kWalkEnded) {
        window |= kLocked;
        return true;
    }
    const int wait = app.scr_msg_wait;
    if ((wait == 9 || wait == kForMoves) && !app.mov_next_chk) return false;
    if (nothing_runs(app)) return false;
    window |= kLocked;
    if (wait == kForChoice) window &= ~kLocked;
    return true;
}

bool scene_runs(GameLib& app) { return app.scr_msg_wait || Scr_lock_chk(app); }

bool Scr_lock_chk_gsys(GameLib& app) { return app.gamPha == kPhaseField && Scr_lock_chk(app); }

bool scr_skip_chk(const GameLib& app) {
    return !get(app, place::skip_forbidden) && !party_chases(app) &&
           is_any(get(app, place::event_kind),
                  {event_kind::talk, event_kind::entry, event_kind::inn}) &&
           !app.rireki_disp_flg && !app.mes_worp_flg && !get(app, place::feature_state) &&
           message_runs(app) && app.scr_msg_wait != kForChoice;
}

bool scr_eve_shop_chk(const GameLib& app) {
    return is_any(get(app, place::event_kind), {23, 24, 25, event_kind::inn, 32, 33, 37, 44});
}
bool scr_eve_yado_chk(const GameLib& app) { return app.yad_plate_flg == 1; }
bool scr_eve_msg_chk(const GameLib& app) {
    return get(app, place::event_kind) == event_kind::talk && get(app, place::message_event);
}

void story_notify_ctrl(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (!sys.story_notify_cnt || scene_runs(app)) return;
    for (std::size_t i = 0; i < static_cast<std::size_t>(sys.story_notify_cnt); ++i)
        notify_req(app, sys.story_notify_titile[i], sys.story_notify_msg[i], false);
    sys.story_notify_cnt = 0;
}

}  // namespace seirinki

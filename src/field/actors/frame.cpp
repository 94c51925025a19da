#include "field/actors/frame.h"

#include <algorithm>

#include "field/actors/animation.h"
#include "field/actors/behaviour.h"
#include "field/actors/carrying.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/followers.h"
#include "field/actors/move_lists.h"
#include "field/actors/move_slots.h"
#include "field/actors/pair.h"
#include "field/actors/player.h"
#include "field/actors/route.h"
#include "field/actors/tap_walk.h"
#include "field/actors/warps.h"
#include "render/render_state.h"
#include "runtime/scene.h"
#include "script/message.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Runs one frame of a character's own movement. Returns `idle` if the character may take a step
/// of the script's current move list (see move_lists.h) in this frame.
MoveResult update_character(GameLib& app, int num, bool locked) {
    if (num == app.plyIdx && !locked && !move_play_chk(app, num)) return MoveResult::idle;
    return gchr_think(app, num);
}

}  // namespace

void run_scr_work_clr(GameLib& app) {
    app.scr_move_flg = std::max<std::int16_t>(0, app.scr_move_flg - 1);
    app.ship_btn_ctrl_typ = 0;
    app.is_moving_on_rail = false;
    reverse_warp_delete_move_key(app);
}

void update_party(GameLib& app) {
    fairy_end_ctrl(app);
    update_leader_appearance(app);
    route_ctrl_exec(app);
    gctrl_player_main(app);
}

void update_characters(GameLib& app, bool locked) {
    // A conversation may start while the leader is being changed. The hop is finished first, so
    // that the leader doesn't hang in the air during the conversation.
    if (locked && app.top_chg_flg) TopChrChgCtrl(app);
    for (int num = 0; num < app.eveChrCnt; ++num) {
        if (app.gchr_flg[num] == 0) continue;
        const bool listens = is_message_open(app) && !move_char_chk(app, num);
        if (!listens) {
            const bool can_take_step = update_character(app, num, locked) == MoveResult::idle;
            if (can_take_step && chr_mov_code_get(app, num)) start_listed_step(app, num);
        }
        if (!has_flags(app, num, character_flag::off_map | character_flag::hidden))
            gchr_cnt_ctrl(app, num);
    }
    update_carried(app);
    update_pair_collision(app);
    update_companions(app);
}

void tefe_chase_ctrl(GameLib& app) {
    constexpr float kDepth = 1000;
    for (std::size_t slot = 0; slot < app.tefe_lock_tbl.size(); ++slot) {
        const int num = app.tefe_chr_chase[slot];
        if (num < 0 || num >= kFieldCharacters) continue;
        rt::Object* effect = app.sys->draw->scene->find(app.tefe_lock_tbl[slot]);
        if (!effect) continue;
        const Vec3 offset = app.tefe_chr_chase_vec[slot];
        const int x = app.gchr_x[num] - app.scr_x;
        const int y = app.gchr_y[num] - app.scr_y;
        effect->set_position(
            {static_cast<float>(x) + offset.x, static_cast<float>(y) + offset.y, kDepth});
    }
}

void cancel_tap_walk(GameLib& app) {
    route_ctrl_init(app, RouteReset::all);
    ply_next_pos_init(app);
}

}  // namespace seirinki

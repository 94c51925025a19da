#include "field/actors/frame.h"

#include <algorithm>

#include "field/actors/animation.h"
#include "field/actors/balloons.h"
#include "field/actors/behaviour.h"
#include "field/actors/crossings.h"
#include "field/actors/followers.h"
#include "field/actors/hits.h"
#include "field/actors/player.h"
#include "field/actors/route.h"
#include "field/actors/tap_walk.h"
#include "field/actors/warps.h"
#include "state/game_system.h"

namespace seirinki {

void run_characters(GameLib& app, bool party_is_free) {
    app.scr_move_flg = std::max(0, app.scr_move_flg - 1);
    app.map_top_obj_wind_flg = 0;
    fukidasi_ctrl(app, kBalloonFrame);
    reverse_warp_delete_move_key(app);
    fairy_end_ctrl(app);
    if (party_is_free) {
        route_ctrl_exec(app);
        gctrl_player_main(app);
    } else {
        route_ctrl_init(app, Forget::everything);
        ply_next_pos_init(app);
    }
    UpdateMultiLevelCrossing(app);
    for (int num = 0; num < app.eveChrCnt; ++num) {
        if (app.gchr_flg[num] == 0) continue;
        if (num != app.plyIdx || !party_is_free) gchr_think(app, num);
        if (!has(app, num, flag::off)) gchr_cnt_ctrl(app, num);
        app.gchr_old_x[num] = app.gchr_object_x[num];
        app.gchr_old_y[num] = app.gchr_object_y[num];
    }
}

}  // namespace seirinki

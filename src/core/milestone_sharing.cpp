#include "core/milestone_sharing.h"

#include <string>

#include "activities/milestones.h"
#include "core/field_frame.h"
#include "core/phases.h"
#include "input/buttons.h"
#include "menu/backdrop.h"
#include "menu/panel.h"
#include "messages/activities.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "script/field_lock.h"
#include "script/transitions.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kShare = 0, kDontShare = 1;
constexpr int kMinReadFrames = 30;  ///< frames that the player needs to notice the question

/// Whether the player is still pressing keys after the battle, and so hasn't read the question yet.
bool is_still_pressing(const GameLib& app) {
    return app.sys->touch_start().is_set() || app.sys->key_event_back_wait > 0 ||
           Input_GetButtonDown(app, Button::confirm) || Input_GetButtonDown(app, Button::cancel);
}

}  // namespace

void share_post_req(GameLib& app) {
    if (app.gamPha != kPhaseField || app.mnuFlg || is_scene_running(app) ||
        is_transition_running(app))
        return;
    // The star stones for the milestone are saved together with the party's position, which isn't
    // known before the first frame of a map.
    if (app.eveChrCnt == 0) return;
    const auto milestone = take_new_milestone(app);
    if (!milestone) return;
    app.genCnt = *milestone;
    app.sys->shared_data.key_spr_not_draw = 1;
    set_panel_cursor(app, kDontShare);
    app.joy_wait = kMinReadFrames;
    app.gamPha = kPhaseSharing;
}

int share_post_ctrl(GameLib& app) {
    constexpr int kShadeAlpha = 150, kPauseFrames = 5;
    const int milestone = app.genCnt;
    if (app.joy_wait > 0 && is_still_pressing(app)) {
        // Forget the press, so that it doesn't answer the question later.
        app.sys->sys_menu_csr_select = false;
        app.joy_wait = kMinReadFrames;
    }
    paint_scr(app);
    back_mesh_draw(app, kShadeAlpha);
    const int answer =
        run_panel(app, {.y = 150,
                        .h = 170,
                        .lines = split_lines(message::share_milestone(
                            milestone_damage(milestone), GetItemName(item_id::star_stones),
                            std::to_string(milestone_reward(milestone)))),
                        .text_y = 182,
                        .line_height = 36,
                        .buttons = {"シェアする", "キャンセル"},
                        .button_y = 350});
    if (answer < 0) return kNoNextPhase;
    answer == kShare ? share_milestone(app, milestone) : decline_milestone(app, milestone);
    app.sys->shared_data.key_spr_not_draw = 0;
    app.joy_wait = kPauseFrames;
    app.gamPha = kPhaseField;
    return kNoNextPhase;
}

}  // namespace seirinki

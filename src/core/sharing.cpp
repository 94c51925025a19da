#include "core/sharing.h"

#include <string>

#include "core/field_frame.h"
#include "core/phases.h"
#include "features/milestones.h"
#include "input/buttons.h"
#include "menu/backdrop.h"
#include "menu/panel.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "say/pastimes.h"
#include "script/field_lock.h"
#include "script/transitions.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kShare = 0, kDontShare = 1;
constexpr int kSeen = 30;  ///< frames that the player needs to notice the question

/// Whether the player is still pressing keys after the battle, and so hasn't read the question yet.
bool presses(const GameLib& app) {
    return app.sys->came_down().there() || app.sys->key_event_back_wait > 0 ||
           Input_GetButtonDown(app, Button::confirm) || Input_GetButtonDown(app, Button::cancel);
}

}  // namespace

void share_post_req(GameLib& app) {
    if (app.gamPha != kPhaseField || app.mnuFlg || scene_runs(app) || transition_runs(app)) return;
    // The star stones for the milestone are saved together with the party's position, which isn't
    // known before the first frame of a map.
    if (app.eveChrCnt == 0) return;
    const auto milestone = milestone_news(app);
    if (!milestone) return;
    app.genCnt = *milestone;
    app.sys->shared_data.key_spr_not_draw = 1;
    panel_cursor_set(app, kDontShare);
    app.joy_wait = kSeen;
    app.gamPha = kPhaseSharing;
}

int share_post_ctrl(GameLib& app) {
    constexpr int kDim = 150, kPause = 5;
    const int milestone = app.genCnt;
    if (app.joy_wait > 0 && presses(app)) {
        // Forget the press, so that it doesn't answer the question later.
        app.sys->sys_menu_csr_select = false;
        app.joy_wait = kSeen;
    }
    paint_scr(app);
    back_mesh_draw(app, kDim);
    const int answer =
        panel_ctrl(app, {.y = 150,
                         .h = 170,
                         .lines = lines_of(say::share_milestone(
                             milestone_damage(milestone), GetItemName(thing::star_stones),
                             std::to_string(milestone_stones(milestone)))),
                         .text_y = 182,
                         .line_height = 36,
                         .buttons = {"シェアする", "キャンセル"},
                         .button_y = 350});
    if (answer < 0) return kWait;
    answer == kShare ? share_milestone(app, milestone) : decline_milestone(app, milestone);
    app.sys->shared_data.key_spr_not_draw = 0;
    app.joy_wait = kPause;
    app.gamPha = kPhaseField;
    return kWait;
}

}  // namespace seirinki

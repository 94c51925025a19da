/*
 * Fills the function pointers of `BattleStage`, so that the battle rules can drive the view
 * without naming its functions. `connect_battle_view` sets the entries for scenes, motions and
 * damage itself and leaves those for single battlers to `connect_battlers`. Some lambdas merely
 * adapt arguments, while others add a step or choose between two functions.
 */
#include "battle/view/connect.h"

#include "battle/positions.h"
#include "battle/view/animations.h"
#include "battle/view/colours.h"
#include "battle/view/damage_numbers.h"
#include "battle/view/entrances.h"
#include "battle/view/frame.h"
#include "battle/view/held_poses.h"
#include "battle/view/models.h"
#include "battle/view/object_changes.h"
#include "battle/view/party_places.h"
#include "battle/view/run_up.h"
#include "battle/view/scene.h"
#include "battle/view/total_damage.h"
#include "battle/view/victory.h"
#include "render/models.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// `btl_main_draw` comes last, so that the picture includes what the steps before it changed in the
// same call.
void draw(GameLib& app) {
    stay_for_blows(app);
    run_object_changes(app);
    run_animations(app);
    hold_poses(app);
    BtlChrAutoMotionSpdReset(app);
    btl_main_draw(app);
}

void fade(GameLib& app, int idx, int opacity, int frames) {
    BtlObjAlphaChangeReq(app, idx, opacity, frames, 0);
}

// Takes effect at once, whereas `fade` is given a number of frames. Red, green and blue come from
// `btl_chr_col`, so the caller can change only the opacity.
void show(GameLib& app, int idx, float opacity) {
    const auto& colour = app.btl_chr_col[idx];
    g3d_col_set_chr_sub(app, idx, {colour[0], colour[1], colour[2], opacity});
}

void face(GameLib& app, int idx) {
    const auto& scale = app.btl_chr_scale[idx];
    // A negative width mirrors the figure: a scale of 1.5 becomes -1.5 if `btl_chr_vector` is set.
    // The stored scale keeps its sign, so repeated calls don't flip the figure back.
    const float width = app.btl_chr_vector[idx] ? -scale[0] : scale[0];
    M_postScale(app, BtlChrObjIdxGet(app, idx), width, scale[1], scale[2]);
}

void connect_battlers(BattleStage& stage) {
    stage.settle = [](GameLib& app) {
        reset_animations(app);
        reset_object_changes(app);
    };
    stage.put_back = BtlChrPositionReset;
    stage.pose_for_auto = pose_for_auto;
    stage.show = show;
    stage.fade = fade;
    stage.face = face;
    stage.move = [](GameLib& app, int idx, const Vec3& to, int frames) {
        // Only indices below `btl_ply_max`, the party, have their destination converted. Enemies
        // move to exactly the place requested.
        BtlObjPositionChgReq(app, idx, idx < app.btl_ply_max ? seen_place(to) : to, frames);
    };
    stage.resize = BtlObjScaleChgReq;
    stage.run_up = run_up;
    stage.swing = swing;
    stage.show_anew = [](GameLib& app, int idx) { show_enemy_anew(app, idx); };
    stage.recolour = [](GameLib& app, int idx) { colour_by_variant(app, idx); };
    stage.arrive = arrive;
    stage.rise = [](GameLib& app, int idx, int wait) { rise(app, idx, wait); };
    stage.companion_comes = arrive_as_companion;
    stage.companion_goes = leave_as_companion;
}

}  // namespace

void connect_battle_view(gameSystem& sys) {
    // The flag passed by the caller is ignored here.
    sys.BtlPlyObjLoad = [](GameLib& app, int position, bool) { BtlPlyObjLoad(app, position); };
    sys.stage.load_scene = load_battle_scene;
    sys.stage.load_enemy = [](GameLib& app, int idx, int area) { BtlEmyObjLoad(app, idx, area); };
    sys.stage.open = open_battle_scene;
    sys.stage.draw = draw;
    sys.stage.close = leave_battle_scene;
    sys.stage.animate_party = [](GameLib& app, int who, int motion) {
        // Winning is handled by `cheer` alone, and `BtlPlyAnimationSet` is skipped.
        if (motion == party_motion::win) return cheer(app, who);
        BtlPlyAnimationSet(app, who, motion);
    };
    sys.stage.animate_enemy = [](GameLib& app, int enemy, int motion) {
        // Unlike the winning pose, this is an addition: the death motion is still set afterwards.
        if (motion == enemy_motion::death) show_last_blow(app, enemy);
        BtlEmyAnimationSet(app, enemy, motion);
    };
    sys.stage.stop_party = [](GameLib& app, int who, int motion) {
        BtlPlyAnimationStop(app, who, motion);
    };
    connect_battlers(sys.stage);
    sys.stage.show_mark = show_mark;
    sys.stage.add_damage = AddTotalDamageReq;
    // One call from the rules runs both steps, the digits before the total.
    sys.stage.count_damage = [](GameLib& app) {
        move_digits(app);
        AddTotalDamageReqCtrl(app);
    };
}

}  // namespace seirinki

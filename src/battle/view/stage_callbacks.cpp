/*
 * Connects battle rules to battle graphics by filling the callbacks of `sys.stage`, and one loader
 * in `sys` itself. `connect_battle_view` sets those for the scene, the motions and the damage
 * numbers, and leaves those that act on single battlers to `connect_battlers`. Many entries are
 * the view's functions themselves. Small adapters stand in where arguments must be changed or
 * dropped, or where one event needs two calls. The adapters hold no state: what they need comes
 * from the `GameLib` passed to them.
 */
#include "battle/view/stage_callbacks.h"

#include "battle/positions.h"
#include "battle/view/animations.h"
#include "battle/view/colours.h"
#include "battle/view/damage_numbers.h"
#include "battle/view/entrances.h"
#include "battle/view/frame.h"
#include "battle/view/held_poses.h"
#include "battle/view/model_tweens.h"
#include "battle/view/models.h"
#include "battle/view/party_positions.h"
#include "battle/view/run_up.h"
#include "battle/view/scene.h"
#include "battle/view/total_damage.h"
#include "battle/view/victory.h"
#include "render/models.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// Drawing comes last, so that the picture includes what the other calls have changed in the same
// frame.
void update_and_draw_battle(GameLib& app) {
    delay_attacker_returns(app);
    update_model_tweens(app);
    update_battle_animations(app);
    hold_poses(app);
    BtlChrAutoMotionSpdReset(app);
    btl_main_draw(app);
}

void fade_battler(GameLib& app, int idx, int opacity, int frames) {
    constexpr int kNoWait = 0;
    BtlObjAlphaChangeReq(app, idx, opacity, frames, kNoWait);
}

void set_battler_opacity(GameLib& app, int idx, float opacity) {
    // `btl_chr_col` holds only red, green and blue. They are passed along unchanged because the
    // call sets all four components together.
    const auto& [red, green, blue] = app.btl_chr_col[idx];
    g3d_col_set_chr_sub(app, idx, {red, green, blue, opacity});
}

void apply_battler_direction(GameLib& app, int idx) {
    // The stored scale keeps its sign and only the drawn width is negated, so repeated calls don't
    // flip the model back. A width of 2 is drawn as -2 each time while the battler is turned.
    const auto& [width, height, depth] = app.btl_chr_scale[idx];
    const bool is_turned = app.btl_chr_vector[idx] != 0;  // drawn with a negative width
    M_postScale(app, BtlChrObjIdxGet(app, idx), is_turned ? -width : width, height, depth);
}

void connect_battlers(BattleStage& stage) {
    stage.cancel_animations = [](GameLib& app) {
        reset_animations(app);
        cancel_model_tweens(app);
    };
    stage.reset_positions = BtlChrPositionReset;
    stage.set_auto_pose = set_auto_pose;
    stage.set_opacity = set_battler_opacity;
    stage.fade_opacity = fade_battler;
    stage.update_direction = apply_battler_direction;
    stage.move_battler = [](GameLib& app, int idx, const Vec3& to, int frames) {
        // Indices below `btl_ply_max` are the party's, and their positions are converted for
        // display first. Enemies go to `to` exactly.
        BtlObjPositionChgReq(app, idx, idx < app.btl_ply_max ? displayed_position(to) : to, frames);
    };
    stage.scale_battler = BtlObjScaleChgReq;
    stage.run_and_hit = run_and_hit;
    stage.hit_again = show_swing;
    stage.refresh_model = [](GameLib& app, int idx) { reload_enemy(app, idx); };
    stage.refresh_colours = [](GameLib& app, int idx) { apply_variant_colour(app, idx); };
    stage.bring_in_enemy = move_enemy_in;
    stage.raise_from_ground = [](GameLib& app, int idx, int wait) { grow_enemy(app, idx, wait); };
    stage.show_companion = show_companion;
    stage.hide_companion = remove_companion;
}

}  // namespace

void connect_battle_view(gameSystem& sys) {
    sys.BtlPlyObjLoad = [](GameLib& app, int party_slot, bool) { BtlPlyObjLoad(app, party_slot); };
    sys.stage.load_scene = load_battle_scene;
    sys.stage.load_enemy = [](GameLib& app, int idx, int area) { BtlEmyObjLoad(app, idx, area); };
    sys.stage.start_scene = open_battle_scene;
    sys.stage.draw_frame = update_and_draw_battle;
    sys.stage.unload_scene = leave_battle_scene;
    sys.stage.animate_party = [](GameLib& app, int battler, int motion) {
        // The victory motion is handed over completely: `BtlPlyAnimationSet` isn't called for it
        // here.
        if (motion == party_motion::win) return celebrate_victory(app, battler);
        BtlPlyAnimationSet(app, battler, motion);
    };
    sys.stage.animate_enemy = [](GameLib& app, int enemy_index, int motion) {
        // Unlike victory, this is an addition: the death motion is still set afterwards.
        if (motion == enemy_motion::death) show_final_hit(app, enemy_index);
        BtlEmyAnimationSet(app, enemy_index, motion);
    };
    sys.stage.stop_party_animation = [](GameLib& app, int battler, int motion) {
        BtlPlyAnimationStop(app, battler, motion);
    };
    connect_battlers(sys.stage);
    sys.stage.show_hit_symbol = show_result_effect;
    sys.stage.add_total_damage = AddTotalDamageReq;
    sys.stage.update_damage_numbers = [](GameLib& app) {
        update_digits(app);
        AddTotalDamageReqCtrl(app);
    };
}

}  // namespace seirinki

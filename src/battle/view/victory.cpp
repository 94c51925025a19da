/*
 * Stages the end of a battle: the effect for the deciding blow, then the party's poses, its move
 * to the middle and the victory text. `show_final_hit` asks `decides_story_fight` whether the blow
 * ends the fight, while `celebrate_victory` handles one battler per call and needs the call for
 * battler 0 to show the text.
 */
#include "battle/view/victory.h"

#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/flow/phases.h"
#include "battle/view/animations.h"
#include "battle/view/model_tweens.h"
#include "effects/battle_effects.h"
#include "effects/battle_view.h"
#include "effects/effect_book.h"
#include "effects/requests.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr Vec3 kStageMiddle{0, 0, 15};

void show_victory_text(GameLib& app) {
    EffectLibrary* library = effect_library(app);
    if (!library) return;
    // The request takes whole hundredths, so the depth of 15 becomes 1,500.
    effect_request_sub(app, {.effect_id = library->id_of("victory"),
                             .x = static_cast<int>(kStageMiddle.x * 100),
                             .y = 0,
                             .z = static_cast<int>(kStageMiddle.z * 100),
                             .in_background = true});
}

/// Whether an enemy still has to be defeated. Chests don't count.
bool must_be_defeated(const GameLib& app, int idx) {
    const bool is_chest = app.btl_chr_agl[idx] == 0;
    return app.btl_chr_hp[idx] > 0 && app.btl_chr_hp_write[idx] > 0 && !is_chest;
}

bool decides_story_fight(const GameLib& app, int idx) {
    if (app.normalBtlMode || is_quiet_battle(app)) return false;
    // An enemy that is going to revive hasn't ended anything yet, so this comes before the check
    // for a core enemy.
    if ((app.btl_chr_flg[idx] & battler_flag::will_revive_partly) ||
        (app.btl_chr_flg3[idx] & battler_flag3::will_revive_with_full_hp_and_ep))
        return false;
    if (is_core_enemy(enemy_kind(app, idx))) return true;
    // The loop includes the enemy that was just hit, so one of its two HP values must already be 0
    // here.
    for (int enemy = app.btl_ply_max; enemy < app.btl_chr_max; ++enemy) {
        if (must_be_defeated(app, enemy)) return false;
    }
    return true;
}

}  // namespace

void show_final_hit(GameLib& app, int enemy_index) {
    EffectLibrary* library = effect_library(app);
    const int idx = app.btl_ply_max + enemy_index;
    if (!library || !IsBtlEffectDrawOk(app) || !decides_story_fight(app, idx)) return;
    const int effect_id = library->id_of("last-blow");
    // One blow can defeat several enemies, so a request that already exists isn't repeated.
    if (!is_requested(app, effect_id))
        request_effect_on(app, idx, {.effect_id = effect_id, .in_background = true});
}

void celebrate_victory(GameLib& app, int battler) {
    constexpr float kSpacing = 1.75f;
    constexpr int kFrames = 22;
    const bool was_defeated = app.btl_chr_hp[battler] < 1;
    if (was_defeated) BtlPlyAnimationStop(app, battler, party_motion::death);
    BtlPlyAnimationSet(app, battler, was_defeated ? party_motion::weak : party_motion::win);
    if (battler == 0) show_victory_text(app);  // only once, not for each member
    // Centers the line on the middle: four members stand at 1.5, 0.5, -0.5 and -1.5 spacings,
    // which puts battler 0 at an offset of 2.625.
    const float position_in_line =
        static_cast<float>(BtlPlayerMaxGet(app) - 1) / 2 - static_cast<float>(battler);
    BtlObjPositionChgReq(app, battler, kStageMiddle + Vec3(position_in_line * kSpacing, 0, 0),
                         kFrames, 0, Ease::out);
}

bool is_victory(const GameLib& app) {
    const int phase = app.btl_pha;
    return app.btlWinFlg && !app.battle_kyousei_end_flg &&
           (phase == battle_phase::victory || phase == battle_phase::result);
}

}  // namespace seirinki

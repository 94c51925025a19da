#include "battle/flow/action_commit.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "battle/actions/after_skills.h"
#include "battle/actions/damage_commit.h"
#include "battle/actions/damage_requests.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "party/equipped_gear.h"
#include "party/gold_and_statistics.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Number of frames after which the battle continues even if effects or movements are still running.
constexpr int kMaxEffectFrames = 301, kMaxMoveFrames = 321;

/// Counts a frame of waiting for effects. Returns false when the battle can continue.
bool continue_effect_wait(GameLib& app) {
    const bool is_running =
        !IsBtlEffectDrawEnd(app) || app.efe_req_wait_chk || are_effects_active(app);
    if (is_running && app.efe_chk_cnt < kMaxEffectFrames) {
        ++app.efe_chk_cnt;
        return true;
    }
    app.battle_efe_idx = -1;  // another effect may soon reuse its entry in the list
    return false;
}

/// Counts a frame of waiting for movements, damage numbers and messages. Returns false when the
/// battle can continue.
bool continue_move_wait(GameLib& app) {
    const bool is_running = app.draw_dam_num_chk || app.chr_move_flg || app.moji_time;
    if (!is_running || app.mov_chk_cnt >= kMaxMoveFrames) return false;
    ++app.mov_chk_cnt;
    return true;
}

/// Counts down a battler's consecutive actions. After the last one, an enemy no longer acts twice
/// per turn, unless all enemies of its kind do.
void count_down_consecutive_actions(GameLib& app) {
    const int actor = acting_battler(app), flags = app.btl_chr_flg2[actor];
    if (!(flags & battler_flag2::two_actions) || (flags & battler_flag2::action_series)) return;
    if (app.renzoku_koudou_cnt == 0) return;
    --app.renzoku_koudou_cnt;
    if (app.renzoku_koudou_cnt != 0) return;
    if (IsBtlEnemy(app, actor) && !(enemy_traits(app, actor) & enemy_trait::double_action))
        app.btl_chr_flg2[actor] &= ~battler_flag2::two_actions;
    app.action_two_flg[actor] = false;
}

/// Lowers a value by 1 % of its base, but by at least 1.
void lower_stat(std::int16_t& modifier, int base) {
    modifier = static_cast<std::int16_t>(modifier - nonzero_percent_of(base, 1));
}

void lower_all_stats(GameLib& app, int idx) {
    lower_stat(app.btl_chr_atk3[idx], app.btl_chr_atk[idx]);
    lower_stat(app.btl_chr_mnd3[idx], app.btl_chr_mnd[idx]);
    lower_stat(app.btl_chr_mdef3[idx], app.btl_chr_mdef[idx]);
    // A metal body has a DEF of -1, and a chest an AGL of 0. Both stay as they are.
    if (app.btl_chr_def[idx] >= 0) lower_stat(app.btl_chr_def3[idx], app.btl_chr_def[idx]);
    if (app.btl_chr_agl[idx] >= 1) lower_stat(app.btl_chr_agl3[idx], app.btl_chr_agl[idx]);
    ++app.paraDownSum[idx];
}

/// Permanently lowers the stats of weakened enemies, by ten steps at most.
void weaken_enemies(GameLib& app) {
    constexpr int kMaxSteps = 10;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (!(app.btl_chr_flg3[idx] & battler_flag3::stat_drop_pending)) continue;
        app.btl_chr_flg3[idx] &= ~battler_flag3::stat_drop_pending;
        for (int i = 0; i < app.paraDownVaule && app.paraDownSum[idx] < kMaxSteps; ++i) {
            lower_all_stats(app, idx);
        }
        show_battler_effect(app, kEffectWeakened, idx, {.blocks_battle = false});
    }
    app.paraDownVaule = 0;
}

/// Heals the party if the action hurt nobody and the acting member wears equipment with that
/// effect. Returns the number of frames that the healing takes, or 0 for none.
int heal_after_harmless_action(GameLib& app) {
    constexpr int kStaggerFrames = 2, kPauseFrames = 12;
    if (!app.isNonDamage) return 0;
    const int percent =
        soubi_kouka_chk(app, acting_battler(app), GearEffect::party_heal_on_harmless_action);
    if (!percent) return 0;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        app.btl_damage_point = BtlHpCalc(app.btl_chr_hp_max[idx], percent);
        BtlDamageReqCtrl(app, idx, {.amount = app.btl_damage_point, .wait = kStaggerFrames * idx});
    }
    return kPauseFrames + kStaggerFrames * app.btl_ply_max;
}

/// Applies all after-effects of an action. Returns whether any of them still have to be shown.
bool apply_after_effects(GameLib& app) {
    count_down_consecutive_actions(app);
    weaken_enemies(app);
    const int wait = heal_after_harmless_action(app);
    const bool has_skill_effects = BtlPhaActEndSkillKoukaChk(app, wait);
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_flg2[idx] & battler_flag2::doomed)
            BtlDeathSet(app, idx, DefeatReason::defeated);
    }
    return wait || has_skill_effects;
}

/// Shows the full hit count of the combo, and saves it if it is the longest combo so far.
void show_combo(GameLib& app) {
    constexpr int kFadeFrames = 3;
    if (app.bcombo_ply_flg2) return;
    if (app.skl_combo_draw_num != app.skl_combo_num) app.hitFadeTime = kFadeFrames;
    app.skl_combo_draw_num = app.skl_combo_draw_num_sub = app.skl_combo_num;
    if (!IsBtlChrActionTurn(app) || app.skl_combo_draw_num_max >= app.skl_combo_num) return;
    app.skl_combo_draw_num_max = app.skl_combo_num;
    Update_Counter(app, saved::best_combo, app.skl_combo_num);
}

/// Refunds the EP that the acting battler's skill cost, plus a bonus, because an enemy fell.
void refund_ep(GameLib& app) {
    const int actor = acting_battler(app), paid = app.btl_shouhi_ep_keep;
    const int percent = skill_row(app.selectSkillIdx).param1 +
                        soubi_kouka_chk(app, actor, GearEffect::healing_and_ep_refund_bonus);
    BtlDamageReqCtrl(
        app, actor, {.amount = paid + paid * percent / 100, .kind = damage_kind::ep, .frames = 40});
}

}  // namespace

void run_after_effects(GameLib& app) {
    if (continue_effect_wait(app) || continue_move_wait(app)) return;
    if (IsBtlEffectDrawOk(app)) BtlMessageClear(app);
    bool has_effects_to_show = false;
    if (!app.isOuenMode && !app.btl_act_end_kouka_chk) {
        app.btl_act_end_kouka_chk = true;
        has_effects_to_show = apply_after_effects(app);
    }
    // If there are effects to show, this phase continues until they have ended.
    if (!has_effects_to_show || app.bcombo_ply_flg2) app.btl_pha = battle_phase::commit;
}

void commit_action(GameLib& app) {
    BtlDamageCommit(app);
    app.efe_chk_cnt = app.mov_chk_cnt = 0;
    show_combo(app);
    for (int idx = 0; idx < app.btl_chr_max; ++idx) app.btl_chr_stat[idx] &= ~ailment::frozen;
    // `BtlDamageCommit` may have started a counterattack.
    const bool is_countered = app.btl_pha == battle_phase::action;
    if (std::exchange(app.kill_ep_heel_flg, false)) {
        app.btl_pha = battle_phase::after_effects;
        refund_ep(app);
    } else if (!is_countered) {
        start_after_action_phase(app);
    }
}

}  // namespace seirinki

#include "battle/flow/after_action.h"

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
#include "party/counters.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

// Number of frames after which the battle continues even if effects or movements are still running.
constexpr int kLongestEffect = 301, kLongestMove = 321;

int worn(GameLib& app, int idx, WornEffect effect) {
    return IsBtlPlayer(app, idx) ? soubi_kouka_chk(app, idx, effect) : 0;
}

bool waits_for_effects(GameLib& app) {
    const bool runs = !IsBtlEffectDrawEnd(app) || app.efe_req_wait_chk || effects_are_busy(app);
    if (runs && app.efe_chk_cnt < kLongestEffect) return ++app.efe_chk_cnt, true;
    app.battle_efe_idx = -1;  // another effect may soon reuse its entry in the list
    return false;
}

bool waits_for_moves(GameLib& app) {
    const bool runs = app.draw_dam_num_chk || app.chr_move_flg || app.moji_time;
    return runs && app.mov_chk_cnt < kLongestMove && ++app.mov_chk_cnt;
}

/// Counts down a battler's consecutive actions. After the last one, an enemy no longer acts twice
/// per turn, unless all enemies of its kind do.
void count_actions_in_a_row(GameLib& app) {
    const int actor = acting_battler(app), marks = app.btl_chr_flg2[actor];
    if (!(marks & mark2::two_actions) || (marks & mark2::more_actions)) return;
    if (!app.renzoku_koudou_cnt || --app.renzoku_koudou_cnt) return;
    const bool keeps =
        IsBtlEnemy(app, actor) &&
        (app.monster_dat_tbl[actor - app.btl_ply_max][enemy_row::flags] & enemy_trait::acts_twice);
    if (IsBtlEnemy(app, actor) && !keeps) app.btl_chr_flg2[actor] &= ~mark2::two_actions;
    app.action_two_flg[actor] = false;
}

/// Lowers a value by 1 % of its base, but by at least 1.
void lower(std::int16_t& layer, int base) {
    layer = static_cast<std::int16_t>(layer - (std::abs(base) < 100 ? 1 : base / 100));
}

void lower_all(GameLib& app, int idx) {
    lower(app.btl_chr_atk3[idx], app.btl_chr_atk[idx]);
    lower(app.btl_chr_mnd3[idx], app.btl_chr_mnd[idx]);
    lower(app.btl_chr_mdef3[idx], app.btl_chr_mdef[idx]);
    if (app.btl_chr_def[idx] >= 0) lower(app.btl_chr_def3[idx], app.btl_chr_def[idx]);
    if (app.btl_chr_agl[idx] >= 1) lower(app.btl_chr_agl3[idx], app.btl_chr_agl[idx]);
    ++app.paraDownSum[idx];
}

/// Permanently lowers the stats of weakened enemies, by ten steps at most.
void weaken_enemies(GameLib& app) {
    constexpr int kMostSteps = 10;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (!(app.btl_chr_flg3[idx] & mark3::weakened)) continue;
        app.btl_chr_flg3[idx] &= ~mark3::weakened;
        for (int i = 0; i < app.paraDownVaule && app.paraDownSum[idx] < kMostSteps; ++i) {
            lower_all(app, idx);
        }
        show_on_battler(app, kEffectWeakened, idx, {.waits = false});
    }
    app.paraDownVaule = 0;
}

/// Heals the party if the action hurt nobody and the acting member wears equipment with that
/// effect. Returns the number of frames that the healing takes, or 0 for none.
int heal_after_peace(GameLib& app) {
    constexpr int kApart = 2, kPause = 12;
    const int percent =
        app.isNonDamage ? worn(app, acting_battler(app), WornEffect::heals_after_peace) : 0;
    if (!percent) return 0;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        app.btl_damage_point = BtlHpCalc(app.btl_chr_hp_max[idx], percent);
        BtlDamageReqCtrl(app, idx, {.amount = app.btl_damage_point, .wait = kApart * idx});
    }
    return kPause + kApart * app.btl_ply_max;
}

/// Applies all after-effects of an action. Returns whether any of them still have to be shown.
bool apply_after_effects(GameLib& app) {
    count_actions_in_a_row(app);
    weaken_enemies(app);
    const int wait = heal_after_peace(app);
    const bool skills = BtlPhaActEndSkillKoukaChk(app, wait);
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_flg2[idx] & mark2::doomed) BtlDeathSet(app, idx, Defeat::fallen);
    }
    return wait || skills;
}

/// Shows the full hit count of the combo, and saves it if it is the longest combo so far.
void show_chain(GameLib& app) {
    constexpr int kFade = 3;
    if (app.bcombo_ply_flg2) return;
    if (app.skl_combo_draw_num != app.skl_combo_num) app.hitFadeTime = kFade;
    app.skl_combo_draw_num = app.skl_combo_draw_num_sub = app.skl_combo_num;
    if (!IsBtlChrActionTurn(app) || app.skl_combo_draw_num_max >= app.skl_combo_num) return;
    app.skl_combo_draw_num_max = app.skl_combo_num;
    Update_Counter(app, place::best_combo, app.skl_combo_num);
}

/// Refunds the EP that the acting battler's skill cost, plus a bonus, because an enemy fell.
void give_ep_back(GameLib& app) {
    const int actor = acting_battler(app), paid = app.btl_shouhi_ep_keep;
    const int percent =
        skill_row(app.selectSkillIdx).param1 + worn(app, actor, WornEffect::gives_more);
    BtlDamageReqCtrl(app, actor,
                     {.amount = paid + paid * percent / 100, .kind = damage_kind::ep, .time = 40});
}

}  // namespace

void show_after_effects(GameLib& app) {
    if (waits_for_effects(app) || waits_for_moves(app)) return;
    if (IsBtlEffectDrawOk(app)) BtlMessageClear(app);
    if (app.isOuenMode || std::exchange(app.btl_act_end_kouka_chk, true) ||
        !apply_after_effects(app) || app.bcombo_ply_flg2) {
        app.btl_pha = battle_phase::commit;
    }
}

void commit_action(GameLib& app) {
    BtlDamageCommit(app, false);
    app.efe_chk_cnt = app.mov_chk_cnt = 0;
    show_chain(app);
    for (int idx = 0; idx < app.btl_chr_max; ++idx) app.btl_chr_stat[idx] &= ~ailment::frozen;
    if (std::exchange(app.phaActEndRetFlg, false)) {
        app.btl_pha = battle_phase::action_over;
    } else if (std::exchange(app.kill_ep_heel_flg, false)) {
        app.btl_pha = battle_phase::action_over;
        give_ep_back(app);
    } else if (app.btl_pha != battle_phase::action) {
        close_action(app);
    }
}

}  // namespace seirinki

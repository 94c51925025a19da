#include "battle/flow/order_preview.h"

#include <algorithm>
#include <cstdlib>

#include "battle/actions/changes.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "common/clear.h"
#include "data/tables/battle_items.h"
#include "data/tables/skills.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Everything that a preview may touch is put back when the preview is over.
auto untouched(GameLib& app) {
    return UnchangedFields(app.btl_act_que_time_cnt, app.btl_chr_add_agl, app.btl_chr_stat,
                           app.btl_chr_flg, app.action_two_flg, app.btl_chr_stat_counter,
                           app.btl_stat_chk_start_cnt, app.btl_stat_chk_max_cnt, app.two_active_flg,
                           app.selectSkillIdx);
}

/// How far a skill changes the speed: what it says, not what luck and gear make of it.
int speed_change(int skill_id, bool lowers) {
    const SkillRow skill = skill_row(skill_id);
    if (lowers)
        return skill.param3 == 100 ? -kTopRank
                                   : -skill_effect_value(skill_id, SkillCode::lowers_agl);
    return skill.param3 == 99 ? skill.param1 : skill.power;
}

void change_speed(GameLib& app, int idx, int percent) {
    const int speed = std::clamp(app.btl_chr_add_agl[idx] + percent, -kTopRank, kTopRank);
    app.btl_chr_add_agl[idx] = static_cast<std::int16_t>(speed);
}

/// Visits whom a skill would reach: a whole side, or whom the cursor has chosen.
template <class Visit>
void for_each_reached(GameLib& app, int range, bool own_side, Visit visit) {
    if (range != range_code::side) {
        for (const int idx : targets_of(app)) {
            if (app.btl_chr_hp[idx] > 0) visit(idx);
        }
        return;
    }
    const bool party = IsBtlChrActionTurn(app) == own_side;
    const int first = party ? 0 : app.btl_ply_max, end = party ? app.btl_ply_max : app.btl_chr_max;
    for (int idx = first; idx < end; ++idx) {
        if (app.btl_chr_hp[idx] > 0) visit(idx);
    }
}

/// What the skill does with the timeline, without showing it.
void apply_quietly(GameLib& app, int skill) {
    const int range = skill_row(skill).range, actor = acting_battler(app);
    const auto carries = [&](SkillCode effect) { return IsSkillFlgSame(skill, effect); };
    if (carries(SkillCode::gives_turn)) {
        for_each_reached(app, range, true,
                         [&](int idx) { BtlSkillQuickSet(app, idx, skill, false); });
    } else if (carries(SkillCode::raises_agl)) {
        const int percent = speed_change(skill, false);
        if (range == range_code::one_other) return change_speed(app, actor, percent);
        for_each_reached(app, range, true, [&](int idx) { change_speed(app, idx, percent); });
    } else if (carries(SkillCode::lowers_agl)) {
        const int percent = speed_change(skill, true);
        for_each_reached(app, range, false, [&](int idx) { change_speed(app, idx, percent); });
    } else if (carries(SkillCode::delays)) {
        for_each_reached(app, range, false,
                         [&](int idx) { BtlSkillKouchokuSet(app, idx, skill, false); });
    } else if (carries(SkillCode::raises_own_agl)) {
        BtlSkillKasokuSet(app, actor, skill, SkillCode::raises_own_agl, false);
    } else if (carries(SkillCode::hastens)) {
        for_each_reached(app, range, true, [&](int idx) {
            BtlSkillKasokuSet(app, idx, skill, SkillCode::hastens, false);
        });
    } else if (carries(SkillCode::hastens_friends)) {
        for_each_reached(app, range_code::side, true, [&](int idx) {
            if (idx != actor) BtlSkillKasokuSet(app, idx, skill, SkillCode::hastens_friends, false);
        });
    }
}

bool gives_second_action(const GameLib& app, int skill) {
    const SkillRow row = skill_row(skill);
    const int actor = acting_battler(app);
    if (IsSkillFlgSame(skill, SkillCode::acts_again_with_charge) &&
        app.btl_ply_enazi[actor] >= row.param3)
        return true;
    if (IsSkillFlgSame(skill, SkillCode::acts_again_on_first_turn) && app.btl_chr_turn[actor] == 1)
        return true;
    return IsSkillFlgSame(skill, SkillCode::raises_all) && row.param3 == 100;
}

/// The order once whoever acts has paid for the skill.
void show_order_after_skill(GameLib& app) {
    const int actor = acting_battler(app);
    BtlActEndTimeSet(app, actor, false, !IsBtlTwoAtionTurn(app, actor));
    BtlActOrderTblSet(app, false);
    ActMoveChgChk(app);
}

}  // namespace

void BtlActChgSkillTempSet(GameLib& app, int skill) {
    const auto battle = untouched(app);
    apply_quietly(app, skill);
    app.two_active_flg = gives_second_action(app, skill);
    app.selectSkillIdx = skill;
    show_order_after_skill(app);
}

void BtlActChgItemTempSet(GameLib& app, int item) {
    constexpr int kFaster = 0x4000, kSlower = 0x4000000;
    const auto battle = untouched(app);
    const BattleItem effect = GDAT::btlItemDataTbl[item];
    const int percent = effect.effects & kFaster   ? effect.amount
                        : effect.effects & kSlower ? -effect.amount
                                                   : 0;
    const bool known = effect.range == range_code::one || effect.range == range_code::side;
    bool changed = false;
    if (percent && known) {
        for_each_reached(app, effect.range, app.area_check < kPartyAreas, [&](int idx) {
            change_speed(app, idx, percent);
            changed = true;
        });
    }
    BtlActOrderTblSet(app, true);
    if (changed) ActMoveChgChk(app);
}

void BtlActChgNorAttackTempSet(GameLib& app) {
    const auto battle = untouched(app);
    const int actor = acting_battler(app);
    const int percent =
        IsBtlPlayer(app, actor) ? soubi_kouka_chk(app, actor, WornEffect::blow_delays) : 0;
    for (int i = 0; percent && i < app.tag_set_idx_max; ++i) {
        const int target = app.btl_tag_set_tbl[i];
        if (target >= 0) BtlSoubiKouchokuSet(app, target, percent, false);
    }
    BtlActOrderTblSet(app, true);
    if (percent) ActMoveChgChk(app);
}

void BtlActChgSkillWaitTempSet(GameLib& app, int skill) {
    const auto battle = untouched(app);
    app.selectSkillIdx = skill;
    show_order_after_skill(app);
}

void BtlActWaitTest(GameLib& app, int skill) {
    skill < 0 ? BtlActOrderTblSet(app, true) : BtlActChgSkillWaitTempSet(app, skill);
    BtlActTblCopy(app);
}

}  // namespace seirinki

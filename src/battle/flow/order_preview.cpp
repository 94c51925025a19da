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
#include "data/tables/battle_items.h"
#include "data/tables/skills.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Returns by how much a skill changes speed according to its data. Ignores chance and equipment.
int speed_change(int skill_id, bool lowers) {
    const SkillRow skill = skill_row(skill_id);
    if (lowers)
        return skill.param3 == 100 ? -kTopRank
                                   : -skill_effect_value(skill_id, SkillCode::lowers_agl);
    return skill.param3 == 99 ? skill.param1 : skill.power;
}

void change_speed(Timeline& line, int idx, int percent) {
    const int speed = std::clamp(line.btl_chr_add_agl[idx] + percent, -kTopRank, kTopRank);
    line.btl_chr_add_agl[idx] = static_cast<std::int16_t>(speed);
}

/// Calls `visit` for each living battler that a skill would reach: a whole side, or the targets
/// that are selected with the cursor.
template <class Visit>
void for_each_reached(const GameLib& app, int range, bool own_side, Visit visit) {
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

/// Returns a copy of the timeline with the changes that the skill would make to it.
Timeline with_skill(const GameLib& app, int skill) {
    const int range = skill_row(skill).range, actor = acting_battler(app);
    Timeline line = app;
    const auto carries = [&](SkillCode effect) { return IsSkillFlgSame(skill, effect); };
    const auto moves = [&](SkillCode effect) {
        return [&, effect](int idx) { move_by_skill(app, line, idx, skill, effect); };
    };
    if (carries(SkillCode::gives_turn)) {
        for_each_reached(app, range, true, moves(SkillCode::gives_turn));
    } else if (carries(SkillCode::raises_agl)) {
        const int percent = speed_change(skill, false);
        if (range == range_code::one_other) {
            change_speed(line, actor, percent);
        } else {
            for_each_reached(app, range, true, [&](int idx) { change_speed(line, idx, percent); });
        }
    } else if (carries(SkillCode::lowers_agl)) {
        const int percent = speed_change(skill, true);
        for_each_reached(app, range, false, [&](int idx) { change_speed(line, idx, percent); });
    } else if (carries(SkillCode::delays)) {
        for_each_reached(app, range, false, moves(SkillCode::delays));
    } else if (carries(SkillCode::raises_own_agl)) {
        moves(SkillCode::raises_own_agl)(actor);
    } else if (carries(SkillCode::hastens)) {
        for_each_reached(app, range, true, moves(SkillCode::hastens));
    } else if (carries(SkillCode::hastens_friends)) {
        for_each_reached(app, range_code::side, true, [&](int idx) {
            if (idx != actor) moves(SkillCode::hastens_friends)(idx);
        });
    }
    return line;
}

bool gives_second_action(const GameLib& app, int skill) {
    const SkillRow row = skill_row(skill);
    const int actor = acting_battler(app);
    if (app.action_two_flg[actor]) return false;
    if (IsSkillFlgSame(skill, SkillCode::acts_again_with_charge) &&
        app.btl_ply_enazi[actor] >= row.param3)
        return true;
    if (IsSkillFlgSame(skill, SkillCode::acts_again_on_first_turn) && app.btl_chr_turn[actor] == 1)
        return true;
    return IsSkillFlgSame(skill, SkillCode::raises_all) && row.param3 == 100;
}

/// Shows what the turn order would be after the acting battler has used a skill. The skill's own
/// wait counts only if the battler doesn't get another action first.
void show_order_after_skill(GameLib& app, Timeline line, int skill, bool acts_again) {
    pay_turn(app, line, acting_battler(app), {skill, !acts_again, true});
    show_order(app, line);
    ActMoveChgChk(app);
}

/// Shows what the turn order would be after an action that adds no wait of its own.
void show_order_after(GameLib& app, Timeline line, bool changed) {
    pay_turn(app, line, acting_battler(app), {.earned = true});
    show_order(app, line);
    if (changed) ActMoveChgChk(app);
}

}  // namespace

void BtlActChgSkillTempSet(GameLib& app, int skill) {
    const bool acts_again =
        gives_second_action(app, skill) || IsBtlTwoAtionTurn(app, acting_battler(app));
    show_order_after_skill(app, with_skill(app, skill), skill, acts_again);
}

void BtlActChgItemTempSet(GameLib& app, int item) {
    constexpr int kFaster = 0x4000, kSlower = 0x4000000;
    Timeline line = app;
    const BattleItem effect = GDAT::btlItemDataTbl[item];
    const int percent = effect.effects & kFaster   ? effect.amount
                        : effect.effects & kSlower ? -effect.amount
                                                   : 0;
    const bool known = effect.range == range_code::one || effect.range == range_code::side;
    bool changed = false;
    if (percent && known) {
        for_each_reached(app, effect.range, app.area_check < kPartyAreas, [&](int idx) {
            change_speed(line, idx, percent);
            changed = true;
        });
    }
    show_order_after(app, line, changed);
}

void BtlActChgNorAttackTempSet(GameLib& app) {
    Timeline line = app;
    const int actor = acting_battler(app);
    const int percent =
        IsBtlPlayer(app, actor) ? soubi_kouka_chk(app, actor, WornEffect::blow_delays) : 0;
    for (const int target : targets_of(app)) {
        if (percent) delay_by_gear(app, line, target, percent);
    }
    show_order_after(app, line, percent);
}

void BtlActChgSkillWaitTempSet(GameLib& app, int skill) {
    show_order_after_skill(app, app, skill, IsBtlTwoAtionTurn(app, acting_battler(app)));
}

void BtlActWaitTest(GameLib& app, int skill) {
    skill < 0 ? BtlActOrderTblSet(app) : BtlActChgSkillWaitTempSet(app, skill);
    BtlActTblCopy(app);
}

}  // namespace seirinki

#include "battle/flow/order_preview.h"

#include <algorithm>
#include <cstdlib>

#include "battle/actions/skill_properties.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_reset.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "data/tables/battle_items.h"
#include "data/tables/skills.h"
#include "party/equipped_gear.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Returns by how many percent a skill raises speed according to its data, without the effects of
/// chance and equipment.
int speed_gain(int skill_id) {
    constexpr int kGainInParam1 = 99;
    const SkillRow skill = skill_row(skill_id);
    return skill.param3 == kGainInParam1 ? skill.param1 : skill.power;
}

/// Like `speed_gain`, but for skills that lower speed.
int speed_loss(int skill_id) {
    constexpr int kLowersToMinimum = 100;
    if (skill_row(skill_id).param3 == kLowersToMinimum) return kMaxStatChange;
    return skill_effect_value(skill_id, SkillCode::agl_debuff);
}

void change_speed(Timeline& timeline, int idx, int percent) {
    const int speed =
        std::clamp(timeline.btl_chr_add_agl[idx] + percent, -kMaxStatChange, kMaxStatChange);
    timeline.btl_chr_add_agl[idx] = static_cast<std::int16_t>(speed);
}

/// Which side a skill targets, as seen by its user.
enum class Targets { allies, opponents };

/// Calls `visit` for each living battler that a skill would reach: a whole side, or the targets
/// that are selected with the cursor.
template <class Visit>
void for_each_target(const GameLib& app, int range, Targets targets, Visit visit) {
    if (range != range_code::side) {
        for (const int idx : unique_targets(app)) {
            if (app.btl_chr_hp[idx] > 0) visit(idx);
        }
        return;
    }
    const bool is_party_side = IsBtlChrActionTurn(app) == (targets == Targets::allies);
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (IsBtlChr(app, idx) == is_party_side && app.btl_chr_hp[idx] > 0) visit(idx);
    }
}

/// Returns a copy of the timeline with the changes that the skill would make to it.
Timeline timeline_after_skill(const GameLib& app, int skill) {
    const int range = skill_row(skill).range, actor = acting_battler(app);
    Timeline timeline = current_timeline(app);
    const auto has_effect = [&](SkillCode effect) { return IsSkillFlgSame(skill, effect); };
    // Returns a function that applies one of the skill's effects to the next turn of a battler.
    const auto shift_by = [&](SkillCode effect) {
        return [&, effect](int idx) { move_turn_by_skill(app, timeline, idx, skill, effect); };
    };
    if (has_effect(SkillCode::immediate_turn)) {
        for_each_target(app, range, Targets::allies, shift_by(SkillCode::immediate_turn));
    } else if (has_effect(SkillCode::agl_buff)) {
        const int percent = speed_gain(skill);
        if (range == range_code::self) {
            change_speed(timeline, actor, percent);
        } else {
            for_each_target(app, range, Targets::allies,
                            [&](int idx) { change_speed(timeline, idx, percent); });
        }
    } else if (has_effect(SkillCode::agl_debuff)) {
        const int percent = -speed_loss(skill);
        for_each_target(app, range, Targets::opponents,
                        [&](int idx) { change_speed(timeline, idx, percent); });
    } else if (has_effect(SkillCode::turn_delay)) {
        for_each_target(app, range, Targets::opponents, shift_by(SkillCode::turn_delay));
    } else if (has_effect(SkillCode::self_agl_buff)) {
        shift_by(SkillCode::self_agl_buff)(actor);
    } else if (has_effect(SkillCode::haste)) {
        for_each_target(app, range, Targets::allies, shift_by(SkillCode::haste));
    } else if (has_effect(SkillCode::ally_haste)) {
        for_each_target(app, range_code::side, Targets::allies, [&](int idx) {
            if (idx != actor) shift_by(SkillCode::ally_haste)(idx);
        });
    }
    return timeline;
}

bool grants_second_action(const GameLib& app, int skill) {
    const SkillRow row = skill_row(skill);
    const int actor = acting_battler(app);
    if (app.action_two_flg[actor]) return false;
    if (IsSkillFlgSame(skill, SkillCode::extra_action_with_stored_energy) &&
        app.btl_ply_enazi[actor] >= row.param3)
        return true;
    if (IsSkillFlgSame(skill, SkillCode::extra_action_on_first_turn) &&
        app.btl_chr_turn[actor] == 1)
        return true;
    constexpr int kWithExtraAction = 100;
    return IsSkillFlgSame(skill, SkillCode::all_stats_buff) && row.param3 == kWithExtraAction;
}

/// Shows what the turn order would be after the acting battler has used a skill. The skill's own
/// wait counts only if the battler doesn't get another action first.
void preview_order_after_skill(GameLib& app, Timeline timeline, int skill, bool acts_again) {
    add_turn_wait(app, timeline, acting_battler(app),
                  {.skill = skill, .adds_skill_wait = !acts_again, .uses_bonuses = true});
    write_turn_order(app, timeline);
    ActMoveChgChk(app);
}

/// Shows what the turn order would be after an action that adds no wait of its own.
void preview_order(GameLib& app, Timeline timeline, bool changed) {
    add_turn_wait(app, timeline, acting_battler(app), {.uses_bonuses = true});
    write_turn_order(app, timeline);
    if (changed) ActMoveChgChk(app);
}

/// Returns by how many percent an item raises speed, or a negative number if it lowers speed.
int speed_change(const BattleItem& item) {
    if (item.effects & battle_item_effect::raises_agl) return item.amount;
    return item.effects & battle_item_effect::lowers_agl ? -item.amount : 0;
}

}  // namespace

void BtlActChgSkillTempSet(GameLib& app, int skill) {
    const bool acts_again =
        grants_second_action(app, skill) || IsBtlTwoAtionTurn(app, acting_battler(app));
    preview_order_after_skill(app, timeline_after_skill(app, skill), skill, acts_again);
}

void BtlActChgItemTempSet(GameLib& app, int item) {
    Timeline timeline = current_timeline(app);
    const BattleItem effect = GDAT::btlItemDataTbl[item];
    const int percent = speed_change(effect);
    const bool is_supported_range =
        effect.range == range_code::single || effect.range == range_code::side;
    bool changed = false;
    if (percent && is_supported_range) {
        const bool targets_party = app.area_check < kFirstEnemyArea;
        for_each_target(app, effect.range, targets_party ? Targets::allies : Targets::opponents,
                        [&](int idx) {
                            change_speed(timeline, idx, percent);
                            changed = true;
                        });
    }
    preview_order(app, timeline, changed);
}

void BtlActChgNorAttackTempSet(GameLib& app) {
    Timeline timeline = current_timeline(app);
    const int actor = acting_battler(app);
    const int percent = soubi_kouka_chk(app, actor, GearEffect::delay_on_attack);
    for (const int target : unique_targets(app)) {
        if (percent) delay_by_gear(app, timeline, target, percent);
    }
    preview_order(app, timeline, percent != 0);
}

void BtlActChgSkillWaitTempSet(GameLib& app, int skill) {
    preview_order_after_skill(app, current_timeline(app), skill,
                              IsBtlTwoAtionTurn(app, acting_battler(app)));
}

void BtlActWaitTest(GameLib& app, int skill) {
    skill < 0 ? BtlActOrderTblSet(app) : BtlActChgSkillWaitTempSet(app, skill);
    BtlActTblCopy(app);
}

}  // namespace seirinki

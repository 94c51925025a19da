// Attack skill effects that make targets flinch, kill them, swap HP, move battlers and cast another
// skill.

#include <algorithm>
#include <string>
#include <utility>

#include "battle/action.h"
#include "battle/actions/attack_effects.h"
#include "battle/actions/attack_elements.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/isolation.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/poses.h"
#include "battle/actions/random_skills.h"
#include "battle/actions/revival.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/skill_effect_handlers.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_reset.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/enemy_rewards.h"
#include "battle/flow/messages.h"
#include "battle/flow/targets.h"
#include "battle/formations.h"
#include "battle/positions.h"
#include "common/random.h"
#include "data/tables/elements.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// Battlers are numbered with the party first and the enemies from `btl_ply_max`, whereas the enemy
// tables start at 0: with `btl_ply_max` at 5, battler 7 is enemy 2. The result is negative for
// party members, so check `is_target_enemy` before using it as an index.
int enemy_index(const SkillEffect& effect) { return effect.target - effect.app.btl_ply_max; }
// Returns a reference, so that callers such as `lower_max_hp` can also write the value.
int& displayed_hp(const SkillEffect& effect) { return effect.app.btl_chr_hp_write[effect.target]; }
int& displayed_ep(const SkillEffect& effect) { return effect.app.btl_chr_sp_write[effect.target]; }
bool is_hunted(const SkillEffect& effect) {
    return effect.app.btl_chr_flg2[effect.target] & battler_flag2::hunted;
}

/// Rolls whether an effect succeeds. Always fails if the attack was evaded.
bool roll_unless_evaded(const SkillEffect& effect, int chance) {
    // An evaded attack still goes through `roll_chance`, but with a chance of 0.
    return effect.roll_chance(effect.app.atk_kaihi_flg ? 0 : chance);
}

// Uses the current wait of the effect, so that the flinching is timed with the rest of it.
void make_target_flinch(SkillEffect& effect) {
    HirumuSet(effect.app, effect.target, effect.wait);
    effect.mark_as_hit();
}

// Queues a signed change for the target: negative amounts take away, positive ones give.
void queue_damage(const SkillEffect& effect, int amount, int kind) {
    BtlDamageReqCtrl_O(effect.app, effect.target,
                       {.amount = amount, .kind = kind, .wait = effect.base_wait});
}

/// Reduces the target's HP to 1. Returns false for enemies in battles started by the story, which
/// aren't affected.
bool reduce_hp_to_one(SkillEffect& effect) {
    // Set before the check for story battles, so that a refused effect is shown as a miss.
    // `show_effect_result` looks at it only if the attack hasn't hit.
    effect.shows_miss = true;
    if (effect.is_enemy_in_story_battle()) return false;
    effect.mark_as_hit();
    // With 350 HP, the amount is 1 - 350 = -349, which leaves 1. At 1 HP or less, nothing is
    // queued, but the effect still counts as a hit.
    if (displayed_hp(effect) > 1)
        queue_damage(effect, 1 - displayed_hp(effect), damage_kind::hidden_hp);
    return true;
}

void reduce_hp_and_ep_to_one(SkillEffect& effect) {
    // If the HP can't be reduced, the EP isn't touched either and no message appears.
    if (!reduce_hp_to_one(effect)) return;
    if (displayed_ep(effect) != 1)  // also raises 0 EP to 1
        queue_damage(effect, 1 - displayed_ep(effect), damage_kind::hidden_ep);
    BtlMessageReq2(effect.app, message::hp_and_mp_are_one, 90);
}

// Lowers the target's maximum HP by the amount that `BtlHpCalc` works out from `param1`, and then
// fits the current HP to it.
void lower_max_hp(SkillEffect& effect) {
    GameLib& app = effect.app;
    int& max_hp = app.btl_chr_hp_max[effect.target];
    // `max_hp` is a reference, so this changes the battler and the next lines already use the new
    // maximum. It can't fall below 1.
    max_hp = std::max(1, max_hp - BtlHpCalc(max_hp, effect.skill.param1));
    // Actual and displayed HP are both limited, or the battler would have more than its maximum.
    // If the maximum falls from 1000 to 800, 900 HP becomes 800, while 500 stays.
    app.btl_chr_hp[effect.target] = std::min(app.btl_chr_hp[effect.target], max_hp);
    displayed_hp(effect) = std::min(displayed_hp(effect), max_hp);
    effect.show_message(message::most_hp_shrank, 90);
}

// Empties part of a party member's gauge. Enemies and members whose gauge is already empty count
// as a miss.
void drain_gauge(SkillEffect& effect) {
    if (!IsBtlChr(effect.app, effect.target) ||
        effect.app.btl_chr_bp_gauge_write[effect.target] < 1) {
        effect.shows_miss = true;
        return;
    }
    effect.mark_as_hit();
    BtlBpAdd(effect.app, effect.target, -effect.skill.param1);
    effect.show_message(message::sp_shrank);
}

/// Sets the HP of a battler, limited to the range from 1 to its maximum.
void set_hp_above_zero(const SkillEffect& effect, int idx, int hp) {
    GameLib& app = effect.app;
    // The limit for frail battlers comes first, so the clamp below still guarantees at least 1 HP.
    if (soubi_kouka_chk(app, idx, GearEffect::frailty)) hp = std::min(hp, kFrailMaxHp);
    // `std::clamp` needs an upper bound that isn't below the lower one, so the maximum is taken as
    // at least 1.
    const int max_hp = std::max(1, app.btl_chr_hp_max[idx]);
    // Writes the actual and the displayed value together. The change is therefore immediate and
    // needs no damage request.
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = std::clamp(hp, 1, max_hp);
}
// The counterpart of `set_hp_above_zero` for EP. Here 0 is a valid value, also as a maximum.
void set_ep(const SkillEffect& effect, int idx, int ep) {
    GameLib& app = effect.app;
    const int max_ep = std::max(0, app.btl_chr_sp_max[idx]);
    app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = std::clamp(ep, 0, max_ep);
}

void swap_hp(SkillEffect& effect) {
    effect.shows_miss = true;
    if (!effect.app.normalBtlMode) return;  // fails in battles started by the story
    // Both values are read before either is written; otherwise the second battler would get its
    // own HP back.
    const int actor_hp = effect.app.btl_chr_hp[effect.actor],
              target_hp = effect.app.btl_chr_hp[effect.target];
    // Each side is limited to its own maximum. If the actor has 300 of 1000 HP and the target 5000
    // of 8000, the actor ends with 1000 and the target with 300.
    set_hp_above_zero(effect, effect.actor, target_hp);
    set_hp_above_zero(effect, effect.target, actor_hp);
    effect.mark_as_hit();
    effect.show_message(message::hp_exchanged);
}

constexpr EffectHandler kEarlySpecialHandlers[] = {
    {SkillCode::extra_action, give_extra_action},
    {SkillCode::guaranteed_attack_success, [](SkillEffect& effect) { effect.mark_as_hit(); }},
    {SkillCode::companion_summon,
     [](SkillEffect& effect) { effect.mark_as_hit(); }},  // the companion has already been summoned
    {SkillCode::companion_copy, [](SkillEffect& effect) { effect.mark_as_hit(); }},
    {SkillCode::hp_reduction_to_1,
     [](SkillEffect& effect) {
         if (reduce_hp_to_one(effect)) effect.show_message(message::hp_is_one);
     }},
    {SkillCode::hp_and_ep_reduction_to_1, reduce_hp_and_ep_to_one},
    {SkillCode::turnaround,
     [](SkillEffect& effect) {
         // The check for story battles comes first, so no roll is made for those enemies. An
         // evaded attack can't turn the target around either.
         if (effect.is_enemy_in_story_battle() || !roll_unless_evaded(effect, effect.skill.param2))
             return;
         turn_around(effect.app, effect.target);
         effect.mark_as_hit();
     }},
    {SkillCode::max_hp_reduction, lower_max_hp},
    {SkillCode::gauge_loss, drain_gauge},
    {SkillCode::hp_exchange_with_target, swap_hp},
    {SkillCode::turn_delay,
     [](SkillEffect& effect) {
         BtlSkillKouchokuSet(effect.app, effect.target, effect.app.selectSkillIdx);
         effect.mark_as_hit();
     }},
};

// Makes the target flinch with a chance of `value` percent. Further effects depend on this roll:
// without a flinch, there is no extra action.
void flinch_and_act_again(SkillEffect& effect) {
    if (!roll_unless_evaded(effect, effect.value)) return;
    make_target_flinch(effect);
    if (effect.skill.effect2 == SkillCode::extra_action_on_flinch) effect.app.two_active_flg = true;
}

void prolong_flinch(SkillEffect& effect) {
    GameLib& app = effect.app;
    const bool is_flinching = app.btl_chr_flg3[effect.target] & battler_flag3::flinched;
    // Nothing is rolled for a target that isn't flinching, because there is no state to prolong.
    if (!is_flinching || !effect.roll_chance(effect.skill.param1)) return;
    // Raising both limits by 1 while leaving the count of passed turns alone makes the state last
    // one turn longer.
    ++app.btl_stat_chk_start_cnt[effect.target][counter::flinched];
    ++app.btl_stat_chk_max_cnt[effect.target][counter::flinched];
    effect.show_message(message::states_last_longer);
    effect.mark_as_hit();
}

/// Gives all enemies, except companions, the element of the target.
void spread_element(SkillEffect& effect) {
    GameLib& app = effect.app;
    // A party member has no entry in the table of enemy elements, so its index would be negative.
    if (!effect.is_target_enemy()) return;
    // A copy, not a reference. The loop also writes the target's own entry, with the same value.
    const auto element = app.btl_emy_zoku[enemy_index(effect)];
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (!is_summoned(app, idx)) app.btl_emy_zoku[idx - app.btl_ply_max] = element;
    }
    effect.show_message(message::enemies_share_weakness);
    effect.mark_as_hit();
}

// Gives the target the provoked state. For an enemy, it also stores the actor's index in the
// attack target table, which has entries for enemies only.
void provoke_target(SkillEffect& effect) {
    constexpr int kTurns = 4;
    effect.give_state({counter::provoked, FlagWord::flags3, battler_flag3::provoked}, kTurns);
    if (effect.is_target_enemy()) {
        effect.app.btl_emy_atk_tag[enemy_index(effect)] = static_cast<std::int8_t>(effect.actor);
    }
}

/// Gives the target the state `damage_reduced`. If the target already has this state, the stronger
/// one is kept.
void reduce_damage_to_target(SkillEffect& effect) {
    constexpr int kTurns = 3;
    auto& reduction = effect.app.BtlDamDownValue[effect.target];
    // Must be read before `give_state`, which sets this flag.
    const bool is_already_reduced =
        effect.app.btl_chr_flg3[effect.target] & battler_flag3::damage_reduced;
    effect.mark_as_hit();
    // The stored value counts only while the flag is set, so a value left from an ended state
    // can't block a new one. With 30 active, a new 20 or 30 changes nothing and doesn't renew the
    // turns; 50 replaces it and starts 3 new turns.
    if (is_already_reduced && effect.skill.param1 <= reduction) return;
    effect.give_state({counter::damage_reduced, FlagWord::flags3, battler_flag3::damage_reduced},
                      kTurns);
    reduction = effect.skill.param1;
}

void remove_guards(SkillEffect& effect) {
    GameLib& app = effect.app;
    BtlReflectAndMukouFlgReset(app, effect.target);
    // Clears just these two bits and leaves the other states in the word as they are.
    app.btl_chr_flg2[effect.target] &=
        ~(battler_flag2::takes_1_physical_damage | battler_flag2::takes_1_energy_damage);
    // The immunity of enemies is a trait in their data row, not a battler flag, so it has to be
    // cleared separately. Party members have no such row.
    if (effect.is_target_enemy())
        app.monster_dat_tbl[enemy_index(effect)][enemy_row::traits] &=
            ~enemy_trait::physical_immunity;
    effect.mark_as_hit();
    effect.show_message(message::mirrors_and_guards_ended, 90);
}

/// Moves a party member to another row, unless that would leave the front row empty.
void move_to_row(SkillEffect& effect, int row) {
    constexpr int kFrames = 16;
    GameLib& app = effect.app;
    const int current_row = app.btl_chr_pos[effect.target];
    // A member in the front row may leave it only if at least one other remains there.
    const bool is_last_in_front = current_row == row::front && GetForwardChrValue(app) <= 1;
    if (effect.is_target_enemy() || is_last_in_front || row == current_row) return;
    // Show a message, because the rows are so close together that a move to the next row is hardly
    // visible.
    if (!std::exchange(app.IsBtlSkillPosChange, true))
        effect.show_message(message::line_disturbed, 90);
    // Cells are numbered row by row, so each row further adds `kPartyColumns` and the column stays
    // the same. With 3 columns, a move from row 0 to row 2 takes cell 1 to 1 + 2 * 3 = 7.
    const int cell = app.btl_chr_area[effect.target] + (row - current_row) * kPartyColumns;
    move_to_cell(app, effect.target, cell, kFrames);
}

// The target must be an enemy; both callers check this first. `element` uses the numbering of
// enemies, in which 0 means none.
void set_enemy_element(const SkillEffect& effect, int element) {
    effect.app.btl_emy_zoku[enemy_index(effect)] = static_cast<std::int8_t>(element);
}

void give_own_element(SkillEffect& effect) {
    // Indexed by a character's element, so the order has to match that numbering: 4 is light here
    // and is stored as 5 for an enemy.
    constexpr const char* kNames[] = {"火属性", "水属性", "土属性", "風属性", "光属性", "闇属性"};
    // Characters' elements are numbered from 0, those of enemies from 1.
    const int element = GetBtlActChrZoku(effect.app, GetCharaID(effect.app, effect.actor));
    // Rejects numbers outside the list of names before one is used as an index, and targets
    // without an entry in the enemy table.
    if (element < 0 || element >= static_cast<int>(std::size(kNames)) || !effect.is_target_enemy())
        return;
    set_enemy_element(effect, element + 1);
    effect.show_message(message::element_of_enemy_changed(kNames[element]));
}

void cast_light_on_dark_enemy(SkillEffect& effect) {
    // Uses the characters' numbering from 0, as `kNames` in `give_own_element` does, not the
    // enemies' numbering from 1.
    constexpr int kLightElement = 4;
    GameLib& app = effect.app;
    // Also filters out party members, for whom `BtlChrZokuGet` returns 0.
    if (BtlChrZokuGet(app, effect.target) != element::dark) return;
    const int skill = random_learned_attack(app, GetCharaID(app, effect.actor), kLightElement);
    // The character has no matching skill, so no follow-up is queued and the attack target stays
    // as it is.
    if (skill == -1) return;
    // The attack may have killed its target, so a replacement is chosen before the cell is read
    // for the follow-up skill.
    app.Attack_Target = BtlChangeDeathTarget(app, app.Attack_Target, TargetReplacement::random);
    queue_follow_up_skill(app, skill, app.btl_chr_area[app.Attack_Target]);
}

/// Makes an enemy that has planned a skill use a normal attack instead, with a chance of `value`
/// percent.
void cancel_planned_skill(SkillEffect& effect) {
    effect.mark_as_hit();
    if (!effect.is_target_enemy()) return;
    // A reference to the enemy's row in the plan table, so the assignments below change the real
    // plan.
    auto& plan = effect.app.btl_emy_act_keep[enemy_index(effect)];
    // The chance is rolled only if a skill is planned. Other plans stay as they are.
    if (plan[enemy_plan::action] != action::skill || !effect.roll_chance(effect.value)) return;
    // The action, the skill and the mark for the disruption belong together. If the skill number
    // stayed, the row would describe an attack that still names a skill.
    plan[enemy_plan::action] = action::attack;
    plan[enemy_plan::skill] = 0;
    plan[enemy_plan::is_disrupted] = 1;
}

/// Shrinks the acting enemy back to its normal size after it has grown.
void shrink_to_normal_size(SkillEffect& effect) {
    constexpr int kFrames = 60, kWait = 20;
    GameLib& app = effect.app;
    effect.mark_as_hit();
    // The scaling should start once, even if the skill has several targets or hits. The claim
    // comes second, so that it isn't used up outside an enemy's turn.
    if (!IsBtlEmyActionTurn(app) || !claim_once_per_action(app)) return;
    const auto& normal_scale = app.btl_chr_scale_kp[effect.actor];
    app.sys->stage.scale_battler(
        app, effect.actor, {normal_scale[0], normal_scale[1], normal_scale[2]}, kFrames, kWait);
}

void restore_ep_after_theft(SkillEffect& effect) {
    GameLib& app = effect.app;
    // Reads and clears the flag in one step, so that one successful theft restores EP only once.
    if (!std::exchange(app.StealHitFlg, false)) return;
    app.btl_damage_point =
        BtlDamageReqCtrl_O(app, effect.actor,
                           {.amount = BtlHpCalc(app.btl_chr_sp_max[effect.actor], effect.value),
                            .kind = damage_kind::ep,
                            .wait = effect.total_wait()});
    app.isBtlDamageReq = true;
    effect.mark_as_hit();
}

// Takes EP from the target. The chance comes from `power` here, not from `value` as in most rolls
// that use it.
void lower_ep(SkillEffect& effect) {
    const int ep = effect.app.btl_chr_sp[effect.target], chance = effect.skill.power;
    if (!effect.roll_chance(chance)) return;
    constexpr int kLeavesOneEp = 100;
    // With the special value 100, all but 1 EP is lost: 80 EP gives a loss of 79. Otherwise
    // `BtlHpCalc` works out the loss from the current EP, not from the maximum.
    const int loss =
        effect.skill.param3 == kLeavesOneEp ? ep - 1 : BtlHpCalc(ep, effect.skill.param1);
    // With 0 EP, the special case gives a loss of -1, which would turn into a gain when negated
    // below. With 1 EP, there is nothing to lose.
    if (loss <= 0) return;
    BtlDamageReqCtrl(effect.app, effect.target,
                     {.amount = -loss, .kind = damage_kind::ep, .wait = effect.total_wait()});
    effect.app.isBtlDamageReq = true;
    effect.show_message(message::ep_shrank);
    effect.mark_as_hit();
}

void swap_hp_and_ep(SkillEffect& effect) {
    GameLib& app = effect.app;
    if (is_summoned(app, effect.target)) return;
    // Both values are saved first, because each setter overwrites one of them.
    const int hp = app.btl_chr_hp[effect.target], ep = app.btl_chr_sp[effect.target];
    // The results are limited by the other maximum: 900 HP and 120 EP with at most 200 EP become
    // 120 HP and 200 EP. A target with 0 EP keeps 1 HP.
    set_hp_above_zero(effect, effect.target, ep);
    set_ep(effect, effect.target, hp);
    effect.show_message(message::hp_and_ep_exchanged, 90);
}

void randomise_hp_and_ep(SkillEffect& effect) {
    GameLib& app = effect.app;
    // Gives 0 to `limit - 1`; `std::max` prevents a division by zero for a maximum of 0. With 500
    // maximum HP, the result is 0 to 499, and `set_hp_above_zero` turns 0 into 1.
    const auto random_below = [&](int limit) { return srnd(app) % std::max(1, limit); };
    set_hp_above_zero(effect, effect.target, random_below(app.btl_chr_hp_max[effect.target]));
    set_ep(effect, effect.target, random_below(app.btl_chr_sp_max[effect.target]));
    effect.show_message(message::hp_and_mp_changed, 90);
}

constexpr EffectHandler kLateSpecialHandlers[] = {
    {SkillCode::flinch, flinch_and_act_again},
    {SkillCode::single_target_flinch,
     [](SkillEffect& effect) {
         // The target list contains each target once per hit.
         const bool has_single_target =
             effect.skill.hits > 0 && effect.app.tag_set_idx_max / effect.skill.hits == 1;
         // With 3 hits and 3 entries in the list, 3 / 3 = 1 means one target; 6 entries mean two.
         // The check for `hits > 0` prevents a division by zero.
         if (has_single_target && effect.roll_chance(effect.skill.param1))
             make_target_flinch(effect);
     }},
    {SkillCode::first_turn_flinch,
     [](SkillEffect& effect) {
         if (effect.app.btl_chr_turn[effect.actor] == 1) make_target_flinch(effect);
     }},
    {SkillCode::flinch_and_def_debuff,
     [](SkillEffect& effect) {
         constexpr int kDelayFrames = 16;
         // The roll decides only about the flinching. The defence is lowered in either case.
         if (effect.roll_chance(effect.skill.param1)) make_target_flinch(effect);
         effect.change_stat(stat_id::def, -effect.skill.param2, kDelayFrames);
         effect.mark_as_hit();
     }},
    {SkillCode::flinch_extension, prolong_flinch},
    {SkillCode::delay_reduction_per_use,
     [](SkillEffect& effect) {
         effect.app.BtlWaitDownSkillUseFlg = true;
         effect.mark_as_hit();
     }},
    {SkillCode::isolation,
     [](SkillEffect& effect) {
         BtlChrKakuriSet(effect.app, effect.target);
         effect.mark_as_hit();
     }},
    {SkillCode::push,
     [](SkillEffect& effect) {
         // The direction is the third parameter, unless the skill needs that one for the maximum
         // number of additional hits. Then it is the second one.
         const bool has_random_hit_count = IsBtlAtkNumRandomSkill(effect.app.selectSkillIdx);
         const int direction = has_random_hit_count ? effect.skill.param2 : effect.skill.param3;
         BtlEmyPostionMove(effect.app, effect.target, static_cast<PushDirection>(direction));
         effect.mark_as_hit();
     }},
    {SkillCode::element_spread, spread_element},
    {SkillCode::taunt, provoke_target},
    {SkillCode::double_damage_taken,
     [](SkillEffect& effect) {
         constexpr int kTurns = 1;
         // This state goes to the actor, not to the target. The flag and its counter have to be
         // set together, so that the state has a duration.
         effect.app.btl_chr_flg3[effect.actor] |= battler_flag3::double_damage;
         BtlStatusCounterSet(effect.app, effect.actor, counter::double_damage, kTurns, kTurns);
         effect.mark_as_hit();
     }},
    {SkillCode::charge_reset,
     [](SkillEffect& effect) {
         effect.app.skl_count[effect.actor] = 0;
         effect.mark_as_hit();
     }},
    {SkillCode::damage_taken_reduction, reduce_damage_to_target},
    {SkillCode::guard_removal, remove_guards},
    {SkillCode::push_to_back_row,
     [](SkillEffect& effect) {
         // Members in other rows are left alone, so this can't pull anyone forward.
         if (effect.app.btl_chr_pos[effect.target] == row::front) move_to_row(effect, row::back);
     }},
    {SkillCode::push_to_random_row,
     [](SkillEffect& effect) {
         // The drawn row can be the current one. `move_to_row` then does nothing, but the skill
         // still counts as a hit.
         move_to_row(effect, srnd(effect.app) % kAreaRows);
         effect.mark_as_hit();
     }},
    {SkillCode::element_change,
     [](SkillEffect& effect) {
         // The check for an enemy must come first, because the element is then read with an index
         // that is valid only for enemies.
         if (!effect.is_target_enemy() ||
             effect.app.btl_emy_zoku[enemy_index(effect)] == effect.skill.param3)
             return;
         set_enemy_element(effect, effect.skill.param3);
         effect.show_message(message::element_of_target_changed, 90);
         effect.mark_as_hit();
     }},
    {SkillCode::element_change_to_own, give_own_element},
    {SkillCode::light_skill_on_dark_enemy, cast_light_on_dark_enemy},
    {SkillCode::self_haste_on_paralysed_target,
     [](SkillEffect& effect) {
         if (effect.app.btl_chr_stat[effect.target] & ailment::paralysis)
             effect.app.tag_emy_mahi_flg = true;
     }},
    {SkillCode::half_speed,
     [](SkillEffect& effect) {
         constexpr int kTurns = 3;
         effect.give_state({counter::half_speed, FlagWord::flags2, battler_flag2::half_speed},
                           kTurns);
         effect.show_message(message::slowed_for_a_while);
     }},
    {SkillCode::max_hp_reduction_to_1,
     [](SkillEffect& effect) {
         if (effect.app.btl_chr_hp_max[effect.target] == 1) return;
         // The maximum is lowered first, because `set_hp_above_zero` limits the HP by it.
         effect.app.btl_chr_hp_max[effect.target] = 1;
         set_hp_above_zero(effect, effect.target, 1);
         effect.show_message(message::most_hp_is_one);
         effect.mark_as_hit();
     }},
    {SkillCode::rare_drop,
     [](SkillEffect& effect) {
         effect.app.isRareDrop = true;
         effect.mark_as_hit();
     }},
    {SkillCode::no_waking,
     [](SkillEffect& effect) {
         // Adds one bit and keeps the other flags of the action.
         effect.app.other_flg |= action_flag::no_waking;
         effect.mark_as_hit();
     }},
    {SkillCode::physical_skill_on_hunt_mark,
     [](SkillEffect& effect) {
         if (effect.is_target_enemy() && is_hunted(effect)) effect.app.BtlRanBsklUseFlg = true;
     }},
    {SkillCode::companion_haste_on_hunt_mark,
     [](SkillEffect& effect) {
         if (is_hunted(effect)) effect.app.BtlTagBreakHitogataQuickFlg = true;
     }},
    {SkillCode::companion_summon_on_hunt_mark,
     [](SkillEffect& effect) {
         // The chance is rolled only for a hunted target.
         if (is_hunted(effect) && effect.roll_chance(effect.skill.param1))
             effect.app.PetShoukanChk = true;
     }},
    {SkillCode::size_reset, shrink_to_normal_size},
    {SkillCode::ep_recovery_on_steal, restore_ep_after_theft},
    {SkillCode::plan_disruption, cancel_planned_skill},
    {SkillCode::ep_loss, lower_ep},
    {SkillCode::target_hp_ep_swap, swap_hp_and_ep},
    {SkillCode::random_hp_and_ep, randomise_hp_and_ep},
    {SkillCode::permanent_self_agl_buff,
     [](SkillEffect& effect) {
         GameLib& app = effect.app;
         // Calculated from `btl_chr_agl`, which isn't changed here, so using the skill again
         // doesn't multiply the bonus: with `param1` at 150 and an agility of 200, the result is
         // 300 each time. The limit of 32,000 keeps the value within 16 bits.
         app.btl_chr_agl2[effect.actor] = static_cast<std::int16_t>(
             std::min(effect.skill.param1 * app.btl_chr_agl[effect.actor] / 100, 32'000));
         effect.mark_as_hit();
         effect.show_message(message::speed_rose_for_good, 90);
     }},
};

}  // namespace

const std::span<const EffectHandler> kEarlySpecialEffects{kEarlySpecialHandlers};
const std::span<const EffectHandler> kLateSpecialEffects{kLateSpecialHandlers};

// Tells whether the effect can kill this target outright. For the code that depends on a weakness,
// the answer differs from target to target.
bool is_instant_death(const SkillEffect& effect) {
    switch (effect.code) {
        case SkillCode::instant_death:
        case SkillCode::instant_death_at_half_hp:
        case SkillCode::instant_death_on_mark:
            return true;
        case SkillCode::instant_death_on_weakness:
            // `param3` is passed as the bit mask of elements to test, so these skills don't depend
            // on the elements of the hit itself.
            return IsBtlSkillJakuten(effect.app, current_action(effect.app), effect.target,
                                     effect.skill.param3);
        default:
            return false;
    }
}

// Returns the chance in percent. The steps build on each other, so their order affects the result.
int instant_death_chance(const SkillEffect& effect) {
    GameLib& app = effect.app;
    const int max_hp = app.btl_chr_hp_max[effect.target], status = app.btl_chr_stat[effect.target];
    if (effect.is_enemy_in_story_battle()) return 0;
    // Skills that depend on a mark return here, so equipment, lost HP and the enemy's variant
    // don't affect them. The severe mark is tested first because it makes the kill certain.
    if (effect.code == SkillCode::instant_death_on_mark) {
        if (status & ailment::severe_mark) return 100;
        return status & ailment::mark ? effect.skill.param1 : 0;
    }
    int chance = effect.value + effect.gear_bonus(GearEffect::instant_death_chance);
    if (effect.skill.effect2 == SkillCode::instant_death_chance_by_lost_hp && max_hp > 0) {
        // Scales the chance by the share of HP lost: 60 percent at 250 of 1000 HP gives 60 * 750 /
        // 1000 = 45, and at full HP it is 0. The 64-bit product can't overflow with large HP
        // values.
        chance = static_cast<int>(std::int64_t{chance} * (max_hp - displayed_hp(effect)) / max_hp);
    }
    // Replaces whatever was calculated so far, so it has to follow the scaling by lost HP.
    if (effect.skill.effect1 == SkillCode::instant_death_at_half_hp &&
        displayed_hp(effect) <= max_hp / 2)
        chance = 100;
    if (effect.skill.effect2 == SkillCode::instant_death_chance_with_critical_up &&
        (app.btl_chr_flg2[effect.actor] & battler_flag2::critical_up)) {
        chance += effect.skill.param2;
    }
    const bool is_variant = app.btl_chr_flg2[effect.target] &
                            (battler_flag2::large_variant | battler_flag2::rapid_variant);
    const bool is_certain = chance == 100;
    // The chance against large and rapid variants is halved and rounded down, for example from 45
    // to 22, but 100 stays 100.
    return is_variant && !is_certain ? chance / 2 : chance;
}

/// Adds gold to the battle's reward for hitting an enemy.
void add_gold_reward(const SkillEffect& effect) {
    GameLib& app = effect.app;
    if (!effect.is_target_enemy()) return;
    // The gold depends on the enemy's level: the level table supplies the value that
    // `BtlEmyDataGet` needs together with the enemy's base gold.
    const auto levels = GetBtlEmyParamLvTbl(app, effect.target, app.btl_chr_lv[effect.target]);
    const int gold = BtlEmyDataGet(app.monster_dat_tbl[enemy_index(effect)][enemy_row::gold],
                                   levels[enemy_value::gold], enemy_value::gold);
    // Adds to the bonus, so the gold of several hits accumulates.
    app.btl_get_gold_bonus += gold + BtlHpCalc(gold, BtlEmyExpRateGet(app, effect.target));
}

// Queues the skill that is being used once more, aimed at the target stored for the actor. Both
// ways of repeating a skill end here.
void queue_same_skill(const SkillEffect& effect) {
    queue_follow_up_skill(effect.app, effect.app.selectSkillIdx,
                          effect.app.btl_chr_skill_tag[effect.actor]);
}

/// Casts the skill once more if `roll_repeat`, which was called before the skill, was successful.
void repeat_by_chance(const SkillEffect& effect) {
    GameLib& app = effect.app;
    const bool roll_succeeded = app.isRandSkillAtari;
    // Enemies may repeat without this check; a party member must still be able to use the skill.
    const bool can_use_skill =
        IsBtlEmyActionTurn(app) || IsBtlSkillUseOK(app, effect.actor, app.selectSkillIdx);
    // The claim is evaluated first, so it is used up even if the roll failed, and later hits of
    // the same action don't get as far as the other conditions. Nothing is repeated once no enemy
    // is alive.
    if (claim_once_per_action(app) && roll_succeeded && can_use_skill &&
        BtlLivingCountGet(app, BattlerGroup::enemies) != 0)
        queue_same_skill(effect);
}

/// Rolls whether the skill is cast once more because its target is hunted.
void repeat_on_hunted_target(const SkillEffect& effect) {
    // Prevents a repeated skill from being repeated again, which could otherwise go on without
    // end.
    const bool is_repeated_already = effect.app.doubleMagicFlg;
    if (!is_hunted(effect) || is_repeated_already) return;
    if (effect.roll_chance(effect.value + effect.gear_bonus(GearEffect::repeat_on_hunt_mark)))
        queue_same_skill(effect);
}

/// Shows the target recoiling if a skill without damage has hit it, or a miss if the effect has
/// failed.
void show_effect_result(SkillEffect& effect) {
    constexpr int kMissFrames = 16;
    GameLib& app = effect.app;
    if (app.attack_hit_flg) {
        // This effect can also raise stats, and a battler shouldn't recoil from that.
        const bool can_be_helpful = effect.code == SkillCode::atk_and_def_buff_or_debuff;
        if (!IsDamageTypeSkill(app.selectSkillIdx) && !can_be_helpful)
            play_party_damage_animation(app, effect.target);
        return;
    }
    const bool steals = IsSkillFlgSame(app.selectSkillIdx, SkillCode::steal);
    // A miss is shown only if the handler has asked for it. Steal skills are excluded even then.
    if (!effect.shows_miss || effect.code == SkillCode::none || steals) return;
    MissDrawRequest(app, effect.target, effect.total_wait());
    // Set after the request, so that it doesn't delay this miss but only what uses the wait
    // afterwards.
    effect.wait = kMissFrames;
}

void hasten_neighbours(const SkillEffect& effect) {
    GameLib& app = effect.app;
    // Runs through the indices of the party only, so enemies are never hastened.
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (are_neighbours(app, effect.actor, idx)) BtlKasokuSet(app, idx, effect.skill.param1);
    }
}

// Runs the steps that follow an effect's handler: repeats, the visible result, and rewards that
// depend on the effect code.
void finish_attack_effect(SkillEffect& effect) {
    if (effect.code == SkillCode::repeat_chance) repeat_by_chance(effect);
    if (effect.code == SkillCode::repeat_on_hunt_mark) repeat_on_hunted_target(effect);
    show_effect_result(effect);
    if (effect.code == SkillCode::gold_per_hit) add_gold_reward(effect);
    // The code is compared first, so that other effects don't use up the claim. Without the claim,
    // a skill with several hits would hasten the neighbours once per hit.
    if (effect.code == SkillCode::neighbour_haste && claim_once_per_action(effect.app))
        hasten_neighbours(effect);
}

}  // namespace seirinki

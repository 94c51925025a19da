// Support skill effects that give turns, rewards and other unusual benefits.

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/actions/ailments.h"
#include "battle/actions/skill_effect_handlers.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/timeline.h"
#include "battle/formations.h"
#include "messages/battle.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/message_flags.h"

namespace seirinki {
namespace {

// Keeps only the low eight bits, so callers must pass values from -128 to 127; 200 would become
// -56.
std::int8_t to_int8(int value) { return static_cast<std::int8_t>(value); }

/// Gives the target several actions in a row. After the last one, the target loses its next two
/// turns or, with some skills, dies.
void release_limiter(SkillEffect& effect) {
    constexpr int kCostsLife = 100;
    GameLib& app = effect.app;
    app.btl_chr_flg2[effect.target] |= battler_flag2::two_actions | battler_flag2::action_series;
    // `param3` selects which of the two flags is set, and with it the price of the series. This
    // function doesn't clear the other one.
    if (effect.skill.param3 == kCostsLife) {
        app.renzokuKoudouDeathFlg = true;
    } else {
        app.renzokuKoudouFlg = true;
    }
    // `power` is the number of actions. The count and the two flags above exist once for the whole
    // battle, not per battler, so another use overwrites the count of a running series.
    app.renzoku_koudou_cnt = to_int8(effect.skill.power);
    app.action_two_flg[effect.target] = false;
    effect.mark_as_hit();
    effect.show_message(message::limiter_released);
}

/// Turns an enemy into one of the stronger variants of its kind.
void turn_into_variant(SkillEffect& effect) {
    GameLib& app = effect.app;
    // Enemies follow the party in the battler numbering, while `monster_dat_tbl` counts from the
    // first enemy. With a `btl_ply_max` of 5, battler 6 is enemy 1. For a party member the result
    // would be negative, so it may only be used after the check below.
    const int idx = effect.target, enemy_index = idx - app.btl_ply_max;
    int& flags = app.btl_chr_flg2[idx];
    // Either variant mark blocks the change, so a rapid variant can't become a large one as well.
    // Leaving here records no hit.
    if (!effect.is_target_enemy() ||
        (flags & (battler_flag2::large_variant | battler_flag2::rapid_variant)))
        return;
    effect.mark_as_hit();
    constexpr int kLargeVariant = 0;
    const bool large = effect.skill.power == kLargeVariant;
    flags |= battler_flag2::mutated |
             (large ? battler_flag2::large_variant : battler_flag2::rapid_variant);
    app.btl_chr_heni_use_idx[idx] = effect.actor;
    // Holds a separate level for each stat, which is why `stat_gain` looks up `levels[stat]`
    // instead of using one level for all.
    const auto levels = GetBtlEmyParamLvTbl(app, idx, app.btl_chr_lv[idx]);
    const auto& row = app.monster_dat_tbl[enemy_index];
    // The variant has the stats of a higher level. Returns by how much a stat rises.
    const auto stat_gain = [&](int column, int stat, int current_value) {
        // Only the difference to the current value is returned, and never less than 0, so the
        // change can't weaken an enemy: 500 against 420 gives 80, but 400 against 420 gives 0.
        const int new_value = BtlEmyDataGet(row[column], levels[stat], stat);
        return static_cast<std::int16_t>(std::clamp(new_value - current_value, 0, 32'000));
    };
    if (large) {
        // The gain is kept apart from the base stat and replaces whatever the array held before.
        // ATK and MND rise only for the large variant; AGL below rises for both.
        app.btl_chr_atk2[idx] = stat_gain(enemy_row::atk, enemy_value::atk, app.btl_chr_atk[idx]);
        app.btl_chr_mnd2[idx] = stat_gain(enemy_row::mnd, enemy_value::mnd, app.btl_chr_mnd[idx]);
    }
    app.btl_chr_agl2[idx] = stat_gain(enemy_row::agl, enemy_value::agl, app.btl_chr_agl[idx]);
    app.sys->stage.refresh_colours(app, idx);
    effect.show_message(message::enemy_changed);
}

/// Swaps the HP and EP of the actor and the target, limited to each battler's maximum.
void swap_hp_and_ep_with_target(SkillEffect& effect) {
    GameLib& app = effect.app;
    // Swapping comes first and limiting second, so each battler is held to its own maximum and any
    // excess is lost. If the actor has 900 of 1,000 HP and the target 300 of 400, the actor ends
    // up with 300 and the target with 400.
    std::swap(app.btl_chr_hp[effect.actor], app.btl_chr_hp[effect.target]);
    std::swap(app.btl_chr_sp[effect.actor], app.btl_chr_sp[effect.target]);
    for (const int idx : {effect.actor, effect.target}) {
        app.btl_chr_hp[idx] = std::min(app.btl_chr_hp[idx], app.btl_chr_hp_max[idx]);
        app.btl_chr_sp[idx] = std::min(app.btl_chr_sp[idx], app.btl_chr_sp_max[idx]);
        // The second copies are updated after the limit has been applied, so both pairs hold the
        // same final values.
        app.btl_chr_hp_write[idx] = app.btl_chr_hp[idx];
        app.btl_chr_sp_write[idx] = app.btl_chr_sp[idx];
    }
    effect.show_message(message::hp_and_ep_exchanged);
}

// The chance is `effect.value`, whereas the seal effect takes it from `param1`. The actor is
// passed along as the one who poisoned the target.
void inflict_poison(SkillEffect& effect) {
    BtlBadStatusSet(effect.app, effect.target, ailment_id::poison,
                    {.chance = effect.value, .wait = effect.wait, .poisoner = effect.actor});
}

/// Finishes a skill that calls, splits or merges enemies, and makes the battle check again whether
/// it is over.
void finish_enemy_call(SkillEffect& effect) {
    GameLib& app = effect.app;
    // Clears these flags before the check for a failed split, so that a failure doesn't leave the
    // battle blocked by them.
    app.btl_moji_flg &= ~(message_flag::blocks_action | message_flag::blocks_arrivals);
    // Only a split can fail here: it did if no enemies arrived. Merging and calling reinforcements
    // go on without that condition.
    const bool has_split_failed =
        effect.code == SkillCode::split && !(app.other_flg & action_flag::enemies_arrived);
    if (has_split_failed) return;
    // The arrival has been evaluated by now. If the flag stayed set, a later split that brings no
    // enemies would pass the check above.
    app.other_flg &= ~action_flag::enemies_arrived;
    app.btlPhaEndChk = after_action_step::begin;
    BtlMessageClear(app);
    effect.mark_as_hit();
}

/// Permanently enlarges an enemy by adding 0.2 to its scale.
void enlarge_enemy(SkillEffect& effect) {
    constexpr float kScaleIncrease = 0.2f;
    constexpr int kFrames = 40;
    if (!effect.is_target_enemy()) return;
    const auto& scale = effect.app.btl_chr_scale[effect.target];
    // The horizontal scale can be negative for a mirrored picture, so the increase takes its sign:
    // 1.0 becomes 1.2 and -1.0 becomes -1.2. Simply adding 0.2 would shrink a mirrored enemy to
    // -0.8.
    const Vec3 size(scale[0] + std::copysign(kScaleIncrease, scale[0]), scale[1] + kScaleIncrease,
                    1);
    effect.app.sys->stage.scale_battler(effect.app, effect.target, size, kFrames, 0);
    effect.mark_as_hit();
    effect.show_message(message::grew_a_little, 40);
}

// Links each skill code to its handler. Calls, splits and merges share one handler, which tells a
// split apart by `effect.code`.
constexpr EffectHandler kSpecialSupportHandlers[] = {
    {SkillCode::action_series, release_limiter},
    {SkillCode::double_action,
     [](SkillEffect& effect) {
         effect.app.btl_chr_flg2[effect.target] |= battler_flag2::two_actions;
         // Count the target's turns from the beginning again.
         effect.app.btl_chr_turn[effect.target] = 1;
         // This count restarts at 0, while `btl_chr_turn` restarts at 1.
         effect.app.btl_chr_kisuu_turn_cnt[effect.target] = 0;
         effect.show_message(message::acts_twice_now);
     }},
    {SkillCode::extra_action, give_extra_action},
    {SkillCode::immediate_turn,
     [](SkillEffect& effect) {
         // An actor can't give itself the immediate turn; nothing happens then and no hit is
         // recorded.
         if (effect.target == effect.actor) return;
         BtlSkillQuickSet(effect.app, effect.target, effect.app.selectSkillIdx);
         effect.app.turnQuickSkillUseFlg = true;
         effect.mark_as_hit();
     }},
    {SkillCode::haste,
     [](SkillEffect& effect) {
         // This form passes on the selected skill and its code, while the next one takes its
         // strength from `param1`.
         BtlSkillKasokuSet(effect.app, effect.target, effect.app.selectSkillIdx, effect.code);
         effect.mark_as_hit();
     }},
    {SkillCode::haste_at_full_gauge,
     [](SkillEffect& effect) {
         BtlKasokuSet(effect.app, effect.target, effect.skill.param1);
         effect.mark_as_hit();
     }},
    {SkillCode::experience_bonus,
     [](SkillEffect& effect) {
         // This is a simple flag for the whole battle, like the gold and skill point bonuses
         // below, so using the skill twice does no more than using it once.
         effect.app.btl_exp_up_flg = true;
         effect.mark_as_hit();
     }},
    {SkillCode::gold_bonus,
     [](SkillEffect& effect) {
         effect.app.btl_gold_up_flg = true;
         effect.mark_as_hit();
     }},
    {SkillCode::skill_point_bonus,
     [](SkillEffect& effect) {
         effect.app.btl_sp_up_flg = true;
         effect.mark_as_hit();
     }},
    {SkillCode::once_per_battle,
     [](SkillEffect& effect) {
         // The flag is stored per actor, so one battler's use doesn't count as another's.
         effect.app.hajaUseFlg[effect.actor] = true;
         effect.mark_as_hit();
     }},
    {SkillCode::guaranteed_support_success, [](SkillEffect& effect) { effect.mark_as_hit(); }},
    {SkillCode::escape,
     [](SkillEffect& effect) {
         effect.app.SupportEscapeFlg = true;
         effect.mark_as_hit();
     }},
    {SkillCode::split, finish_enemy_call},
    {SkillCode::merge, finish_enemy_call},
    {SkillCode::reinforcements, finish_enemy_call},
    {SkillCode::chain_extension,
     [](SkillEffect& effect) { extend_combo(effect.app, effect.skill.param1); }},
    {SkillCode::companion_summon,
     [](SkillEffect& effect) { effect.mark_as_hit(); }},  // the companion has already been summoned
    {SkillCode::growth, enlarge_enemy},
    {SkillCode::charge_gain,
     [](SkillEffect& effect) {
         // Adds `power` to the charges the target already has. The total has to fit in eight bits:
         // 120 plus 10 would wrap around to -126.
         effect.app.skl_count[effect.target] =
             to_int8(effect.app.skl_count[effect.target] + to_int8(effect.skill.power));
         effect.mark_as_hit();
     }},
    {SkillCode::variant_transformation, turn_into_variant},
    {SkillCode::hp_copy,
     [](SkillEffect& effect) {
         if (!effect.is_target_enemy()) return;
         // The actor's HP and its second copy are set together so that they agree. The target
         // keeps its own HP.
         effect.app.btl_chr_hp[effect.actor] = effect.app.btl_chr_hp_write[effect.actor] =
             effect.app.btl_chr_hp[effect.target];
         BtlMessageReq(effect.app, message::hp_copied(BtlEmyNameGet(effect.app, effect.target)), {},
                       90);
     }},
    {SkillCode::life_link,
     [](SkillEffect& effect) {
         // The link is stored in both directions, so each partner can be found from the other.
         effect.app.BtlHpLinkIdx[effect.target] = effect.actor;
         effect.app.BtlHpLinkIdx[effect.actor] = effect.target;
         effect.show_message(message::souls_are_shared, 90);
     }},
    {SkillCode::hp_and_ep_exchange_with_target, swap_hp_and_ep_with_target},
    {SkillCode::formation_boost,
     [](SkillEffect& effect) {
         int& flags = effect.app.btl_chr_flg3[effect.target];
         // The flag is checked first so that the formation values aren't changed a second time for
         // the same battler.
         if (flags & battler_flag3::formation_bonus_up) return;
         flags |= battler_flag3::formation_bonus_up;
         JinkeiParaChangeSet(effect.app, effect.target);
     }},
    {SkillCode::poison, inflict_poison},
    {SkillCode::seal,
     [](SkillEffect& effect) {
         // No poisoner is passed here, and the chance comes straight from `param1`.
         BtlBadStatusSet(effect.app, effect.target, ailment_id::seal,
                         {.chance = effect.skill.param1, .wait = effect.wait});
     }},
};

}  // namespace

// The span takes its size from the table, so a new row is included automatically. The table has
// static storage and outlives every user of the span.
const std::span<const EffectHandler> kSpecialSupportEffects{kSpecialSupportHandlers};

}  // namespace seirinki

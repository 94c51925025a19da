// Attack skill effects that reverse, steal, spread and remove existing states of battlers.

#include <algorithm>
#include <string>
#include <utility>

#include "battle/actions/ailments.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/drain.h"
#include "battle/actions/skill_effect_handlers.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// The order in which the effects in this file process the stats.
constexpr int kStatOrder[] = {stat_id::atk, stat_id::def, stat_id::agl, stat_id::mnd,
                              stat_id::mdef};
/// Ailments that can be transferred and prolonged, with their counters.
constexpr std::pair<int, int> kTransferableAilments[] = {
    {ailment::poison, counter::poison},       {ailment::severe_poison, counter::poison},
    {ailment::darkness, counter::darkness},   {ailment::sleep, counter::sleep},
    {ailment::paralysis, counter::paralysis}, {ailment::slow_skills, counter::slow_skills},
    {ailment::rampage, counter::rampage},     {ailment::confusion, counter::confusion},
    {ailment::mark, counter::mark},           {ailment::severe_mark, counter::mark},
};

int target_stat_change(const SkillEffect& effect, int stat) {
    return stat_change(effect.app, effect.target, stat);
}

/// Makes the skill miss if the target ignores energy skills, and hit otherwise. Returns whether it
/// misses.
bool miss_if_energy_immune(const SkillEffect& effect) {
    const bool immune = effect.app.btl_chr_flg3[effect.target] & battler_flag3::energy_immune;
    effect.app.attack_hit_flg = !immune;
    return immune;
}

void end_stat_change(GameLib& app, int idx, int stat) {
    set_stat_change(app, idx, stat, 0);
    reset_counter(app, idx, kStatCounters[stat]);
}

int random_stat(GameLib& app) { return kStatOrder[srnd(app) % stat_id::count]; }

void show_stat_marker(const SkillEffect& effect, int stat) {
    using namespace damage_kind;
    const int marker =
        target_stat_change(effect, stat) > 0 ? raised_stat_marker : lowered_stat_marker;
    BtlDamageReqCtrl(effect.app, effect.target, {.kind = marker + stat, .wait = effect.wait});
}

void replace_stat_change(SkillEffect& effect, int stat, int amount) {
    constexpr int kIntervalFrames = 12;
    set_stat_change(effect.app, effect.target, stat, amount);
    show_stat_marker(effect, stat);
    effect.wait += kIntervalFrames;
    effect.mark_as_hit();
}

/// Turns each raised stat of the target into a lowered stat by the same amount.
void reverse_buffs(SkillEffect& effect) {
    for (const int stat : kStatOrder) {
        const int amount = target_stat_change(effect, stat);
        if (amount > 0) replace_stat_change(effect, stat, -amount);
    }
}

/// Sets each raised stat of the target to the amount given by the skill.
void strengthen_buffs(SkillEffect& effect) {
    for (const int stat : kStatOrder) {
        if (target_stat_change(effect, stat) > 0)
            replace_stat_change(effect, stat, effect.skill.param1);
    }
}

void deepen_all_debuffs(SkillEffect& effect) {
    if (miss_if_energy_immune(effect)) return;
    for (const int stat : kStatOrder) {
        if (target_stat_change(effect, stat) < 0)
            set_stat_change(effect.app, effect.target, stat, -kMaxStatChange);
    }
}

/// Lowers some of the target's lowered stats, picked at random, as far as possible.
void deepen_some_debuffs(SkillEffect& effect) {
    if (miss_if_energy_immune(effect)) return;
    constexpr int kMayAffectTwo = 99;
    const bool affects_two = effect.skill.param3 == kMayAffectTwo && effect.roll_chance(50);
    const int count = affects_two ? 2 : effect.skill.param1;
    int deepened_count = 0;
    while (deepened_count < count && StatusDownMaxChk(effect.app, effect.target)) {
        const int stat = random_stat(effect.app), current = target_stat_change(effect, stat);
        if (current >= 0 || current == -kMaxStatChange) continue;
        set_stat_change(effect.app, effect.target, stat, -kMaxStatChange);
        ++deepened_count;
    }
    if (deepened_count) effect.show_message(message::lowerings_deepened, 90);
}

/// Copies the target's lowered stats to all other enemies.
void spread_debuffs(SkillEffect& effect) {
    GameLib& app = effect.app;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (idx == effect.target || app.btl_chr_hp_write[idx] < 1) continue;
        for (const int stat : kStatOrder) {
            if (target_stat_change(effect, stat) >= 0) continue;
            set_stat_change(app, idx, stat, target_stat_change(effect, stat));
            copy_counter(app, effect.target, idx, kStatCounters[stat]);
        }
    }
    effect.mark_as_hit();
}

/// Lowers each of the target's stats by as much as the same stat of the actor is raised.
void lower_by_own_buffs(SkillEffect& effect) {
    GameLib& app = effect.app;
    for (const int stat : kStatOrder) {
        const int actor_change = stat_change(app, effect.actor, stat);
        if (actor_change <= 0 || is_summoned(app, effect.target)) continue;
        set_stat_change(app, effect.target, stat, -actor_change);
        copy_counter(app, effect.actor, effect.target, kStatCounters[stat]);
        effect.show_message(message::lowerings_given);
    }
    effect.mark_as_hit();
}

/// Takes a random raised stat from the target and adds it to the same stat of the actor.
void steal_buff(SkillEffect& effect) {
    constexpr int kUsualTurns = 5;
    GameLib& app = effect.app;
    if (GetStatusUpAllNum(app, effect.target) == 0) {
        app.attack_hit_flg = false;
        return;
    }
    int stat = random_stat(app);
    while (target_stat_change(effect, stat) <= 0) stat = random_stat(app);
    const int amount = target_stat_change(effect, stat);
    // The actor's stat may have been lowered so far that it stays lowered in spite of the theft. It
    // then returns to normal after as many turns as the target has had the stolen raise.
    const bool stays_lowered = stat_change(app, effect.actor, stat) + amount < 0;
    const int turns_since_raise = app.btl_chr_stat_counter[effect.target][kStatCounters[stat]];
    const int turns = stays_lowered ? turns_since_raise : kUsualTurns;
    end_stat_change(app, effect.target, stat);
    BtlStatusChangeCtrl(app, effect.actor,
                        {.stat = stat,
                         .amount = amount,
                         .wait = effect.wait,
                         .min_turns = turns,
                         .max_turns = turns});
    effect.wait += kStatChangeFrames;
    effect.show_message(
        effect.is_target_enemy() ? message::raises_stolen : message::raises_taken_away, 90);
    effect.mark_as_hit();
}

/// Returns how many raised stats a skill removes.
int removal_count(const SkillEffect& effect) {
    constexpr int kOneMoreFromFrontRow = 98, kSecondParameter = 99, kMayRemoveOneMore = 100;
    const int count = effect.skill.param1;
    switch (effect.skill.param3) {
        case kOneMoreFromFrontRow:
            return count + (battler_row(effect.app, effect.actor) == row::front);
        case kSecondParameter:
            return effect.skill.param2;
        case kMayRemoveOneMore:
            return count + effect.roll_chance(50);
        default:
            return count;
    }
}

void remove_some_buffs(SkillEffect& effect) {
    GameLib& app = effect.app;
    if (miss_if_energy_immune(effect)) return;
    int count = removal_count(effect);
    while (count > 0 && GetStatusUpAllNum(app, effect.target) > 0) {
        const int stat = random_stat(app);
        if (target_stat_change(effect, stat) <= 0) continue;
        end_stat_change(app, effect.target, stat);
        ++app.BtlStatUpDeleteCount;
        effect.show_message(message::raises_ended);
        --count;
    }
}

/// Removes the target's raised stats, guards and other helpful states. Some skills leave the raised
/// stats alone.
void remove_all_buffs(SkillEffect& effect) {
    constexpr int kOnlyGuards = 1;
    GameLib& app = effect.app;
    if (effect.skill.power == kOnlyGuards) return BtlDeleteBuff(app, effect.target);
    if (effect.roll_chance(effect.skill.param1)) {
        const bool keeps_defences =
            soubi_kouka_chk(app, effect.target, GearEffect::protected_def_and_mdef_buff);
        for (const int stat : kStatOrder) {
            const bool is_defence = stat == stat_id::def || stat == stat_id::mdef;
            if (target_stat_change(effect, stat) > 0 && !(keeps_defences && is_defence))
                end_stat_change(app, effect.target, stat);
        }
        BtlDeleteBuff(app, effect.target);
    }
    effect.mark_as_hit();
    effect.show_message(message::raises_and_guards_ended, 90);
}

/// Makes the target's raised stats end sooner, by advancing their counters.
void shorten_buffs(SkillEffect& effect) {
    constexpr int kMaxCount = 127;
    GameLib& app = effect.app;
    for (const int stat : kStatOrder) {
        if (target_stat_change(effect, stat) <= 0) continue;
        const int counter = kStatCounters[stat];
        auto& count = app.btl_chr_stat_counter[effect.target][counter];
        const int extra_turns = effect.skill.param1 + srnd(app) % std::max(1, effect.skill.param3);
        count = static_cast<std::int8_t>(std::min(kMaxCount, count + extra_turns));
        if (count >= app.btl_stat_chk_start_cnt[effect.target][counter]) {
            end_stat_change(app, effect.target, stat);
        }
        effect.show_message(message::raises_shortened, 120);
    }
}

/// Prolongs the target's lowered stats. Unlike the effects above, this one only respects an
/// immunity to energy if the skill itself uses energy.
void prolong_debuffs(SkillEffect& effect) {
    if (effect.app.btl_com_dat == command::energy_skill && miss_if_energy_immune(effect)) return;
    if (!effect.roll_chance(effect.skill.param3)) return;
    for (const int stat : kStatOrder) {
        if (target_stat_change(effect, stat) < 0)
            prolong_state(effect.app, effect.target, kStatCounters[stat], effect.skill.param1);
    }
    effect.show_message(message::states_last_longer);
    effect.mark_as_hit();
}

void prolong_ailments(SkillEffect& effect) {
    for (const auto& [bit, counter] : kTransferableAilments) {
        if (effect.app.btl_chr_stat[effect.target] & bit) {
            prolong_state(effect.app, effect.target, counter, effect.skill.param1);
        }
    }
    effect.show_message(message::states_last_longer);
    effect.mark_as_hit();
}

/// Copies the actor's lowered stats to the target. Returns whether any stat was copied.
bool copy_own_debuffs(const SkillEffect& effect) {
    GameLib& app = effect.app;
    bool any = false;
    for (const int stat : kStatOrder) {
        const int actor_change = stat_change(app, effect.actor, stat);
        if (actor_change >= 0 || is_summoned(app, effect.target)) continue;
        set_stat_change(app, effect.target, stat, actor_change);
        copy_counter(app, effect.actor, effect.target, kStatCounters[stat]);
        any = true;
    }
    return any;
}
void reset_own_debuffs(const SkillEffect& effect) {
    for (const int stat : kStatOrder) {
        if (stat_change(effect.app, effect.actor, stat) < 0)
            end_stat_change(effect.app, effect.actor, stat);
    }
}

void pass_on_debuffs(SkillEffect& effect) {
    GameLib& app = effect.app;
    // The actor keeps its lowered stats until they have been copied to all targets.
    const bool is_last_target =
        app.tag_set_idx_max > 0 && app.btl_tag_set_tbl[app.tag_set_idx_max - 1] == effect.target;
    const bool any_copied = copy_own_debuffs(effect);
    if (any_copied && is_last_target) reset_own_debuffs(effect);
    if (any_copied) effect.show_message(message::ailments_passed_on);
    effect.mark_as_hit();
}

void pass_on_ailments_and_debuffs(SkillEffect& effect) {
    GameLib& app = effect.app;
    if (!effect.roll_chance(effect.skill.param1))
        return effect.show_message(message::passing_on_failed);
    app.pasteCount = 0;
    for (const auto& [bit, counter] : kTransferableAilments) {
        if (!(app.btl_chr_stat[effect.actor] & bit)) continue;
        BtlStatFlgSet(app, effect.target, bit);
        copy_counter(app, effect.actor, effect.target, counter);
        BtlStatusFlgOff(app, effect.actor, bit);
        ++app.pasteCount;
        effect.mark_as_hit();
    }
    const bool any_debuffs = copy_own_debuffs(effect);
    if (any_debuffs) reset_own_debuffs(effect);
    if (!any_debuffs && app.pasteCount == 0) return;
    effect.show_message(effect.is_target_enemy() ? message::ailments_and_lowerings_passed_on
                                                 : message::ailments_and_lowerings_received);
}

/// Gives the actor a random resistance that only the target has, and cures the actor of the
/// corresponding ailment.
void copy_resistance(SkillEffect& effect) {
    GameLib& app = effect.app;
    if (miss_if_energy_immune(effect) || !IsAllowedToEmyTaiseiGet(app, effect.target)) {
        app.attack_hit_flg = false;
        effect.shows_miss = true;
        return;
    }
    int index = 0, bit = 0;
    do {  // `IsAllowedToEmyTaiseiGet` has made sure that there is such a resistance
        index = srnd(app) % GDAT::stat_taisei_darw_list.size();
        bit = GDAT::stat_taisei_darw_list[index];
    } while (!(app.btl_chr_flg3[effect.target] & bit) || (app.btl_chr_flg3[effect.actor] & bit));
    app.btl_chr_flg3[effect.actor] |= bit;
    BtlStatusFlgOff(app, effect.actor, GDAT::stat_darw_list[index]);
    BtlMessageReq2(app, message::resistance_won(GDAT::stat_taisei_str_list[index]), 90);
}

constexpr EffectHandler kStateTransferHandlers[] = {
    {SkillCode::buff_reversal, reverse_buffs},
    {SkillCode::buff_boost, strengthen_buffs},
    {SkillCode::debuff_boost, deepen_all_debuffs},
    {SkillCode::partial_debuff_boost, deepen_some_debuffs},
    {SkillCode::debuff_spread, spread_debuffs},
    {SkillCode::own_buffs_as_debuffs, lower_by_own_buffs},
    {SkillCode::buff_steal, steal_buff},
    {SkillCode::buff_removal,
     [](SkillEffect& effect) {
         BtlStatUpDelete(effect.app, effect.target);
         effect.mark_as_hit();
         effect.show_message(message::raises_ended);
     }},
    {SkillCode::partial_buff_removal, remove_some_buffs},
    {SkillCode::buff_and_guard_removal, remove_all_buffs},
    {SkillCode::buff_shortening, shorten_buffs},
    {SkillCode::debuff_extension, prolong_debuffs},
    {SkillCode::ailment_extension, prolong_ailments},
    {SkillCode::debuff_transfer, pass_on_debuffs},
    {SkillCode::ailment_and_debuff_transfer, pass_on_ailments_and_debuffs},
    {SkillCode::resistance_removal,
     [](SkillEffect& effect) {
         effect.app.attack_hit_flg = BtlIjouTaiseiReset(effect.app, effect.target);
         effect.shows_miss = !effect.app.attack_hit_flg;
     }},
    {SkillCode::resistance_copy, copy_resistance},
};

}  // namespace

const std::span<const EffectHandler> kStateTransferEffects{kStateTransferHandlers};

}  // namespace seirinki

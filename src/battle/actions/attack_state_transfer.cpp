// Attack skill effects that reverse, steal, spread and remove existing states of battlers.

#include <algorithm>
#include <string>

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
constexpr int kStatOrder[] = {stat::atk, stat::def, stat::agl, stat::mnd, stat::mdef};
/// Ailments that can be transferred and prolonged, with their counters.
constexpr std::pair<int, int> kTransferableAilments[] = {
    {ailment::poison, counter::poison},       {ailment::severe_poison, counter::poison},
    {ailment::darkness, counter::darkness},   {ailment::sleep, counter::sleep},
    {ailment::paralysis, counter::paralysis}, {ailment::slow_skills, counter::slow_skills},
    {ailment::rampage, counter::rampage},     {ailment::confusion, counter::confusion},
    {ailment::mark, counter::target},         {ailment::severe_mark, counter::target},
};

int target_stat_change(const SkillEffect& it, int stat) {
    return stat_change(it.app, it.target, stat);
}

/// Whether the target ignores energy skills, so that its states don't change. Also sets
/// `attack_hit_flg` to whether the skill hits.
bool check_energy_immunity(const SkillEffect& it) {
    const bool immune = it.app.btl_chr_flg3[it.target] & battler_flag3::energy_immune;
    it.app.attack_hit_flg = !immune;
    return immune;
}

void end_stat_change(GameLib& app, int idx, int stat) {
    set_stat_change(app, idx, stat, 0);
    BtlStatusCounterSet(app, idx, kStatCounters[stat], 0, 0);
}

void copy_counter(GameLib& app, int from, int to, int counter) {
    for (auto* counts :
         {&app.btl_chr_stat_counter, &app.btl_stat_chk_start_cnt, &app.btl_stat_chk_max_cnt}) {
        (*counts)[to][counter] = (*counts)[from][counter];
    }
}

void prolong_state(GameLib& app, int idx, int counter, int turns) {
    for (auto* counts : {&app.btl_stat_chk_start_cnt, &app.btl_stat_chk_max_cnt}) {
        auto& count = (*counts)[idx][counter];
        count = static_cast<std::int8_t>(std::clamp(count + turns, 0, kPermanent));
    }
}

void show_stat_marker(const SkillEffect& it, int stat) {
    using namespace damage_kind;
    const int marker = target_stat_change(it, stat) > 0 ? raised_stat_marker : lowered_stat_marker;
    BtlDamageReqCtrl(it.app, it.target, {.kind = marker + stat, .wait = it.wait});
}

/// Turns each raised stat of the target into a lowered stat by the same amount.
void reverse_buffs(SkillEffect& it) {
    for (const int stat : kStatOrder) {
        if (target_stat_change(it, stat) <= 0) continue;
        set_stat_change(it.app, it.target, stat, -target_stat_change(it, stat));
        show_stat_marker(it, stat);
        it.wait += 12;
        it.mark_as_hit();
    }
}

void strengthen_buffs(SkillEffect& it) {
    for (const int stat : kStatOrder) {
        if (target_stat_change(it, stat) <= 0) continue;
        set_stat_change(it.app, it.target, stat, it.skill.param1);
        show_stat_marker(it, stat);
        it.wait += 12;
        it.mark_as_hit();
    }
}

void deepen_all_debuffs(SkillEffect& it) {
    if (check_energy_immunity(it)) return;
    for (const int stat : kStatOrder) {
        if (target_stat_change(it, stat) < 0)
            set_stat_change(it.app, it.target, stat, -kMaxStatChange);
    }
}

void deepen_some_debuffs(SkillEffect& it) {
    if (check_energy_immunity(it)) return;
    const int count = it.skill.param3 == 99 && it.roll_chance(50) ? 2 : it.skill.param1;
    int deepened = 0;
    while (deepened < count && StatusDownMaxChk(it.app, it.target)) {
        const int stat = kStatOrder[srnd(it.app) % stat::count];
        if (target_stat_change(it, stat) >= 0 || target_stat_change(it, stat) == -kMaxStatChange)
            continue;
        set_stat_change(it.app, it.target, stat, -kMaxStatChange);
        ++deepened;
    }
    if (deepened) it.show_message(message::lowerings_eased, 90);
}

/// Copies the target's lowered stats to all other enemies.
void spread_debuffs(SkillEffect& it) {
    GameLib& app = it.app;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (idx == it.target || app.btl_chr_hp_write[idx] < 1) continue;
        for (const int stat : kStatOrder) {
            if (target_stat_change(it, stat) >= 0) continue;
            set_stat_change(app, idx, stat, target_stat_change(it, stat));
            copy_counter(app, it.target, idx, kStatCounters[stat]);
        }
    }
    it.mark_as_hit();
}

/// Lowers each of the target's stats by as much as the same stat of the actor is raised.
void lower_by_own_buffs(SkillEffect& it) {
    GameLib& app = it.app;
    for (const int stat : kStatOrder) {
        const int raised = stat_change(app, it.actor, stat);
        if (raised <= 0 || is_summoned(app, it.target)) continue;
        set_stat_change(app, it.target, stat, -raised);
        copy_counter(app, it.actor, it.target, kStatCounters[stat]);
        it.show_message(message::lowerings_given);
    }
    it.mark_as_hit();
}

void steal_buff(SkillEffect& it) {
    GameLib& app = it.app;
    if (GetStatusUpAllNum(app, it.target, false) == 0) {
        app.attack_hit_flg = false;
        return;
    }
    int stat = kStatOrder[srnd(app) % stat::count];
    while (target_stat_change(it, stat) <= 0) stat = kStatOrder[srnd(app) % stat::count];
    const int amount = target_stat_change(it, stat), counter = kStatCounters[stat];
    const int own = stat_change(app, it.actor, stat);
    const int elapsed_turns = app.btl_chr_stat_counter[it.target][counter];
    const int turns = own < 0 && own + amount < 0 ? elapsed_turns : 5;
    end_stat_change(app, it.target, stat);
    BtlStatusChangeCtrl(
        app, it.actor,
        {.stat = stat, .amount = amount, .wait = it.wait, .min_turns = turns, .max_turns = turns});
    it.wait += 14;
    it.show_message(it.is_target_enemy() ? message::raises_stolen : message::raises_taken_away, 90);
    it.mark_as_hit();
}

void remove_some_buffs(SkillEffect& it) {
    GameLib& app = it.app;
    if (check_energy_immunity(it)) return;
    int count = it.skill.param1;
    if (it.skill.param3 == 100) count += it.roll_chance(50);
    if (it.skill.param3 == 99) count = it.skill.param2;
    if (it.skill.param3 == 98) count += app.btl_chr_area[it.actor] % kPartyAreas < kPartyColumns;
    while (count > 0 && GetStatusUpAllNum(app, it.target, false) > 0) {
        const int stat = kStatOrder[srnd(app) % stat::count];
        if (target_stat_change(it, stat) <= 0) continue;
        end_stat_change(app, it.target, stat);
        if (it.skill.param3 == 97) ++app.BtlStatUpDeleteCount;
        it.show_message(message::raises_ended);
        --count;
    }
}

/// Removes the target's raised stats, guards and other helpful states. Some skills leave the raised
/// stats alone.
void remove_all_buffs(SkillEffect& it) {
    constexpr int kOnlyGuards = 1;
    GameLib& app = it.app;
    if (it.skill.power == kOnlyGuards) return BtlDeleteBuff(app, it.target);
    if (it.roll_chance(it.skill.param1)) {
        const bool keeps_defences = soubi_kouka_chk(app, it.target, GearEffect::holds_defences);
        for (const int stat : kStatOrder) {
            const bool is_defence = stat == stat::def || stat == stat::mdef;
            if (target_stat_change(it, stat) > 0 && !(keeps_defences && is_defence))
                end_stat_change(app, it.target, stat);
        }
        BtlDeleteBuff(app, it.target);
    }
    it.mark_as_hit();
    it.show_message(message::raises_and_guards_ended, 90);
}

void shorten_buffs(SkillEffect& it) {
    GameLib& app = it.app;
    for (const int stat : kStatOrder) {
        if (target_stat_change(it, stat) <= 0) continue;
        const int counter = kStatCounters[stat];
        auto& count = app.btl_chr_stat_counter[it.target][counter];
        const int extra_turns = it.skill.param1 + srnd(app) % std::max(1, it.skill.param3);
        count = static_cast<std::int8_t>(std::min(127, count + extra_turns));
        if (count >= app.btl_stat_chk_start_cnt[it.target][counter]) {
            end_stat_change(app, it.target, stat);
        }
        it.show_message(message::raises_shortened, 120);
    }
}

void prolong_debuffs(SkillEffect& it) {
    if (it.app.btl_com_dat == command::energy_skill && check_energy_immunity(it)) return;
    if (!it.roll_chance(it.skill.param3)) return;
    for (const int stat : kStatOrder) {
        if (target_stat_change(it, stat) < 0)
            prolong_state(it.app, it.target, kStatCounters[stat], it.skill.param1);
    }
    it.show_message(message::states_last_longer);
    it.mark_as_hit();
}

void prolong_ailments(SkillEffect& it) {
    for (const auto& [bit, counter] : kTransferableAilments) {
        if (it.app.btl_chr_stat[it.target] & bit) {
            prolong_state(it.app, it.target, counter, it.skill.param1);
        }
    }
    it.show_message(message::states_last_longer);
    it.mark_as_hit();
}

/// Copies the actor's lowered stats to the target. If `cures_actor` is true, also resets them for
/// the actor. Returns whether any stat was copied.
bool copy_own_debuffs(const SkillEffect& it, bool cures_actor) {
    GameLib& app = it.app;
    bool any = false;
    for (const int stat : kStatOrder) {
        const int own = stat_change(app, it.actor, stat);
        if (own >= 0 || is_summoned(app, it.target)) continue;
        set_stat_change(app, it.target, stat, own);
        copy_counter(app, it.actor, it.target, kStatCounters[stat]);
        if (cures_actor) end_stat_change(app, it.actor, stat);
        any = true;
    }
    return any;
}

void pass_on_debuffs(SkillEffect& it) {
    GameLib& app = it.app;
    const bool is_last_target =
        app.tag_set_idx_max > 0 && app.btl_tag_set_tbl[app.tag_set_idx_max - 1] == it.target;
    if (copy_own_debuffs(it, is_last_target)) it.show_message(message::ailments_passed_on);
    it.mark_as_hit();
}

void pass_on_ailments_and_debuffs(SkillEffect& it) {
    GameLib& app = it.app;
    if (!it.roll_chance(it.skill.param1)) return it.show_message(message::passing_on_failed);
    app.pasteCount = 0;
    for (const auto& [bit, counter] : kTransferableAilments) {
        if (!(app.btl_chr_stat[it.actor] & bit)) continue;
        BtlStatFlgSet(app, it.target, bit);
        copy_counter(app, it.actor, it.target, counter);
        BtlStatusFlgOff(app, it.actor, bit);
        ++app.pasteCount;
        it.mark_as_hit();
    }
    if (!copy_own_debuffs(it, true) && app.pasteCount == 0) return;
    it.show_message(it.is_target_enemy() ? message::ailments_and_lowerings_passed_on
                                         : message::ailments_and_lowerings_received);
}

/// Gives the actor a random resistance that only the target has, and cures the actor of the
/// corresponding ailment.
void steal_resistance(SkillEffect& it) {
    GameLib& app = it.app;
    if (check_energy_immunity(it) || !IsAllowedToEmyTaiseiGet(app, it.target)) {
        app.attack_hit_flg = false;
        it.shows_miss = true;
        return;
    }
    int index = 0, bit = 0;
    do {
        index = srnd(app) % GDAT::stat_taisei_darw_list.size();
        bit = GDAT::stat_taisei_darw_list[index];
    } while (!(app.btl_chr_flg3[it.target] & bit) || (app.btl_chr_flg3[it.actor] & bit));
    app.btl_chr_flg3[it.actor] |= bit;
    BtlStatusFlgOff(app, it.actor, GDAT::stat_darw_list[index]);
    BtlMessageReq2(app, message::resistance_won(GDAT::stat_taisei_str_list[index]), 90);
}

constexpr EffectHandler kStateTransferHandlers[] = {
    {SkillCode::reverses_raises, reverse_buffs},
    {SkillCode::lifts_raises, strengthen_buffs},
    {SkillCode::deepens_lowerings, deepen_all_debuffs},
    {SkillCode::deepens_some_lowerings, deepen_some_debuffs},
    {SkillCode::spreads_lowerings, spread_debuffs},
    {SkillCode::turns_raises_against_foe, lower_by_own_buffs},
    {SkillCode::steals_raise, steal_buff},
    {SkillCode::strips_raises,
     [](SkillEffect& it) {
         BtlStatUpDelete(it.app, it.target);
         it.mark_as_hit();
         it.show_message(message::raises_ended);
     }},
    {SkillCode::strips_some_raises, remove_some_buffs},
    {SkillCode::strips_help, remove_all_buffs},
    {SkillCode::shortens_raises, shorten_buffs},
    {SkillCode::lengthens_lowerings, prolong_debuffs},
    {SkillCode::lengthens_ailments, prolong_ailments},
    {SkillCode::hands_lowerings_over, pass_on_debuffs},
    {SkillCode::hands_all_ailments_over, pass_on_ailments_and_debuffs},
    {SkillCode::strips_resistances,
     [](SkillEffect& it) {
         it.app.attack_hit_flg = BtlIjouTaiseiReset(it.app, it.target, false);
         it.shows_miss = !it.app.attack_hit_flg;
     }},
    {SkillCode::takes_resistance, steal_resistance},
};

}  // namespace

const std::span<const EffectHandler> kStateTransferEffects{kStateTransferHandlers};

}  // namespace seirinki

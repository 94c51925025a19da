// Attack skill effects that reverse, steal, spread and remove existing states of battlers.

#include <algorithm>
#include <string>

#include "battle/actions/ailments.h"
#include "battle/actions/changes.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/drain.h"
#include "battle/actions/skill_effect.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "party/worn.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// The order in which the effects in this file process the stats.
constexpr int kOrder[] = {changing::atk, changing::def, changing::agl, changing::mnd,
                          changing::mdef};
/// Ailments that can be transferred and prolonged, with their counters.
constexpr std::pair<int, int> kAilments[] = {
    {ailment::poison, counter::poison},       {ailment::severe_poison, counter::poison},
    {ailment::darkness, counter::darkness},   {ailment::sleep, counter::sleep},
    {ailment::paralysis, counter::paralysis}, {ailment::slow_skills, counter::slow_skills},
    {ailment::rampage, counter::rampage},     {ailment::confusion, counter::confusion},
    {ailment::target, counter::target},       {ailment::severe_target, counter::target},
};

// Reads the target's current change of one stat: above 0 is raised, below 0 is lowered. It is read
// afresh on each call, so a value read after `set_change` is the new one.
int now(const SkillEffect& it, int value) { return change_of(it.app, it.target, value); }

/// Whether the target ignores energy skills, so that its states don't change. Also sets
/// `attack_hit_flg` to whether the skill hits.
bool is_closed(const SkillEffect& it) {
    const bool closed = it.app.btl_chr_flg3[it.target] & mark3::no_energy;
    // Written for open targets too. `deepen_all`, `deepen_some` and `remove_some` never call
    // `hit()` themselves and rely on this to report the hit, even if they then find no stat to
    // change.
    it.app.attack_hit_flg = !closed;
    return closed;
}

// Resets a stat change together with its counter, so that no turn limits of the old change are
// left for the next one. Callers that still need the amount or the counter must read them first.
void end_change(GameLib& app, int idx, int value) {
    set_change(app, idx, value, 0);
    BtlStatusCounterSet(app, idx, kChangeCounters[value], 0, 0);
}

// Copies the turns passed and both limits. The count runs up towards the limits (see
// `shorten_raises`), so the receiver gets the same time left: 2 turns passed of 5 leaves 3 for
// both battlers.
void copy_counter(GameLib& app, int from, int to, int counter) {
    for (auto* counts :
         {&app.btl_chr_stat_counter, &app.btl_stat_chk_start_cnt, &app.btl_stat_chk_max_cnt}) {
        (*counts)[to][counter] = (*counts)[from][counter];
    }
}

// Moves both limits of a counter and leaves the turns already passed alone. With a limit of 5 and
// `turns` of 3, the state now lasts until the count reaches 8.
void lengthen(GameLib& app, int idx, int counter, int turns) {
    for (auto* counts : {&app.btl_stat_chk_start_cnt, &app.btl_stat_chk_max_cnt}) {
        auto& count = (*counts)[idx][counter];
        // The sum is an `int` and is clamped before it is narrowed to 8 bits, so a large parameter
        // stops at `kForGood` instead of wrapping round.
        count = static_cast<std::int8_t>(std::clamp(count + turns, 0, kForGood));
    }
}

// Queues the mark for a stat that has just changed. Call it after `set_change`, because the sign
// of the new value selects the raised or the lowered mark; the stat's number is then added to
// select the kind for that stat.
void mark_change(const SkillEffect& it, int value) {
    using namespace damage_kind;
    const int mark = now(it, value) > 0 ? raised_mark : lowered_mark;
    BtlDamageReqCtrl(it.app, it.target, {.kind = mark + value, .wait = it.wait});
}

/// Turns each raised stat of the target into a lowered stat by the same amount.
void reverse(SkillEffect& it) {
    for (const int value : kOrder) {
        if (now(it, value) <= 0) continue;
        // A stat at +2 becomes -2. The second `now` is evaluated before the write, so it still
        // sees the raised value.
        set_change(it.app, it.target, value, -now(it, value));
        mark_change(it, value);
        // Delays the mark of the next stat, so that the marks appear one after another instead of
        // on top of each other.
        it.wait += 12;
        it.hit();
    }
}

// Sets each raised stat to exactly `param1`, whatever its height was; the parameter isn't added.
// Stats that are unchanged or lowered are skipped.
void lift(SkillEffect& it) {
    for (const int value : kOrder) {
        if (now(it, value) <= 0) continue;
        set_change(it.app, it.target, value, it.skill.param1);
        mark_change(it, value);
        it.wait += 12;
        it.hit();
    }
}

// Drops each lowered stat to the lowest rank without queuing a mark or a message. Stats at 0 or
// above stay as they are.
void deepen_all(SkillEffect& it) {
    if (is_closed(it)) return;
    for (const int value : kOrder) {
        if (now(it, value) < 0) set_change(it.app, it.target, value, -kTopRank);
    }
}

// Drops randomly drawn lowered stats to the lowest rank until `count` of them are done or
// `StatusDownMaxChk` ends the loop.
void deepen_some(SkillEffect& it) {
    if (is_closed(it)) return;
    // The value 99 in `param3` gives a 50 percent chance of two stats. The roll is made only for
    // such skills; otherwise, and after a failed roll, `param1` is the number.
    const int count = it.skill.param3 == 99 && it.by_luck(50) ? 2 : it.skill.param1;
    int done = 0;
    // The draw below can miss any number of times, so this check must turn false once no stat can
    // be lowered further. Otherwise the loop would never end.
    while (done < count && StatusDownMaxChk(it.app, it.target)) {
        // `changing::count` must not exceed the number of entries in `kOrder`, because the
        // remainder is used as an index into it.
        const int value = kOrder[srnd(it.app) % changing::count];
        if (now(it, value) >= 0 || now(it, value) == -kTopRank) continue;
        set_change(it.app, it.target, value, -kTopRank);
        ++done;
    }
    if (done) it.tell(say::lowerings_eased, 90);
}

/// Copies the target's lowered stats to all other enemies.
void spread_lowerings(SkillEffect& it) {
    GameLib& app = it.app;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        // Enemies whose displayed HP has run out are left alone.
        if (idx == it.target || app.btl_chr_hp_write[idx] < 1) continue;
        for (const int value : kOrder) {
            if (now(it, value) >= 0) continue;
            // Replaces the enemy's own value, so even a raised stat becomes lowered. The counter
            // is copied as well, so the lowering has the same time left as the target's.
            set_change(app, idx, value, now(it, value));
            copy_counter(app, it.target, idx, kChangeCounters[value]);
        }
    }
    it.hit();
}

/// Lowers each of the target's stats by as much as the same stat of the actor is raised.
void press_down(SkillEffect& it) {
    GameLib& app = it.app;
    for (const int value : kOrder) {
        const int raised = change_of(app, it.actor, value);
        if (raised <= 0 || is_summoned(app, it.target)) continue;
        // The new value replaces the old one and isn't added to it: an actor at +2 puts the target
        // at -2, even if the target was at +1. The actor keeps its raise.
        set_change(app, it.target, value, -raised);
        copy_counter(app, it.actor, it.target, kChangeCounters[value]);
        it.tell(say::lowerings_given);
    }
    it.hit();
}

// Moves one random raised stat from the target to the actor. The amount and the counter are read
// before `end_change`, which resets both.
void steal_raise(SkillEffect& it) {
    GameLib& app = it.app;
    // Without a raised stat, the draw below would repeat forever.
    if (GetStatusUpAllNum(app, it.target, false) == 0) {
        app.attack_hit_flg = false;
        return;
    }
    int value = kOrder[srnd(app) % changing::count];
    while (now(it, value) <= 0) value = kOrder[srnd(app) % changing::count];
    const int amount = now(it, value), counter = kChangeCounters[value];
    const int own = change_of(app, it.actor, value);
    const int passed = app.btl_chr_stat_counter[it.target][counter];
    // If the actor's stat stays below 0, the value of the target's counter is used as the turns,
    // otherwise 5. With -3 and a stolen 2, the result is -1 and uses the counter; with -1 and a
    // stolen 2, it is +1 and gets 5 turns.
    const int turns = own < 0 && own + amount < 0 ? passed : 5;
    end_change(app, it.target, value);
    BtlStatusChangeCtrl(
        app, it.actor,
        {.value = value, .amount = amount, .wait = it.wait, .start = turns, .end = turns});
    it.wait += 14;
    it.tell(it.is_enemy() ? say::raises_stolen : say::raises_taken_away, 90);
    it.hit();
}

// Ends randomly drawn raised stats of the target. `param3` selects how the number is worked out,
// and the loop stops early when no raised stat is left.
void remove_some(SkillEffect& it) {
    GameLib& app = it.app;
    if (is_closed(it)) return;
    int count = it.skill.param1;
    if (it.skill.param3 == 100) count += it.by_luck(50);
    if (it.skill.param3 == 99) count = it.skill.param2;
    // Cells are numbered row by row, so the comparison is true for the first row of the actor's
    // area and adds 1 to the number.
    if (it.skill.param3 == 98) count += app.btl_chr_area[it.actor] % kPartyAreas < kPartyColumns;
    while (count > 0 && GetStatusUpAllNum(app, it.target, false) > 0) {
        const int value = kOrder[srnd(app) % changing::count];
        // A draw that hits a stat without a raise is repeated and doesn't use up the count.
        if (now(it, value) <= 0) continue;
        end_change(app, it.target, value);
        if (it.skill.param3 == 97) ++app.BtlStatUpDeleteCount;
        it.tell(say::raises_ended);
        --count;
    }
}

/// Removes the target's raised stats, guards and other helpful states. Some skills leave the raised
/// stats alone.
void remove_all(SkillEffect& it) {
    constexpr int kOnlyGuards = 1;
    GameLib& app = it.app;
    // These skills leave here, so they neither roll nor report a hit or a message.
    if (it.skill.power == kOnlyGuards) return BtlDeleteBuff(app, it.target);
    if (it.by_luck(it.skill.param1)) {
        const bool holds = soubi_kouka_chk(app, it.target, WornEffect::holds_defences);
        for (const int value : kOrder) {
            // The worn effect protects raised `def` and `mdef` only; the other raised stats still
            // end.
            const bool defence = value == changing::def || value == changing::mdef;
            if (now(it, value) > 0 && !(holds && defence)) end_change(app, it.target, value);
        }
        BtlDeleteBuff(app, it.target);
    }
    it.hit();
    it.tell(say::raises_and_guards_ended, 90);
}

// Brings the end of each raise closer by advancing its count of passed turns, not by lowering its
// limits.
void shorten_raises(SkillEffect& it) {
    GameLib& app = it.app;
    for (const int value : kOrder) {
        if (now(it, value) <= 0) continue;
        const int counter = kChangeCounters[value];
        auto& count = app.btl_chr_stat_counter[it.target][counter];
        // Adds `param1` plus a random 0 to `param3 - 1`: with 1 and 3, that is 1 to 3 turns.
        // `std::max` prevents a division by zero if `param3` is 0.
        const int more = it.skill.param1 + srnd(app) % std::max(1, it.skill.param3);
        // Limits the sum to the largest 8-bit value, so that it can't turn negative.
        count = static_cast<std::int8_t>(std::min(127, count + more));
        // A count of 3 that advances by 2 reaches a limit of 5, and the raise ends at once.
        if (count >= app.btl_stat_chk_start_cnt[it.target][counter]) {
            end_change(app, it.target, value);
        }
        it.tell(say::raises_shortened, 120);
    }
}

void lengthen_lowerings(SkillEffect& it) {
    // `is_closed` also writes `attack_hit_flg`, so the order matters: for other commands it isn't
    // called and the flag stays untouched.
    if (it.app.btl_com_dat == command::energy_skill && is_closed(it)) return;
    if (!it.by_luck(it.skill.param3)) return;
    for (const int value : kOrder) {
        if (now(it, value) < 0)
            lengthen(it.app, it.target, kChangeCounters[value], it.skill.param1);
    }
    it.tell(say::states_last_longer);
    it.hit();
}

void lengthen_ailments(SkillEffect& it) {
    for (const auto& [bit, counter] : kAilments) {
        // The bit has to be tested, because a counter alone doesn't tell which ailment is active:
        // `poison` and `severe_poison` share one, and so do `target` and `severe_target`.
        if (it.app.btl_chr_stat[it.target] & bit) {
            lengthen(it.app, it.target, counter, it.skill.param1);
        }
    }
    it.tell(say::states_last_longer);
    it.hit();
}

/// Copies the actor's lowered stats to the target. If `cures_actor` is true, also resets them for
/// the actor. Returns whether any stat was copied.
bool hand_over_lowerings(const SkillEffect& it, bool cures_actor) {
    GameLib& app = it.app;
    bool any = false;
    for (const int value : kOrder) {
        const int own = change_of(app, it.actor, value);
        if (own >= 0 || is_summoned(app, it.target)) continue;
        set_change(app, it.target, value, own);
        // Must come before `end_change`, which resets the actor's counter.
        copy_counter(app, it.actor, it.target, kChangeCounters[value]);
        if (cures_actor) end_change(app, it.actor, value);
        any = true;
    }
    return any;
}

// Passes the actor's lowered stats to each target, but cures the actor only at the last entry of
// the target list. If it were cured earlier, nothing would be left to copy for the targets that
// follow.
void hand_over(SkillEffect& it) {
    GameLib& app = it.app;
    const bool last =
        app.tag_set_idx_max > 0 && app.btl_tag_set_tbl[app.tag_set_idx_max - 1] == it.target;
    if (hand_over_lowerings(it, last)) it.tell(say::ailments_passed_on);
    it.hit();
}

void hand_over_all(SkillEffect& it) {
    GameLib& app = it.app;
    // One roll decides about ailments and lowered stats together.
    if (!it.by_luck(it.skill.param1)) return it.tell(say::passing_on_failed);
    app.pasteCount = 0;
    for (const auto& [bit, counter] : kAilments) {
        if (!(app.btl_chr_stat[it.actor] & bit)) continue;
        BtlStatFlgSet(app, it.target, bit);
        // The counter is copied while the ailment is still active on the actor; only then is the
        // ailment switched off.
        copy_counter(app, it.actor, it.target, counter);
        BtlStatusFlgOff(app, it.actor, bit);
        ++app.pasteCount;
        it.hit();
    }
    // `hand_over_lowerings` must stay on the left. On the right, it would be skipped whenever an
    // ailment had been passed on, and the lowered stats would stay with the actor.
    if (!hand_over_lowerings(it, true) && app.pasteCount == 0) return;
    it.tell(it.is_enemy() ? say::ailments_and_lowerings_passed_on
                          : say::ailments_and_lowerings_received);
}

/// Gives the actor a random resistance that only the target has, and cures the actor of the
/// corresponding ailment.
void take_resistance(SkillEffect& it) {
    GameLib& app = it.app;
    if (is_closed(it) || !IsAllowedToEmyTaiseiGet(app, it.target)) {
        // `is_closed` has already set this flag to true for an open target, so it has to be
        // withdrawn if there is nothing to take.
        app.attack_hit_flg = false;
        it.missed = true;
        return;
    }
    int drawn = 0, bit = 0;
    // Draws until the target has the resistance and the actor doesn't. The check above must
    // guarantee that one exists, or this loop wouldn't end.
    do {
        // `drawn` is kept because the lists of resistances, ailments and names are parallel: the
        // same index is used in all three.
        drawn = srnd(app) % GDAT::stat_taisei_darw_list.size();
        bit = GDAT::stat_taisei_darw_list[drawn];
    } while (!(app.btl_chr_flg3[it.target] & bit) || (app.btl_chr_flg3[it.actor] & bit));
    app.btl_chr_flg3[it.actor] |= bit;
    BtlStatusFlgOff(app, it.actor, GDAT::stat_darw_list[drawn]);
    BtlMessageReq2(app, say::resistance_won(GDAT::stat_taisei_str_list[drawn]), 90);
}

constexpr EffectRow kMovedRows[] = {
    {SkillCode::reverses_raises, reverse},
    {SkillCode::lifts_raises, lift},
    {SkillCode::deepens_lowerings, deepen_all},
    {SkillCode::deepens_some_lowerings, deepen_some},
    {SkillCode::spreads_lowerings, spread_lowerings},
    {SkillCode::turns_raises_against_foe, press_down},
    {SkillCode::steals_raise, steal_raise},
    {SkillCode::strips_raises,
     [](SkillEffect& it) {
         BtlStatUpDelete(it.app, it.target);
         it.hit();
         it.tell(say::raises_ended);
     }},
    {SkillCode::strips_some_raises, remove_some},
    {SkillCode::strips_help, remove_all},
    {SkillCode::shortens_raises, shorten_raises},
    {SkillCode::lengthens_lowerings, lengthen_lowerings},
    {SkillCode::lengthens_ailments, lengthen_ailments},
    {SkillCode::hands_lowerings_over, hand_over},
    {SkillCode::hands_all_ailments_over, hand_over_all},
    {SkillCode::strips_resistances,
     [](SkillEffect& it) {
         // The result of the reset decides whether the skill counts as a hit, and a miss is the
         // exact opposite.
         it.app.attack_hit_flg = BtlIjouTaiseiReset(it.app, it.target, false);
         it.missed = !it.app.attack_hit_flg;
     }},
    {SkillCode::takes_resistance, take_resistance},
};

}  // namespace

// The span only points to the table, which has static storage and therefore outlives its users.
const std::span<const EffectRow> kMovedStates{kMovedRows};

}  // namespace seirinki

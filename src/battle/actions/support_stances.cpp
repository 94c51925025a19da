// Support skill effects that give states, such as guards, mirrors and covers.

#include <algorithm>

#include "battle/actions/isolation.h"
#include "battle/actions/skill_effect.h"
#include "battle/flow/battlers.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

// `give_stance` replaces this value with `it.value`, so a row can't ask for a duration of
// literally 0 turns. Rows without a counter that write 0 take the same path.
constexpr int kByValue = 0;  ///< the duration in turns is the skill's parameter
// Stands in the counter field of states that have no turn counter.
constexpr int kNone = -1;

/// A state that a skill gives without any special rules. If `replaces` is true, it replaces the
/// target's other guards.
struct Stance {
    // The lookup key. The search stops at the first match, so a second row with the same code
    // would never be used.
    SkillCode code;
    bool replaces;
    // Names the counter, the word of flags and the bits in it. Bits and word must belong together:
    // a `mark3` bit needs `Word::marks3`, or a different state would be set.
    TimedState state;
    int turns;
    // Points to the variable that holds the text, not to the text itself, so the message is looked
    // up when the skill is used. Null means that no message is shown.
    const char* const* text = nullptr;
    int time = 90;
};
// Both bits are in the same word, so one state can carry the two guards under a single counter.
constexpr int kSingleGuards = mark3::no_energy_once | mark3::blow_guard_once;
// The rows that use `counter::guard` share that one counter, and all of them have `replaces` set,
// so an earlier guard is removed before a new one takes over the counter.
constexpr Stance kStances[] = {
    {SkillCode::ignores_energy_skills,
     true,
     {counter::blocks_energy, Word::marks, mark::blocks_energy},
     kByValue,
     &say::ignores_skills_for_a_while},
    {SkillCode::ignores_blows,
     true,
     {counter::no_blows, Word::marks3, mark3::no_blows},
     kByValue,
     &say::ignores_blows_for_a_while},
    {SkillCode::dulls_blows,
     true,
     {counter::does_1, Word::marks2, mark2::blows_do_1},
     5,
     &say::dulls_blows_for_a_while},
    {SkillCode::ignores_energy,
     false,
     {counter::no_energy, Word::marks3, mark3::no_energy},
     kByValue,
     &say::ignores_energy_for_a_while,
     60},
    {SkillCode::mirrors_blow_once,
     true,
     {counter::guard, Word::marks, mark::reflects_blow},
     kForGood},
    {SkillCode::guards_user_once, true, {counter::guard, Word::marks3, kSingleGuards}, kForGood},
    {SkillCode::ignores_energy_once,
     true,
     {counter::guard, Word::marks3, mark3::no_energy_once},
     kForGood},
    {SkillCode::guards_blow_once,
     true,
     {counter::guard, Word::marks3, mark3::blow_guard_once},
     kForGood},
    {SkillCode::absorbs_fire, true, {counter::guard, Word::marks3, mark3::absorbs_fire}, kForGood},
    {SkillCode::absorbs_water,
     true,
     {counter::guard, Word::marks3, mark3::absorbs_water},
     kForGood},
    {SkillCode::absorbs_wind, true, {counter::guard, Word::marks3, mark3::absorbs_wind}, kForGood},
    {SkillCode::ignores_skill_once, true, {kNone, Word::marks3, mark3::skill_guard}, 0},
    {SkillCode::rises_next_turn, false, {kNone, Word::marks2, mark2::rises_next_turn}, 0},
    {SkillCode::sure_critical_next, false, {counter::critical, Word::marks2, mark2::critical}, 2},
    {SkillCode::counters,
     false,
     {counter::counters, Word::marks, mark::counters},
     kByValue,
     &say::counters_blows},
    {SkillCode::ignores_ailments,
     false,
     {counter::no_ailments, Word::marks, mark::no_ailments},
     kByValue,
     &say::ignores_ailments,
     60},
    {SkillCode::damage_heals_once,
     false,
     {kNone, Word::marks2, mark2::damage_heals},
     0,
     &say::damage_heals_once},
    {SkillCode::damage_gives_ep_once,
     false,
     {kNone, Word::marks2, mark2::damage_gives_ep},
     0,
     &say::damage_gives_ep_once},
    {SkillCode::thorns,
     false,
     {counter::thorns, Word::marks, mark::thorns},
     kByValue,
     &say::half_the_damage_returns},
    {SkillCode::reckless,
     false,
     {counter::reckless, Word::marks, mark::reckless},
     kByValue,
     &say::reckless},
    {SkillCode::cautious,
     false,
     {counter::cautious, Word::marks3, mark3::cautious},
     kByValue,
     &say::cautious},
    {SkillCode::heals_by_turn,
     false,
     {counter::heals_by_turn, Word::marks3, mark3::heals_by_turn},
     kByValue,
     &say::heals_by_turn,
     60},
    {SkillCode::next_damage,
     false,
     {counter::next_damage_up, Word::marks3, mark3::next_damage_up},
     kForGood},
    {SkillCode::hurts_at_turn,
     false,
     {counter::hurt_at_turn, Word::marks, mark::hurt_at_turn},
     kForGood,
     &say::hurts_at_turn},
};

constexpr TimedState kOneMirror{counter::guard, Word::marks, mark::reflects_energy};

/// Gives the target a mirror that reflects energy skills, or a guard that reduces their damage to
/// 1.
void give_mirror(SkillEffect& it) {
    // Old guards must go before the new one is given; the other way round, the reset could remove
    // the new one too.
    BtlReflectAndMukouFlgReset(it.app, it.target);
    if (it.skill.param3 == 100) {
        it.give({counter::mirror, Word::marks2, mark2::mirror}, it.value);
        it.tell(say::mirrors_skills_for_a_while, 90);
    } else {
        it.give({counter::does_1, Word::marks2, mark2::energy_does_1}, it.value);
        it.tell(say::dulls_energy_attacks, 90);
    }
}

/// Gives the target a guard that reduces the damage of energy skills, physical attacks or both to
/// 1.
void dull_attacks(SkillEffect& it) {
    // 100 gives both guards for 2 turns, 98 and 99 choose one for 5 turns, and any other value
    // leaves the choice to luck.
    constexpr int kBoth = 100, kEnergy = 98, kBlows = 99;
    int& marks = it.app.btl_chr_flg2[it.target];
    if (it.skill.param3 == kBoth) {
        it.give({counter::does_1, Word::marks2, mark2::blows_do_1 | mark2::energy_does_1}, 2);
        return it.tell(say::all_damage_is_one, 90);
    }
    bool energy = it.skill.param3 == kEnergy;
    if (it.skill.param3 != kEnergy && it.skill.param3 != kBlows) {
        energy = it.by_luck(50);
        // With a `param3` of 0, half of the uses switch to the guard the target lacks. If
        // `blows_do_1` is set, energy is chosen in that half and in half of the rest, so 75 % of
        // the time. If both marks are set, both lines below apply and the last one wins, which
        // gives the guard against blows.
        const bool varies = it.skill.param3 == 0 && it.by_luck(50);
        if (varies && (marks & mark2::blows_do_1)) energy = true;
        if (varies && (marks & mark2::energy_does_1)) energy = false;
    }
    // The old marks are cleared only now because the choice above still reads them. Both kinds
    // share `counter::does_1`, so just one of them is kept.
    marks &= ~(mark2::blows_do_1 | mark2::energy_does_1);
    it.give({counter::does_1, Word::marks2, energy ? mark2::energy_does_1 : mark2::blows_do_1}, 5);
    it.tell(energy ? say::energy_attacks_dulled : say::blows_dulled, 90);
    // Set after `tell`, so that nothing done there can replace this value.
    it.app.moji_time = 60;
}

/// Makes the target take hits for its allies. The duration is stored for the actor, so this only
/// works for skills that target their user.
void cover(SkillEffect& it) {
    struct Cover {
        int mark, counter;
        const char* const* text;
    };
    constexpr Cover kFront{mark::covers_front, counter::covers_front, &say::covers_front_row};
    constexpr Cover kAll{mark::covers_all, counter::covers_all, &say::covers_all};
    constexpr Cover kTwoRows{mark::covers_two_rows, counter::covers_two_rows,
                             &say::covers_two_rows};
    // 1 covers everyone and 2 covers two rows; any other value covers the front row.
    const Cover& cover = it.skill.param3 == 1 ? kAll : it.skill.param3 == 2 ? kTwoRows : kFront;
    // Sets only the mark, without a counter. The duration follows in a separate call, with
    // `it.value` as both of its numbers.
    it.give({-1, Word::marks, cover.mark}, 0);
    BtlStatusCounterSet(it.app, it.actor, cover.counter, it.value, it.value);
    it.tell(*cover.text, 120);
}

/// Makes the actor take all hits for its side, and raises its DEF and MDEF.
void stand_firm(SkillEffect& it) {
    GameLib& app = it.app;
    // Takes `param1` percent of a stat and limits it before narrowing: DEF 400 at 50 % gives 200.
    const auto share = [&](int value) {
        return static_cast<std::int16_t>(std::clamp(value * it.skill.param1 / 100, 0, 32'000));
    };
    app.btl_chr_flg[it.actor] |= mark::fortress;
    // The bonus is assigned, not added, so repeated use doesn't build up, but any growth stored in
    // these two arrays is replaced.
    app.btl_chr_def2[it.actor] = share(app.btl_chr_def[it.actor]);
    app.btl_chr_mdef2[it.actor] = share(app.btl_chr_mdef[it.actor]);
    it.hit();
    it.tell(say::stands_firm, 120);
}

/// Prepares the target to revive automatically when it dies. If the target already has such a
/// state, the stronger one is kept.
void ready_revival(SkillEffect& it) {
    // A reference, so the assignment at the end updates the battler's stored strength.
    int& strength = it.app.btl_chr_rerays_value[it.target];
    if (is_summoned(it.app, it.target)) {
        // Summoned battlers can't be given a revival; the hit flag is cleared instead of set.
        it.app.attack_hit_flg = false;
        return;
    }
    it.hit();
    // The hit is already recorded, so the skill succeeds even if it changes nothing. A strength of
    // 50 replaces 30, but 30 or 50 leaves an existing 50 alone.
    if (strength >= it.skill.param1) return;
    // A stronger revival starts over in the ready state, so the mark of an armed one is removed
    // first.
    it.app.btl_chr_flg3[it.target] &= ~mark3::revival_armed;
    it.app.btl_chr_flg[it.target] |= mark::revival_ready;
    strength = it.skill.param1;
}

// Effects that need more than a plain row in `kStances`, mostly because `param3` or `power`
// selects between variants.
constexpr EffectRow kOthers[] = {
    {SkillCode::mirrors_energy, give_mirror},
    {SkillCode::dulls_attacks, dull_attacks},
    {SkillCode::mirrors_once,
     [](SkillEffect& it) {
         BtlReflectAndMukouFlgReset(it.app, it.target);
         // Works on a copy because the shared state is constant. The extra bit is in the same
         // word, so a single `give` covers both mirrors.
         TimedState state = kOneMirror;
         if (it.skill.power) state.bits |= mark::reflects_blow;
         it.give(state, kForGood);
     }},
    {SkillCode::guards_once,
     [](SkillEffect& it) {
         BtlReflectAndMukouFlgReset(it.app, it.target);
         it.hit();
         // Power 0 gives the two single-use guards for good, and power 1 blocks hits for
         // `it.value` turns. With any other power, the target only loses its old guards.
         if (it.skill.power == 0) it.give({counter::guard, Word::marks3, kSingleGuards}, kForGood);
         if (it.skill.power == 1) it.give({counter::guard, Word::marks3, mark3::no_hits}, it.value);
     }},
    {SkillCode::ignores_damage,
     [](SkillEffect& it) {
         BtlReflectAndMukouFlgReset(it.app, it.target);
         it.give({counter::blocks_damage, Word::marks, mark::blocks_damage},
                 it.skill.power ? 2 : 1);
     }},
    {SkillCode::sure_critical,
     [](SkillEffect& it) {
         // With a power other than 0, the state runs for 2 turns. Otherwise it is a mark without a
         // counter.
         if (it.skill.power) {
             it.give({counter::always_critical, Word::marks2, mark2::always_critical}, 2);
         } else {
             it.give({-1, Word::marks2, mark2::next_critical}, 0);
         }
     }},
    {SkillCode::covers_friends, cover},
    {SkillCode::substitutes,
     [](SkillEffect& it) {
         it.app.isMigawariUse = true;
         it.app.btl_chr_flg[it.actor] |= mark::substitute;
         it.hit();
     }},
    {SkillCode::stands_firm, stand_firm},
    {SkillCode::readies_revival, ready_revival},
};

}  // namespace

// Applies the state that belongs to the skill's code. Returns false, with nothing changed, if
// neither table has the code, so the caller can tell that it isn't a stance. `kOthers` is searched
// first and would win if a code were in both.
bool give_stance(SkillEffect& it) {
    const auto other = std::ranges::find(kOthers, it.code, &EffectRow::code);
    if (other != std::end(kOthers)) {
        other->apply(it);
        return true;
    }
    const auto stance = std::ranges::find(kStances, it.code, &Stance::code);
    if (stance == std::end(kStances)) return false;
    // The reset has to come before `give`, or it could remove the state that was just given.
    if (stance->replaces) BtlReflectAndMukouFlgReset(it.app, it.target);
    it.give(stance->state, stance->turns == kByValue ? it.value : stance->turns);
    if (it.code == SkillCode::next_damage) it.app.BtlNextDamUpValue[it.target] = it.skill.param1;
    if (it.code == SkillCode::hurts_at_turn) {
        // This row lasts for good, so `it.value` isn't needed as a duration and can be stored as
        // the number for the target's turn.
        it.app.HpTurnDamNum[it.target] = it.value;
        it.app.hinsiHpFlg = false;
    }
    if (stance->text) it.tell(*stance->text, stance->time);
    return true;
}

}  // namespace seirinki

/*
 * Rolls for, inflicts, worsens, eases and cures the ailments of battlers, which are bits in
 * `btl_chr_stat` with durations in separate counters. `BtlBadStatusSet` is the full path: it finds
 * the ailment's table row, rolls through `BtlStatusIjyouSet`, may turn the ailment severe, then
 * starts the counter and shows the effect. The chance for that roll comes from
 * `BtlStatusIjyouRandomValueGet`, which applies immunities first, then resistances and equipment.
 * `attack_hit_flg` reports whether an ailment landed; the roll only sets it, so the functions that
 * start an infliction clear it first. Setting bits through `BtlStatFlgSet` also removes the
 * matching resistances, and clearing them through `BtlStatusFlgOff` also resets counters.
 */
#include "battle/actions/ailments.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

#include "battle/actions/ailment_kinds.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_counters.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "data/tables/skills.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// The equipment effects that protect a party member against an ailment.
struct AilmentProtection {
    // An index from `ailment_id`, not a bit of `btl_chr_stat`.
    int ailment;
    GearEffect effects[3];
};
// The bonuses of all effects in a row add up. Ailments without a row, such as rampage or mark, are
// reduced only by the general effects in `chance_after_protection`.
constexpr AilmentProtection kAilmentProtections[] = {
    {ailment_id::poison,
     {GearEffect::poison_resistance, GearEffect::poison_paralysis_and_seal_resistance,
      GearEffect::ailment_resistance_except_seal}},
    {ailment_id::paralysis,
     {GearEffect::paralysis_resistance, GearEffect::poison_paralysis_and_seal_resistance,
      GearEffect::ailment_resistance_except_seal}},
    {ailment_id::seal,
     {GearEffect::seal_resistance, GearEffect::poison_paralysis_and_seal_resistance}},
    {ailment_id::sleep, {GearEffect::sleep_resistance, GearEffect::ailment_resistance_except_seal}},
    {ailment_id::confusion,
     {GearEffect::confusion_resistance, GearEffect::ailment_resistance_except_seal}},
    {ailment_id::darkness,
     {GearEffect::blindness_resistance, GearEffect::ailment_resistance_except_seal}},
};

/// Whether the equipment or a helpful state of a battler prevents all ailments from the current
/// action.
bool is_protected_from_ailments(const GameLib& app, int idx) {
    // `energy_immune` counts only while the current command is an energy skill.
    // `skill_immune_once` is only read here, not used up.
    const bool is_energy = app.btl_com_dat == command::energy_skill;
    const int flags3 = app.btl_chr_flg3[idx];
    return soubi_kouka_chk(app, idx, GearEffect::ailment_immunity) ||
           (app.btl_chr_flg[idx] & battler_flag::ailment_immune) ||
           (flags3 & battler_flag3::skill_immune_once) ||
           (is_energy && (flags3 & battler_flag3::energy_immune));
}

// These checks come before any look at the chance, so even `kGuaranteedChance` and skills that
// bypass resistances cannot get past them.
bool is_immune(GameLib& app, int idx, int ailment) {
    if (is_summoned(app, idx) && !app.BtlHitogataTaiseIgnore) return true;
    if (is_protected_from_ailments(app, idx)) return true;
    for (const AilmentKind& kind : kAilmentKinds) {
        // A normal poison is not among the states that block poison, only the severe one is. This
        // lets a second poisoning through, so that it can become severe. Paralysis and sleep block
        // themselves and cannot be renewed while they last.
        if (kind.id == ailment && has_status(app, idx, kind.blocking_ailments)) return true;
    }
    const bool was_evaded_or_blocked = app.atk_kaihi_flg || app.btl_kouka_mukou[idx];
    if (was_evaded_or_blocked) return true;
    // Party members are done here; the remaining checks concern special enemies.
    if (!IsBtlEnemy(app, idx)) return false;
    const bool is_first_mimic = enemy_kind(app, idx) == kFirstSpecialEnemy;
    return is_first_mimic || IsBtlEnemyTakarabako(app, idx);
}

/// Returns the chance of an ailment, reduced by the party member's protective equipment.
int chance_after_protection(GameLib& app, int idx, int ailment, int chance) {
    const auto gear_bonus = [&](GearEffect effect) { return soubi_kouka_chk(app, idx, effect); };
    int reduction = gear_bonus(GearEffect::ailment_resistance);
    // This effect protects the allies of its wearer, but not the wearer.
    if (!gear_bonus(GearEffect::ally_ailment_resistance))
        reduction += soubi_kouka_chk(app, kAllMembers, GearEffect::ally_ailment_resistance);
    for (const AilmentProtection& protection : kAilmentProtections) {
        if (protection.ailment != ailment) continue;
        for (const GearEffect effect : protection.effects) reduction += gear_bonus(effect);
    }
    // The halving applies to the original chance, before the other reductions are subtracted at
    // full value. With a chance of 80 and a reduction of 30, the result is 80 - 40 - 30 = 10, not
    // 25.
    if (gear_bonus(GearEffect::half_ailment_chance)) chance -= chance * 50 / 100;
    return std::max(0, chance - reduction);
}

/// Returns the chance of an ailment for an enemy. The attacker's equipment can increase it. In
/// battles started by the story, it is only half as high, unless the ailment would be certain.
int chance_on_enemy(GameLib& app, int chance) {
    const int gear_bonus = soubi_kouka_chk(app, acting_battler(app), GearEffect::ailment_chance);
    // The bonus is a percentage of the chance, not added points. A chance of 60 with a bonus of 20
    // becomes 60 + 12 = 72, and 36 in a story battle.
    const int increased_chance = chance + chance * gear_bonus / 100;
    const bool is_certain = chance == 100 || increased_chance == kGuaranteedChance;
    return app.normalBtlMode || is_certain ? increased_chance : increased_chance / 2;
}

void show_ailment(GameLib& app, const AilmentKind& kind, int idx, const Infliction& infliction,
                  bool had_ailment) {
    // For ailments without a `strong_effect` of their own, both effects are the same, so this
    // choice makes no difference.
    const bool strong =
        infliction.strong || had_ailment ||
        (kind.id == ailment_id::poison &&
         soubi_kouka_chk(app, acting_battler(app), GearEffect::severe_poison_animation));
    show_battler_effect(app, strong ? kind.strong_effect : kind.effect, idx,
                        {.wait = infliction.wait,
                         .left_offset = infliction.left_offset,
                         .is_secondary = app.*kind.sound_played});
    // Set only after the effect was requested, so that the first one keeps its sound. Sleep,
    // confusion and darkness share a flag: after one of them, the others are silent too.
    app.*kind.sound_played = true;
}

/// Returns the number of turns that an ailment lasts. Paralysis that was inflicted with
/// `kGuaranteedChance` is usually shorter, but not at the start of a turn, before the battler has a
/// command.
int ailment_turns(const GameLib& app, int ailment, const Infliction& infliction) {
    const bool is_short = ailment == ailment_id::paralysis &&
                          infliction.chance == kGuaranteedChance && !infliction.strong &&
                          app.btl_com_dat != command::undecided;
    return is_short ? 2 : 3;
}

void set_counter(GameLib& app, int idx, int counter, int turns) {
    BtlStatusCounterSet(app, idx, counter, turns, turns);
}

/// Returns the bit of an ailment's severe form, or 0 if it has none.
int severe_flag_of(int bit) {
    // The search compares whole values, so `bit` must be exactly one normal ailment bit. A
    // combination of bits finds no row and gives 0.
    const auto* kind = std::ranges::find(kAilmentKinds, bit, &AilmentKind::bit);
    return kind == std::end(kAilmentKinds) ? 0 : kind->severe_flag;
}

/// Turns severe ailments of a battler into their normal forms, and cures normal ailments that have
/// a severe form.
void ease_ailments(GameLib& app, int idx) {
    for (const AilmentKind& kind : kAilmentKinds) {
        if (!kind.severe_flag) continue;
        if (has_status(app, idx, kind.severe_flag)) {
            // The bits are changed directly because `BtlStatusFlgOff` would also reset the
            // counter. The eased ailment keeps its remaining turns.
            app.btl_chr_stat[idx] &= ~kind.severe_flag;
            app.btl_chr_stat[idx] |= kind.bit();
        } else {
            BtlStatusFlgOff(app, idx, kind.bit());
        }
    }
}

/// Replaces an ailment of a battler with its severe form.
void make_severe(GameLib& app, int idx, int bit) {
    // The severe bit replaces the normal one, so a check for the normal bit fails afterwards.
    // Callers must first make sure with `IjouRankUpChk` that a severe form exists; otherwise the
    // ailment would simply vanish.
    app.btl_chr_stat[idx] &= ~bit;
    app.btl_chr_stat[idx] |= severe_flag_of(bit);
    app.isBtlTurnIjouRankUp = true;
    ++app.BtlTurnIjouRankUpCount;
}

}  // namespace

// True if at least one of `bits` is set. With 0 it is false, so an ailment without blocking
// ailments is never blocked.
bool has_status(const GameLib& app, int idx, int bits) { return app.btl_chr_stat[idx] & bits; }

int BtlStatusIjyouRandomValueGet(GameLib& app, int idx, int ailment, int chance) {
    if (is_immune(app, idx, ailment)) return 0;
    // Such a skill uses its chance unchanged: it skips the resistance flags, protective equipment
    // and the halving in story battles, but not `is_immune`.
    if (skill_row(app.selectSkillIdx).effect2 == SkillCode::ailment_resistance_bypass)
        return chance;
    if (app.btl_chr_flg3[idx] & GetIjyouTaiseiFlg(1 << ailment)) return 0;
    // Returned before the equipment is considered, so neither side's gear changes a guaranteed
    // chance. The resistance flags above still stop it.
    if (chance == kGuaranteedChance) return chance;
    return IsBtlEnemy(app, idx) ? chance_on_enemy(app, chance)
                                : chance_after_protection(app, idx, ailment, chance);
}

bool BtlStatusIjyouSet(GameLib& app, int idx, int ailment, int chance) {
    const int value = BtlStatusIjyouRandomValueGet(app, idx, ailment, chance);
    // A value of 0 always fails, and 100 or more always succeeds.
    if (srnd(app) % 100 >= value) return false;
    BtlStatFlgSet(app, idx, 1 << ailment);
    app.attack_hit_flg = true;
    return true;
}

void BtlBadStatusSet(GameLib& app, int idx, int ailment, const Infliction& infliction) {
    app.attack_hit_flg = false;
    const auto* kind = std::ranges::find(kAilmentKinds, ailment, &AilmentKind::id);
    // Ailments whose table row has no effect, namely slow skills and rampage, cannot be inflicted
    // here.
    if (kind == std::end(kAilmentKinds) || !kind->effect) return;
    // Must be read before the roll, which sets the same bit. Otherwise a first poisoning would
    // look like a repeated one and become severe at once.
    const bool had_ailment = has_status(app, idx, kind->bit());
    if (!BtlStatusIjyouSet(app, idx, ailment, infliction.chance)) return;
    if (had_ailment && IjouRankUpChk(app, idx, kind->bit())) make_severe(app, idx, kind->bit());
    if (ailment == ailment_id::poison && infliction.poisoner != -1)
        app.btl_poison_set_chr[idx] = static_cast<std::int16_t>(infliction.poisoner);
    if (ailment == ailment_id::poison || ailment == ailment_id::darkness)
        BtlIjouFlgSet(app, idx, kind->bit());
    // Also runs for a repeated infliction, so the duration starts anew.
    set_counter(app, idx, kind->counter, ailment_turns(app, ailment, infliction));
    if (ailment == ailment_id::sleep) app.btl_chr_flg[idx] |= battler_flag::just_asleep;
    show_ailment(app, *kind, idx, infliction, had_ailment);
    if (IsBtlEnemy(app, idx)) app.ijyou_huyo_flg = true;
}

void BtlAllStatusIjyouSet(GameLib& app, int idx, int chance, int wait) {
    constexpr int kTurns = 5, kStatChance = 100;
    constexpr int kPoisonChance = 300;  // usually certain, even after protections have reduced it
    app.attack_hit_flg = false;
    // `chance` applies to the paralysis alone. If that fails, the poison and the stat reduction
    // are skipped as well.
    if (!BtlStatusIjyouSet(app, idx, ailment_id::paralysis, chance)) return;
    set_counter(app, idx, counter::paralysis, kTurns);
    BtlStatusIjyouSet(app, idx, ailment_id::poison, kPoisonChance);
    set_counter(app, idx, counter::poison, kTurns);
    const bool is_doubled = soubi_kouka_chk(app, acting_battler(app), GearEffect::debuff_doubling);
    BtlRandParameterDownSet(app, idx, is_doubled ? -kMaxStatChange : -kStatStep, kStatChance, wait);
}

void BtlRandomStatusIjyouSet(GameLib& app, int idx, int max_count, int wait) {
    /// An ailment, and the states (bits of `btl_chr_stat`) that prevent it and that it requires.
    struct Candidate {
        int ailment, preventing_states, required_state = 0;
    };
    constexpr Candidate kCandidates[] = {
        {ailment_id::poison, ailment::any_poison},
        // Poisoning a poisoned battler again makes the poison severe.
        {ailment_id::poison, ailment::severe_poison, ailment::poison},
        {ailment_id::darkness, ailment::darkness},
        {ailment_id::sleep, ailment::sleep},
        {ailment_id::paralysis, ailment::paralysis}};
    constexpr int kCandidateCount = std::size(kCandidates), kIntervalFrames = 8;
    bool excluded[kCandidateCount];
    // The exclusions are worked out once, before anything is inflicted. A poison from this call
    // therefore does not open the second poison row, and one call cannot both poison a battler and
    // make that poison severe.
    for (int i = 0; i < kCandidateCount; ++i) {
        const Candidate& candidate = kCandidates[i];
        const bool lacks_requirement =
            candidate.required_state && !has_status(app, idx, candidate.required_state);
        excluded[i] = lacks_requirement || has_status(app, idx, candidate.preventing_states);
    }
    // The count of open candidates also protects the repeated roll below, which would never end if
    // all were excluded. With a `max_count` of 3 and two open candidates, there are two attempts.
    for (int i = 0; i < max_count && std::ranges::count(excluded, false) > 0; ++i) {
        int index = srnd(app) % kCandidateCount;
        while (excluded[index]) index = srnd(app) % kCandidateCount;
        const int ailment = kCandidates[index].ailment;
        BtlBadStatusSet(app, idx, ailment, {.wait = wait});
        if (ailment == ailment_id::poison) {
            app.btl_poison_set_chr[idx] = static_cast<std::int16_t>(acting_battler(app));
        }
        // Staggers the effects: a `wait` of 10 gives 10, 18 and 26 for three attempts.
        wait += kIntervalFrames;
        // Excluded even if the infliction failed, so `max_count` limits the attempts, not the
        // successes.
        excluded[index] = true;
    }
}

// Sets the mark without a roll or an immunity check, and removes any resistance to it.
void mark_as_permanent_target(GameLib& app, int idx) {
    BtlStatFlgSet(app, idx, ailment::mark);
    set_counter(app, idx, counter::mark, kPermanent);
}

void BtlStatFlgSet(GameLib& app, int idx, int bits) {
    app.btl_chr_stat[idx] |= bits;
    app.btl_chr_flg3[idx] &= ~GetIjyouTaiseiFlg(bits);
}

// Pass the normal bit to cure an ailment fully: `ailment::poison` also clears severe poison and
// resets the poison counter. A severe bit alone would be cleared without resetting the counter.
void BtlStatusFlgOff(GameLib& app, int idx, int bits) {
    app.btl_chr_stat[idx] &= ~bits;
    for (const AilmentKind& kind : kAilmentKinds) {
        if (!(bits & kind.bit())) continue;
        app.btl_chr_stat[idx] &= ~kind.severe_flag;
        reset_counter(app, idx, kind.counter);
    }
    // Petrification has no row in `kAilmentKinds`, so the loop above does not reach its counter.
    if (bits & ailment::petrified) reset_counter(app, idx, counter::petrified);
    reset_stat_changes(app, idx, bits);
}

void BtlIjouReset(GameLib& app, int idx, bool one_step) {
    if (one_step) {
        ease_ailments(app, idx);
    } else {
        BtlStatusFlgOff(app, idx, ailment::curable);
    }
    // Must come last, since both branches above can remove the mark that this equipment forces on
    // its wearer.
    if (soubi_kouka_chk(app, idx, GearEffect::permanent_mark)) mark_as_permanent_target(app, idx);
}

void BtlIjouRandamReset(GameLib& app, int idx, bool shows_message) {
    constexpr int kCandidates[] = {ailment::poison | ailment::severe_poison, ailment::darkness,
                                   ailment::sleep, ailment::paralysis};
    constexpr int kCandidateCount = std::size(kCandidates);
    // The loop below ends only when it rolls an ailment that the battler has. `common_ailments`
    // must therefore contain no bit that is missing in `kCandidates`.
    if (!has_status(app, idx, ailment::common_ailments)) return;
    int bits = 0;
    do {
        bits = kCandidates[srnd(app) % kCandidateCount];
    } while (!has_status(app, idx, bits));
    BtlStatusFlgOff(app, idx, bits);
    if (shows_message) BtlMessageReq(app, message::one_ailment_healed, {}, 60);
}

bool BtlIjouTaiseiReset(GameLib& app, int idx, bool always_succeeds) {
    constexpr int kMessageFrames = 90;
    struct Resistance {
        int bit = 0;
        std::string_view name;
    };
    // The last two rows are empty. If one of them is rolled, the roll is repeated.
    constexpr Resistance kResistances[6] = {{battler_flag3::resists_poison, "毒"},
                                            {battler_flag3::resists_mark, "目印"},
                                            {battler_flag3::resists_rampage, "暴走"},
                                            {battler_flag3::resists_darkness, "煙幕"}};
    int resistances = 0;
    for (const Resistance& resistance : kResistances)
        resistances |= app.btl_chr_flg3[idx] & resistance.bit;
    // Without this check, the roll below would repeat forever for a battler with none of these
    // resistances.
    if (!resistances) return false;
    if (!always_succeeds && srnd(app) % 100 >= skill_row(app.selectSkillIdx).param1) return false;
    // Starts with bit 0, which matches nothing, so at least one roll is made. The resistances that
    // the battler has are equally likely to be lost.
    Resistance lost;
    while (!(resistances & lost.bit)) lost = kResistances[srnd(app) % std::size(kResistances)];
    app.btl_chr_flg3[idx] &= ~lost.bit;
    if (!always_succeeds)
        BtlMessageReq(app, message::resistance_lost(lost.name), {}, kMessageFrames);
    return true;
}

// Expects bits, not ids, and accepts normal and severe forms alike. Ailments that have no
// resistance, such as seal, add nothing.
int GetIjyouTaiseiFlg(int ailments) {
    int resistances = 0;
    for (const AilmentKind& kind : kAilmentKinds) {
        if (ailments & kind.all_bits()) resistances |= kind.resistance_flag;
    }
    return resistances;
}

int GetIjyouAllNum(const GameLib& app, int idx) {
    int count = 0;
    // Only normal forms are counted. A battler with severe poison and sleep gives 1, because
    // `make_severe` has cleared the normal poison bit.
    for (const int bit : {ailment::poison, ailment::darkness, ailment::sleep, ailment::paralysis}) {
        count += has_status(app, idx, bit);
    }
    return count;
}

int GetIjouRankUpOkNum(const GameLib& app, int idx) {
    int count = 0;
    for (const AilmentKind& kind : kAilmentKinds) {
        // Ailments without a severe form never count: poison, darkness and sleep together give 2.
        count += has_status(app, idx, kind.bit()) && IjouRankUpChk(app, idx, kind.bit());
    }
    return count;
}

// Does not check that the battler has the normal form; callers test that themselves.
bool IjouRankUpChk(const GameLib& app, int idx, int bit) {
    const int severe_flag = severe_flag_of(bit);
    return severe_flag && !has_status(app, idx, severe_flag);
}

void SetIjouRankUpTurn(GameLib& app, int idx, int counter, bool by_skill) {
    const auto gear_bonus = [&](GearEffect effect) {
        return soubi_kouka_chk(app, acting_battler(app), effect);
    };
    constexpr int kUsualTurns = 3, kMaxTurns = 5, kMaxTurnsInStoryBattles = 3, kMaxCount = 127;
    int turns = kUsualTurns;
    // Equipment matters only when a skill worsens an enemy's ailment, and it is the acting
    // battler's equipment that is read.
    if (by_skill && IsBtlEnemy(app, idx)) {
        turns += gear_bonus(GearEffect::ailment_and_debuff_duration) -
                 gear_bonus(GearEffect::enemy_ailment_shortening);
    }
    const int max_turns = app.normalBtlMode ? kMaxTurns : kMaxTurnsInStoryBattles;
    // The ailment may end once `count`, the number of turns that have passed, reaches `start`. This
    // becomes more likely until `count` reaches `end`.
    auto& count = app.btl_chr_stat_counter[idx][counter];
    auto& start = app.btl_stat_chk_start_cnt[idx][counter];
    auto& end = app.btl_stat_chk_max_cnt[idx][counter];
    // Subtract the turns from those that have passed. Only the rest prolongs the ailment.
    const int extra_turns = turns - count;
    count = static_cast<std::int8_t>(std::max(0, count - turns));
    if (extra_turns <= 0) return;
    // The bounds are stored in 8 bits. Without the limit of 127, a larger sum would wrap to a
    // negative number.
    start = static_cast<std::int8_t>(std::min(kMaxCount, start + extra_turns));
    end = static_cast<std::int8_t>(std::min(kMaxCount, end + extra_turns));
    // Bounds of 3 that grow by 2 stay at 5 in a normal battle, but return to 3 in a story battle.
    if (start > max_turns) start = end = static_cast<std::int8_t>(max_turns);
}

void BtlIjouFlgSet(GameLib& app, int idx, int bit, bool given) {
    // Position `i` in `stat_darw_list` is also the index in `btl_ijou_huyo_chk`, so the two must
    // keep the same order. A bit that is not in the list changes nothing.
    for (int i = 0; i < GDAT::stat_darw_list.size(); ++i) {
        if (GDAT::stat_darw_list[i] == bit) app.btl_ijou_huyo_chk[idx][i] = given;
    }
}

bool BtlIjouFlgChk(const GameLib& app, int idx) {
    return std::ranges::count(app.btl_ijou_huyo_chk[idx], true) > 0;
}

}  // namespace seirinki

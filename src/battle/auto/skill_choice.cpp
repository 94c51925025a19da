/*
 * Supplies automatic battle with candidate skills and targets. For a party member, the learned
 * skills are collected as attacks or as support skills; attacks are then ranked by an estimate of
 * their power, while support and weakening skills are matched against two tables of
 * `SupportChoice` rows. Each row names a skill, the order in which targets are tried and a test
 * that a target must pass, and the first living battler that passes is returned with the skill.
 * Nothing is carried out here: the results are plain lists and skill-target pairs, although random
 * orders do draw from the game's random numbers.
 */
#include "battle/auto/skill_choice.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <ranges>

#include "battle/actions/skill_power.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "data/tables/auto_battle.h"
#include "data/tables/growth.h"
#include "data/tables/skills.h"
#include "party/elements.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

int scaled(std::int64_t value, int current, int max) {
    // Multiplies in 64 bits before dividing, so that large HP values neither overflow nor lose the
    // fraction: 150 at 40 of 100 HP gives 150 * 40 / 100 = 60. A maximum of 0 gives 0 instead of a
    // division by zero.
    return max > 0 ? static_cast<int>(value * current / max) : 0;
}

/// Returns a battler's priority as the target of a skill, based on the stat that matters for the
/// skill. The lowest number is tried first.
int target_priority(const GameLib& app, int order, int idx) {
    switch (order) {
        case target_order::highest_atk:
            // Negated because the lowest number wins: attacks of 300 and 200 become -300 and -200,
            // so the battler with 300 is tried first.
            return -app.btl_chr_atk[idx];
        case target_order::lowest_def:
            return app.btl_chr_def[idx];
        case target_order::lowest_agl:
            return app.btl_chr_agl[idx];
        default:
            return app.btl_chr_mdef[idx];
    }
}

/// Returns `count` slots, starting at `first`, in random order.
std::vector<int> random_slots(GameLib& app, int first, int count) {
    std::vector<int> slots;
    // Draws until every slot has turned up once, skipping repeats. With `first` 4 and `count` 3,
    // remainders 1, 1, 0, 2 give the slots 5, 4, 6. The number of draws therefore varies. A count
    // of 0 never enters the loop, which also avoids a remainder by zero.
    while (static_cast<int>(slots.size()) < count) {
        const int slot = first + srnd(app) % count;
        if (!std::ranges::count(slots, slot)) slots.push_back(slot);
    }
    return slots;
}

/// Returns the battlers in the order in which they are tried as targets of a skill.
std::vector<int> ordered_targets(GameLib& app, int order, int first, int count) {
    // Every order code from `random` upwards is shuffled, so a new code that ranks by a stat has
    // to be numbered below it.
    if (order >= target_order::random) return random_slots(app, first, count);
    std::vector<int> slots(static_cast<std::size_t>(count));
    std::iota(slots.begin(), slots.end(), first);
    // The sort is stable, so battlers with equal stats stay in slot order and the result is
    // predictable.
    std::ranges::stable_sort(slots, {}, [&](int idx) { return target_priority(app, order, idx); });
    return slots;
}

/// The values of `SupportChoice::test` that `lacks_flag` checks, named after the flag word. The
/// higher values have different meanings for the party (`SupChkFlg`) and for enemies
/// (`StatChkFlg`).
namespace flag_test {
// `count` is 4, and both `SupChkFlg` and `StatChkFlg` number their own tests from there. Adding a
// flag word here shifts all of those numbers, which have to match the values in the tables.
enum : int { flags, flags2, status, flags3, count };
}

/// Whether a battler has none of the flags that a skill would set.
bool lacks_flag(const GameLib& app, const SupportChoice& choice, int idx) {
    const int flags = choice.test_value;
    switch (choice.test) {
        case flag_test::flags:
            // `test_value` may combine several flags, and a single one of them is enough to rule
            // the battler out: with a mask of 6, a word of 2 already fails.
            return !(app.btl_chr_flg[idx] & flags);
        case flag_test::flags2:
            return !(app.btl_chr_flg2[idx] & flags);
        case flag_test::status:
            return !(app.btl_chr_stat[idx] & flags);
        case flag_test::flags3:
            return !(app.btl_chr_flg3[idx] & flags);
        default:
            return false;
    }
}

/// Whether a battler is in the state that a skill is meant for, such as an ailment that the skill
/// cures.
bool is_in_state(const GameLib& app, int idx, int state) {
    enum State { ailing, at_last_hp, raised, ailing_or_lowered };
    const int stat = app.btl_chr_stat[idx];
    switch (state) {
        case ailing:
            return stat & ailment::common_ailments;
        case at_last_hp:
            return app.btl_chr_hp_write[idx] == 1;
        case raised:
            return stat & ailment::raised_stats;
        case ailing_or_lowered:
            return stat & (ailment::common_ailments | ailment::lowered_stats);
        default:
            return false;
    }
}

/// Whether a battler of the party is a possible target of a skill that helps it.
bool SupChkFlg(const GameLib& app, const SupportChoice& choice, int idx) {
    enum Test { ep_below = flag_test::count, gauge_not_full, in_state, is_waiting, is_other };
    constexpr int kFullGauge = 3;
    const int actor = acting_battler(app);
    // These two target orders restrict who qualifies at all, whatever the test says, so they are
    // checked first.
    if (choice.target_order == target_order::only_caster && idx != actor) return false;
    if (choice.target_order == target_order::only_neighbours && !are_neighbours(app, actor, idx))
        return false;
    switch (choice.test) {
        case ep_below:
            // `test_value` is a percentage here. With 30 and a maximum of 200 EP, the limit is 60:
            // a member with 59 qualifies, one with 60 doesn't.
            return app.btl_chr_sp_write[idx] < app.btl_chr_sp_max[idx] * choice.test_value / 100;
        case gauge_not_full:
            return app.btl_chr_bp_write[idx] < kFullGauge;
        case in_state:
            return is_in_state(app, idx, choice.test_value);
        case is_waiting:
            return app.btl_act_que_time_cnt[idx] != 0;
        case is_other:
            return idx != actor;
        default:
            // The tests below `flag_test::count` are shared with enemies. An unknown number ends
            // up here too and is answered with false, so such a row never finds a target.
            return lacks_flag(app, choice, idx);
    }
}

/// Whether an enemy is a possible target of a skill that weakens it.
bool StatChkFlg(const GameLib& app, const SupportChoice& choice, int idx) {
    enum Test { always = flag_test::count, in_normal_battles, has_benefit, is_companion };
    using namespace battler_flag3;
    constexpr int kResistances = resists_confusion | resists_poison | resists_paralysis |
                                 resists_darkness | resists_sleep | resists_slowness |
                                 resists_rampage | resists_mark;
    switch (choice.test) {
        case always:
            return true;
        case in_normal_battles:
            return app.normalBtlMode;
        // `test_value` selects what to look for by exact comparison, not as a free mask: either
        // the raised stats or the complete set of resistances. Any other value matches nobody, so
        // a change to `kResistances` has to be made in the table as well.
        case has_benefit:
            if (choice.test_value == ailment::raised_stats)
                return app.btl_chr_stat[idx] & ailment::raised_stats;
            return choice.test_value == kResistances && (app.btl_chr_flg3[idx] & kResistances);
        case is_companion:
            return is_summoned(app, idx);
        default:
            return lacks_flag(app, choice, idx);
    }
}

/// Returns the power of a skill that becomes stronger with the level of its user.
int power_at_level(int skill, int base_power, int level) {
    const SkillRow row = skill_row(skill);
    // The level at which the skill is learned counts as the first: learned at 10 and used at 14,
    // it has 5 levels of growth.
    const int levels = level - row.learn_rank + 1;
    // Also protects the division below from a `param2` of 0.
    if (levels < 1 || row.param2 < 1) return base_power;
    const int power_per_level = row.param2, max_power = row.param3;
    const int levels_per_power =
        row.param2;  // for skills with several hits, which grow more slowly
    // `param2` has two meanings. With 5 levels and a `param2` of 3, a skill with one hit gains 5 *
    // 3 = 15, but one with several hits gains only 5 / 3 = 1. `param3` caps the sum, not the
    // bonus.
    const int bonus =
        IsBtlSkillMultiAttackType(skill) ? levels / levels_per_power : levels * power_per_level;
    return std::min(base_power + bonus, max_power);
}

bool can_reach(const GameLib& app, int range, int actor, int idx) {
    if (is_self_range(range)) return idx == actor;
    return range != range_code::neighbours || are_neighbours(app, actor, idx);
}

}  // namespace

int expected_power(const GameLib& app, int skill, int idx) {
    constexpr int kPowerPerGaugeBar = 3;
    const SkillRow row = skill_row(skill);
    const int hits = IsBtlSkillMultiAttackType(skill) ? min_hits(app, skill, idx) : 1;
    const int power = row.power * hits, hp = app.btl_chr_hp_write[idx];
    const int max_hp = app.btl_chr_hp_max[idx];
    const int ep = app.btl_chr_sp_write[idx], max_ep = app.btl_chr_sp_max[idx];
    // A match on `effect1` returns at once, so `effect2` counts only if `effect1` is none of these
    // cases.
    switch (row.effect1) {
        case SkillCode::power_by_hp:
            return scaled(power, hp, max_hp);
        case SkillCode::power_by_lost_hp:
            // Lost HP count half here and fully in the next case: at 40 of 100 HP, a power of 100
            // becomes 130 here and 160 there.
            return power + scaled(power, (max_hp - hp) / 2, max_hp);
        case SkillCode::power_by_lost_hp_2:
            return power + scaled(power, max_hp - hp, max_hp);
        case SkillCode::power_at_1_hp:
            return hp == 1 ? power * row.param3 : power;
        case SkillCode::power_by_gauge:
            return power + row.param1 * app.btl_keep_bp;
        case SkillCode::gauge_as_power:
            // Replaces the skill's own power and hits entirely: 2 bars give 6.
            return kPowerPerGaugeBar * app.btl_chr_bp_write[idx];
        case SkillCode::power_by_lost_hp_3:  // estimated by the lost EP, unlike the damage itself
            return power + scaled(power, max_ep - ep, max_ep);
        case SkillCode::power_by_weapon_attack:
            return power + get_equ_wep_atk(app, GetCharaID(app, idx), GearValue::piece,
                                           app.btl_now_style_idx[idx]) *
                               row.param1 / 100;
        default:
            break;
    }
    if (row.effect2 == SkillCode::power_at_full_hp_and_ep)
        return hp == max_hp && ep == max_ep ? row.param3 : power;
    const bool grows_with_level =
        row.effect1 == SkillCode::power_by_level || row.effect2 == SkillCode::power_by_level;
    return grows_with_level ? power_at_level(skill, power, app.btl_chr_lv[idx]) : power;
}

std::vector<int> BtlAutoUseSkillListSet(const GameLib& app, int idx, SkillPool pool,
                                        SkillPurpose purpose) {
    std::vector<int> found;
    const int character = IsBtlPlayer(app, idx) ? int{GetCharaID(app, idx)} : -1;
    // Battlers outside the party have no learned skills to look up, so they get an empty list.
    if (character < 0) return found;
    const auto add = [&](int first, int count) {
        for (const int skill : learned_active_skills(app, character, first, count)) {
            const bool is_support = IsSupportTypeSkill(skill);
            // Keeps a skill when both sides agree: support skills for support, and all others for
            // attack.
            if (is_support == (purpose == SkillPurpose::support)) found.push_back(skill);
        }
    };
    if (pool == SkillPool::break_skills) {
        add(kFirstBreakSkill, kPartySkills - kFirstBreakSkill);
        return found;
    }
    // Skills are added element by element, and `bh_item_list_sort` later uses this order to settle
    // ties.
    for (int element = 0; element < kElements; ++element) {
        if (IsChrUseZokusei(app, character, element)) {
            add(GDAT::skl_start_tbl[element], GDAT::skl_max_tbl[element]);
        }
    }
    return found;
}

std::vector<int> bh_item_list_sort(GameLib& app, const std::vector<int>& skills, int idx) {
    // Iterate in reverse, so that the last of several equally strong skills comes first.
    std::vector<std::pair<int, int>> rated;
    for (const int skill : skills | std::views::reverse) {
        // Skills that deal no damage are dropped, so the result can be shorter than `skills` or
        // empty.
        if (IsDamageTypeSkill(skill)) rated.emplace_back(expected_power(app, skill, idx), skill);
    }
    // Compares the power alone and must be stable, or the reversed order of equal skills would be
    // lost. Powers of 100, 150 and 100 for skills A, B and C give B, C, A.
    std::ranges::stable_sort(rated, std::greater{}, &std::pair<int, int>::first);
    std::vector<int> sorted;
    for (const auto& [power, skill] : rated) sorted.push_back(skill);
    return sorted;
}

bool koudou_ply_chk(GameLib& app, int skill) {
    const SkillRow row = skill_row(skill);
    const auto& unwanted = GDAT::jidou_non_use_skill_kouka_list;
    if (unwanted.contains(static_cast<int>(row.effect1)) ||
        unwanted.contains(static_cast<int>(row.effect2)))
        return false;
    return IsBtlSelectSkillUse(app, skill);
}

AimedSkill skill_all_up_kouka_tag_chk(GameLib& app, const std::vector<int>& skills) {
    const int actor = acting_battler(app);
    // The table's order decides which skill is preferred; the order of `skills` has no influence.
    // A later row is reached only if no member suits the earlier ones.
    for (const SupportChoice& choice : GDAT::sup_skill_tbl) {
        if (!std::ranges::count(skills, choice.skill)) continue;
        const int range = GetSkillTargetType(app, choice.skill, actor);
        for (const int idx : ordered_targets(app, choice.target_order, 0, BtlPlayerMaxGet(app))) {
            // Fallen members are excluded before the row's test, since a fallen member could
            // otherwise pass, for example by lacking a flag.
            if (app.btl_chr_hp_write[idx] > 0 && SupChkFlg(app, choice, idx) &&
                can_reach(app, range, actor, idx))
                return {choice.skill, idx};
        }
    }
    return {};
}

bool has_weakening_skill(const std::vector<int>& skills) {
    // Checks only that such a skill is present. `skill_all_up_kouka_tag_chk2` can still return
    // none, if the skill can't be used now or no enemy suits it.
    return std::ranges::any_of(GDAT::stat_skill_tbl, [&](const SupportChoice& choice) {
        return std::ranges::count(skills, choice.skill) > 0;
    });
}

AimedSkill skill_all_up_kouka_tag_chk2(GameLib& app, const std::vector<int>& skills) {
    // Shuffles the rows rather than drawing one, so that a row without a usable skill or a
    // suitable enemy leads on to another, and none is returned only after all have been tried.
    for (const int row : random_slots(app, 0, GDAT::stat_skill_tbl.size())) {
        const SupportChoice choice = GDAT::stat_skill_tbl[row];
        if (!std::ranges::count(skills, choice.skill) || !koudou_ply_chk(app, choice.skill))
            continue;
        // Enemies occupy the slots from `btl_ply_max` up to, but not including, `btl_chr_max`.
        const int first = app.btl_ply_max;
        for (const int idx :
             ordered_targets(app, choice.target_order, first, app.btl_chr_max - first)) {
            if (app.btl_chr_hp_write[idx] > 0 && StatChkFlg(app, choice, idx))
                return {choice.skill, idx};
        }
    }
    return {};
}

}  // namespace seirinki

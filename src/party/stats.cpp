#include "party/stats.h"

#include <algorithm>

#include "data/tables/equipment.h"
#include "data/tables/growth.h"
#include "party/elements.h"
#include "party/equipped_gear.h"
#include "party/item_ids.h"
#include "party/roster.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

using namespace saved;

constexpr int kMaxStat = 9'999, kMaxHp = 99'999;

struct StatParts {
    SavedList level, bonus, gear, passive;
};
constexpr StatParts kStatParts[kStats] = {
    {base_max_hp, bonus_max_hp, gear_max_hp, {}},
    {base_max_ep, bonus_max_ep, gear_max_ep, {}},
    {base_strength, bonus_strength, gear_strength, passive_strength},
    {base_vitality, bonus_vitality, gear_vitality, passive_vitality},
    {base_mind, bonus_mind, gear_mind, passive_mind},
    {base_magic_defence, bonus_magic_defence, gear_magic_defence, passive_magic_defence},
    {base_agility, bonus_agility, gear_agility, passive_agility},
};

/// For each stat, the equipment effect that adds points to it.
constexpr GearEffect kPointEffects[kStats] = {
    GearEffect::hp_points,  GearEffect::ep_points, GearEffect::str_points, GearEffect::none,
    GearEffect::mnd_points, GearEffect::none,      GearEffect::agl_points};

const StatParts& stat_parts(Stat stat) { return kStatParts[static_cast<int>(stat)]; }
int max_stat(Stat stat) { return stat == Stat::max_hp ? kMaxHp : kMaxStat; }

/// Returns a stat without the bonus from equipment.
int stat_without_gear(const GameLib& app, CharacterId character, Stat stat) {
    const StatParts& parts = stat_parts(stat);
    return get(app, parts.level[character]) + get(app, parts.bonus[character]) +
           get(app, parts.passive[character]);
}

int total_stat(const GameLib& app, CharacterId character, Stat stat) {
    return std::min(max_stat(stat), stat_without_gear(app, character, stat) +
                                        get(app, stat_parts(stat).gear[character]));
}

/// Makes sure that small bonuses from equipment and passive skills aren't lost by rounding down.
/// `gain` is the rounded bonus to a stat, `sources` the number of items and skills that add a
/// percentage, and `balance` the sum of all percentages and points. If `balance` is positive,
/// returns at least 1 point for each source. Also does this for a balance of -1, so that the stats
/// in existing saves stay the same.
int LowHoseiGet(int gain, int sources, int balance) {
    return balance > 0 || balance == -1 ? std::max(gain, sources) : gain;
}

/// The bonuses to each stat from equipment and passive skills, in percent and in points, and the
/// number of sources that add a percentage.
struct StatBonuses {
    std::array<int, kStats> percent{}, points{}, sources{};
};

/// Returns the number of equipment slots that have a place of their own in an outfit. In outfits 1
/// and 2, all accessory slots after the first share one place.
int separate_slot_count(int style) {
    constexpr int kWornOutfit = 0;
    return style == kWornOutfit ? kEquipmentSlots : kUsedEquipmentSlots;
}

StatBonuses stat_bonuses(const GameLib& app, CharacterId character, int style) {
    StatBonuses sum;
    for (int slot = 0; slot < separate_slot_count(style); ++slot) {
        const int item = GetNowUseSoubiID(app, character, slot, style);
        if (item < kFirstWeapon || item >= kFirstKeyItem) continue;
        const StatBonus bonus = GDAT::equ_up_stat_tbl[item - kFirstWeapon];
        for (std::size_t i = 0; i < kStats; ++i) {
            sum.percent[i] += bonus[i];
            sum.sources[i] += bonus[i] != 0;
            sum.points[i] += GetSoubiKoukaParam(item, kPointEffects[i]);
        }
    }
    for (const PassiveBonus& passive : passive_bonuses(app, character)) {
        if (!passive.is_percentage) continue;
        sum.percent[static_cast<std::size_t>(passive.stat)] += passive.amount;
        ++sum.sources[static_cast<std::size_t>(passive.stat)];
    }
    for (int& percent : sum.percent) percent = std::max(percent, -100);
    return sum;
}

void clamp_hp_and_ep(GameLib& app, CharacterId character) {
    set(app, hp[character],
        std::min(get(app, hp[character]), total_stat(app, character, Stat::max_hp)));
    set(app, ep[character],
        std::min(get(app, ep[character]), total_stat(app, character, Stat::max_ep)));
}

}  // namespace

int chr_para_get(const GameLib& app, CharacterId character, StatValue value, int style) {
    switch (value) {
        case StatValue::attack:
            return std::min(kMaxStat, total_stat(app, character, Stat::strength) +
                                          get_equ_wep_atk(app, character, GearValue::piece, style));
        case StatValue::defence:
            return std::min(kMaxStat, total_stat(app, character, Stat::vitality) +
                                          get_equ_amr_def(app, character, GearValue::piece, style));
        case StatValue::strength:
            return total_stat(app, character, Stat::strength);
        case StatValue::vitality:
            return total_stat(app, character, Stat::vitality);
        case StatValue::mind:
            return total_stat(app, character, Stat::mind);
        case StatValue::magic_defence:
            return total_stat(app, character, Stat::magic_defence);
        case StatValue::agility:
            return total_stat(app, character, Stat::agility);
        case StatValue::hp:
            return std::min(kMaxHp, get(app, hp[character]));
        case StatValue::ep:
            return std::min(kMaxStat, get(app, ep[character]));
        case StatValue::max_hp:
            return total_stat(app, character, Stat::max_hp);
        case StatValue::max_ep:
            return total_stat(app, character, Stat::max_ep);
    }
    return 0;
}

int lv_base_data_get(Stat stat, CharacterId character, int level) {
    constexpr int kLastTableLevel = 98;  // levels count from 0 here
    const int i = static_cast<int>(stat);
    const int curve = GDAT::stat_tbl[std::min(level, kLastTableLevel)][i];
    // The table has entries for max HP and max EP, and one for all other stats.
    const int gain_per_level = GDAT::chr_lv100_parameter[std::min(i, 2)];
    const int extra = std::max(0, level - kLastTableLevel) * gain_per_level;
    return GDAT::chr_stat_hosei[character][i] + GDAT::lvup_par_tbl[character][i] * curve / 100 +
           extra;
}

int GetNextExp(int level) {
    constexpr int kHighestLevel = 999;
    const int shown_level = level + 1;
    if (shown_level < 99) return GDAT::ply_next_lv[level];
    if (shown_level >= kHighestLevel) return 0;
    // The second table has an entry for each hundred levels. The first one is for 99 to 199.
    const int entry = std::max(0, shown_level / 100 - 1);
    return GDAT::ply_next_lv2[std::min(entry, GDAT::ply_next_lv2.size() - 1)];
}

void lvup_dat_set(GameLib& app, CharacterId character, NextExp next_exp, int style) {
    const int level = get(app, level_index[character]);
    for (int i = 0; i < kStats; ++i) {
        const Stat stat = static_cast<Stat>(i);
        set(app, stat_parts(stat).level[character], lv_base_data_get(stat, character, level));
        // The bonus stays the same, but the new level may raise the stat above its limit.
        constexpr int kNoExtraBonus = 0;
        stat_add_set(app, character, stat, kNoExtraBonus, style);
    }
    set(app, hp[character], total_stat(app, character, Stat::max_hp));

    const int needed = GetNextExp(level);
    if (next_exp == NextExp::set) set(app, experience_needed[character], needed);
    if (next_exp == NextExp::add) add(app, experience_needed[character], needed);
}

void stat_add_set(GameLib& app, CharacterId character, Stat stat, int amount, int style) {
    const StatParts& parts = stat_parts(stat);
    add(app, parts.bonus[character], amount);
    // Lower the part from the level if the stat exceeds its limit.
    const int excess = stat_without_gear(app, character, stat) - max_stat(stat);
    if (excess > 0) add(app, parts.level[character], -excess);
    all_stat_add(app, character, HpUpdate::limit, style);
}

void AllCharaStatusAddSub(GameLib& app, CharacterId character, Stat stat, int amount) {
    if (stat_without_gear(app, character, stat) >= max_stat(stat)) return;
    const int before = total_stat(app, character, stat);
    stat_add_set(app, character, stat, amount);
    const int gained = total_stat(app, character, stat) - before;
    if (stat == Stat::max_hp) add(app, hp[character], gained);
    if (stat == Stat::max_ep) add(app, ep[character], gained);
    clamp_hp_and_ep(app, character);
}

void AllCharaStatusAdd(GameLib& app, Stat stat, int amount) {
    for (int c = 0; c < kCharacters; ++c) AllCharaStatusAddSub(app, c, stat, amount);
}

void all_stat_add(GameLib& app, CharacterId character, HpUpdate hp_update, int style) {
    AceEquSkillPassiveSet(app, character);
    const StatBonuses sum = stat_bonuses(app, character, style);
    for (std::size_t i = 0; i < kStats; ++i) {
        const Stat stat = static_cast<Stat>(i);
        const int base = stat_without_gear(app, character, stat);
        int gear = sum.points[i] + static_cast<int>(std::int64_t{base} * sum.percent[i] / 100);
        gear = LowHoseiGet(gear, sum.sources[i], sum.percent[i] + sum.points[i]);
        set(app, kStatParts[i].gear[character], std::min(gear, max_stat(stat) - base));
    }
    if (hp_update == HpUpdate::limit) clamp_hp_and_ep(app, character);
}

void CharaResetHPMP(GameLib& app, CharacterId character) {
    set(app, hp[character], total_stat(app, character, Stat::max_hp));
    clamp_hp_and_ep(app, character);  // the maximum EP may have become lower
}

std::array<int, 9> GetCharaStatus(const GameLib& app, CharacterId character, int style) {
    using enum StatValue;
    std::array<int, 9> values{};
    // In battle, the mind stat also protects against energy skills, so it is used as magic defence.
    std::ranges::transform(
        std::array{max_hp, max_ep, attack, defence, strength, vitality, mind, mind, agility},
        values.begin(),
        [&](StatValue value) { return chr_para_get(app, character, value, style); });
    return values;
}

}  // namespace seirinki

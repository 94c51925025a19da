#include "party/stats.h"

#include <algorithm>

#include "data/tables/equipment.h"
#include "data/tables/growth.h"
#include "party/elements.h"
#include "party/item_ids.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

using namespace place;

constexpr int kCap = 9'999, kHpCap = 99'999;

struct Parts {
    PlaceList level, bonus, gear, passive;
};
constexpr Parts kParts[kStats] = {
    {base_max_hp, bonus_max_hp, gear_max_hp, {}},
    {base_max_ep, bonus_max_ep, gear_max_ep, {}},
    {base_strength, bonus_strength, gear_strength, passive_strength},
    {base_vitality, bonus_vitality, gear_vitality, passive_vitality},
    {base_mind, bonus_mind, gear_mind, passive_mind},
    {base_magic_defence, bonus_magic_defence, gear_magic_defence, passive_magic_defence},
    {base_agility, bonus_agility, gear_agility, passive_agility},
};

/// For each stat, the equipment effect that adds points to it.
constexpr WornEffect kFlatEffects[kStats] = {
    WornEffect::hp_points,  WornEffect::ep_points, WornEffect::str_points, WornEffect::none,
    WornEffect::mnd_points, WornEffect::none,      WornEffect::agl_points};

const Parts& parts_of(Stat stat) { return kParts[static_cast<int>(stat)]; }
int cap_of(Stat stat) { return stat == Stat::max_hp ? kHpCap : kCap; }

/// Returns a stat without the bonus from equipment.
int bare(const GameLib& app, CharacterNo character, Stat stat) {
    const Parts& parts = parts_of(stat);
    return get(app, parts.level[character]) + get(app, parts.bonus[character]) +
           get(app, parts.passive[character]);
}

int whole(const GameLib& app, CharacterNo character, Stat stat) {
    return std::min(cap_of(stat),
                    bare(app, character, stat) + get(app, parts_of(stat).gear[character]));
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
struct Additions {
    std::array<int, kStats> percent{}, flat{}, sources{};
};

Additions additions_of(const GameLib& app, CharacterNo character, int style) {
    Additions sum;
    // In outfits 1 and 2 (`style`), all accessory slots after the first share one place, so count
    // it only once.
    const int slots = style == 0 ? kWearSlots : kWornSlots;
    for (int slot = 0; slot < slots; ++slot) {
        const int item = GetNowUseSoubiID(app, character, slot, style);
        if (item < kFirstWeapon || item >= kFirstKeyItem) continue;
        const StatBonus bonus = GDAT::equ_up_stat_tbl[item - kFirstWeapon];
        for (std::size_t i = 0; i < kStats; ++i) {
            sum.percent[i] += bonus[i];
            sum.sources[i] += bonus[i] != 0;
            sum.flat[i] += GetSoubiKoukaParam(item, kFlatEffects[i]);
        }
    }
    for (const PassiveBonus& passive : passive_bonuses(app, character)) {
        if (!passive.percent) continue;
        sum.percent[static_cast<std::size_t>(passive.stat)] += passive.amount;
        ++sum.sources[static_cast<std::size_t>(passive.stat)];
    }
    for (int& percent : sum.percent) percent = std::max(percent, -100);
    return sum;
}

void keep_within_limits(GameLib& app, CharacterNo character) {
    set(app, hp[character], std::min(get(app, hp[character]), whole(app, character, Stat::max_hp)));
    set(app, ep[character], std::min(get(app, ep[character]), whole(app, character, Stat::max_ep)));
}

}  // namespace

int chr_para_get(const GameLib& app, CharacterNo character, StatValue value, int style) {
    switch (value) {
        case StatValue::attack:
            return std::min(kCap, whole(app, character, Stat::strength) +
                                      get_equ_wep_atk(app, character, Worth::piece, style));
        case StatValue::defence:
            return std::min(kCap, whole(app, character, Stat::vitality) +
                                      get_equ_amr_def(app, character, Worth::piece, style));
        case StatValue::strength:
            return whole(app, character, Stat::strength);
        case StatValue::vitality:
            return whole(app, character, Stat::vitality);
        case StatValue::mind:
            return whole(app, character, Stat::mind);
        case StatValue::magic_defence:
            return whole(app, character, Stat::magic_defence);
        case StatValue::agility:
            return whole(app, character, Stat::agility);
        case StatValue::hp:
            return std::min(kHpCap, get(app, hp[character]));
        case StatValue::ep:
            return std::min(kCap, get(app, ep[character]));
        case StatValue::max_hp:
            return whole(app, character, Stat::max_hp);
        case StatValue::max_ep:
            return whole(app, character, Stat::max_ep);
    }
    return 0;
}

int lv_base_data_get(Stat stat, CharacterNo character, int level) {
    constexpr int kTableEnd = 98;
    const int i = static_cast<int>(stat);
    const int curve = GDAT::stat_tbl[std::min(level, kTableEnd)][i];
    const int beyond = std::max(0, level - kTableEnd) * GDAT::chr_lv100_parameter[std::min(i, 2)];
    return GDAT::chr_stat_hosei[character][i] + GDAT::lvup_par_tbl[character][i] * curve / 100 +
           beyond;
}

int GetNextExp(int level) {
    if (level <= 97) return GDAT::ply_next_lv[level];
    if (level > 997) return 0;
    return GDAT::ply_next_lv2[std::min((level - 99) / 100, GDAT::ply_next_lv2.size() - 1)];
}

void lvup_dat_set(GameLib& app, CharacterNo character, NextExp next_exp, int style) {
    const int level = get(app, level_index[character]);
    for (int i = 0; i < kStats; ++i) {
        const Stat stat = static_cast<Stat>(i);
        set(app, parts_of(stat).level[character], lv_base_data_get(stat, character, level));
        stat_add_set(app, character, stat, 0, style);
    }
    set(app, hp[character], whole(app, character, Stat::max_hp));

    const int next = GetNextExp(level);
    if (next_exp == NextExp::set) set(app, experience_needed[character], next);
    if (next_exp == NextExp::add) add(app, experience_needed[character], next);
}

void stat_add_set(GameLib& app, CharacterNo character, Stat stat, int amount, int style) {
    const Parts& parts = parts_of(stat);
    add(app, parts.bonus[character], amount);
    const int over = bare(app, character, stat) - cap_of(stat);
    if (over > 0) add(app, parts.level[character], -over);
    all_stat_add(app, character, false, style);
}

void AllCharaStatusAddSub(GameLib& app, CharacterNo character, Stat stat, int amount) {
    if (bare(app, character, stat) >= cap_of(stat)) return;
    const int before = whole(app, character, stat);
    stat_add_set(app, character, stat, amount);
    const int gained = whole(app, character, stat) - before;
    if (stat == Stat::max_hp) add(app, hp[character], gained);
    if (stat == Stat::max_ep) add(app, ep[character], gained);
    keep_within_limits(app, character);
}

void AllCharaStatusAdd(GameLib& app, Stat stat, int amount) {
    for (int c = 0; c < kCharacters; ++c) AllCharaStatusAddSub(app, c, stat, amount);
}

void all_stat_add(GameLib& app, CharacterNo character, bool preview, int style) {
    AceEquSkillPassiveSet(app, character);
    const Additions sum = additions_of(app, character, style);
    for (std::size_t i = 0; i < kStats; ++i) {
        const Stat stat = static_cast<Stat>(i);
        const int own = bare(app, character, stat);
        int gear = sum.flat[i] + static_cast<int>(std::int64_t{own} * sum.percent[i] / 100);
        gear = LowHoseiGet(gear, sum.sources[i], sum.percent[i] + sum.flat[i]);
        set(app, kParts[i].gear[character], std::min(gear, cap_of(stat) - own));
    }
    if (!preview) keep_within_limits(app, character);
}

void CharaResetHPMP(GameLib& app, CharacterNo character) {
    set(app, hp[character], whole(app, character, Stat::max_hp));
    keep_within_limits(app, character);
}

std::array<int, 9> GetCharaStatus(const GameLib& app, CharacterNo character, int style) {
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

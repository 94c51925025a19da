#include "balance/fighter.h"

#include <algorithm>

#include "data/tables/enemies.h"
#include "data/tables/equipment.h"
#include "data/tables/growth.h"

namespace seirinki::balance {
namespace {

constexpr int kFirstArmour = 197;

enum Stat { max_hp, max_ep, str, vit, mnd, mdef, agl };

int base_stat(int character, Stat stat, int level) {
    const int row = std::min(level, 99) - 1;
    const int rate = GDAT::lvup_par_tbl[character][stat];
    int value = GDAT::chr_stat_hosei[character][stat] + rate * GDAT::stat_tbl[row][stat] / 100;
    const int levels_above_99 = std::max(level - 99, 0);
    // This table only has columns for HP, EP and one for all other stats.
    const int gain_per_level = GDAT::chr_lv100_parameter[std::min(stat, str)];
    return value + levels_above_99 * gain_per_level;
}

/// Returns the attack of a character's weapon of this tier. Some characters have no weapons of the
/// lowest tiers, so they get their first one instead.
int weapon_attack(int character, int tier) {
    struct Weapons {
        int first, last;  // rows of `wep_str_tbl`
    };
    constexpr Weapons kWeapons[] = {{0, 22}, {23, 45}, {46, 68}, {69, 90}, {91, 110}, {111, 130}};
    constexpr int kLastTier = 22;
    const auto [first, last] = kWeapons[character];
    const int tiers_below_last = kLastTier - tier;
    return GDAT::wep_str_tbl[std::max(first, last - tiers_below_last)];
}

/// Returns how many times players have typically forged their gear by this level.
int typical_forge_count(int level) { return std::min(level / 8, 99); }

}  // namespace

Fighter make_member(int character, int level, const Gear& gear) {
    Fighter member;
    member.id = character;
    member.level = level;
    member.hp = member.max_hp = base_stat(character, max_hp, level);
    member.ep = member.max_ep = base_stat(character, max_ep, level);
    member.atk = base_stat(character, str, level) + weapon_attack(character, gear.weapon_tier) +
                 typical_forge_count(level);
    member.def = base_stat(character, vit, level) + GDAT::amr_def_tbl[gear.armour - kFirstArmour] +
                 typical_forge_count(level);
    member.mnd = base_stat(character, mnd, level);
    member.mdef = base_stat(character, mdef, level);
    member.agl = base_stat(character, agl, level);
    return member;
}

int potion_for_level(int level) {
    // Items 0 to 4 are HP potions, from weak to strong.
    if (level < 15) return 0;
    if (level < 38) return 1;
    return level < 130 ? 2 : 4;
}

int stat_at_level(int percent, int level, enemy_stat::Column stat) {
    const int last = GDAT::emy_stat_tbl.size() - 1;
    int value = GDAT::emy_stat_tbl[std::min(level, last)][stat];
    if (level > last) value += static_cast<int>(GDAT::emy_lv100_parameter[stat] * (level - last));
    return static_cast<int>(static_cast<long long>(percent) * value / 100);
}

Fighter make_monster(int monster, const EnemyStats& stats) {
    Fighter enemy;
    enemy.id = monster;
    enemy.is_enemy = true;
    const int level = enemy.level = GDAT::monster_dat_tbl2[monster].level;
    const bool is_metal = stats.def == -1;  // its HP don't depend on its level
    enemy.hp = enemy.max_hp = is_metal ? stats.hp : stat_at_level(stats.hp, level, enemy_stat::hp);
    enemy.atk = stat_at_level(stats.atk, level, enemy_stat::atk);
    enemy.def = is_metal ? -1 : stat_at_level(stats.def, level, enemy_stat::def);
    enemy.mnd = stat_at_level(stats.mnd, level, enemy_stat::mnd);
    enemy.mdef = stat_at_level(stats.mdef, level, enemy_stat::mdef);
    enemy.agl = stat_at_level(stats.agl, level, enemy_stat::agl);
    return enemy;
}

}  // namespace seirinki::balance

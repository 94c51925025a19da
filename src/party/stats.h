#pragma once

#include <array>

#include "common/number_types.h"

// The characters' stats, including HP and EP. Each stat is the sum of four parts: the value for the
// character's level, permanent bonuses from items and scripts, worn equipment, and passive skills.

namespace seirinki {
struct GameLib;

/// The stats that rise with the level. Other names in the code: MP for EP, MND or INT for mind, AGL
/// or SPD for agility.
enum class Stat : int { max_hp, max_ep, strength, vitality, mind, magic_defence, agility };
inline constexpr int kStats = 7;

/// The values that `chr_para_get` returns, capped at 9,999, or at 99,999 for HP.
enum class StatValue : int {
    attack,   ///< strength and weapon
    defence,  ///< vitality and armour
    strength,
    vitality,
    mind,
    magic_defence,
    agility,
    hp,
    ep,
    max_hp,
    max_ep,
};
int chr_para_get(const GameLib& app, CharacterId character, StatValue value, int style = 0);

/// Returns the part of a stat that comes from the level. `level` is counted from 0.
int lv_base_data_get(Stat stat, CharacterId character, int level);
/// Returns the experience needed to get from `level` (counted from 0) to the next one, or 0 at the
/// highest level.
int GetNextExp(int level);

/// What `lvup_dat_set` does with the experience that the character still needs: `add` the amount
/// for the new level, `keep` the old value, or `set` it to the amount for the new level.
enum class NextExp { add, keep, set };
/// Sets a character's stats to the values for its level and restores its HP.
void lvup_dat_set(GameLib& app, CharacterId character, NextExp next_exp, int style = 0);

/// Adds `amount` (which may be negative) to the permanent bonus of a stat.
void stat_add_set(GameLib& app, CharacterId character, Stat stat, int amount, int style = 0);
/// Like `stat_add_set`, but does nothing if the stat is already at its limit. If max HP or max EP
/// rises, the current HP or EP rises by the same amount.
void AllCharaStatusAddSub(GameLib& app, CharacterId character, Stat stat, int amount);
/// Calls `AllCharaStatusAddSub` for all six characters.
void AllCharaStatusAdd(GameLib& app, Stat stat, int amount);

/// Whether the current HP and EP are lowered if they exceed their new limits, or kept.
enum class HpUpdate { limit, keep };
/// Recalculates the parts of the stats that come from equipment and passive skills. Call after
/// changing a character's equipment, passive skills or element ranks.
void all_stat_add(GameLib& app, CharacterId character, HpUpdate hp_update = HpUpdate::limit,
                  int style = 0);

/// Restores a character's HP and lowers EP to its limit if necessary. Called after equipping the
/// strongest gear and after enhancing gear.
void CharaResetHPMP(GameLib& app, CharacterId character);

/// Returns the stats with which a character starts a battle, in this order: max HP, max EP, attack,
/// defence, strength, vitality, mind, magic defence, agility.
std::array<int, 9> GetCharaStatus(const GameLib& app, CharacterId character, int style = 0);

}  // namespace seirinki

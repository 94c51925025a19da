#pragma once

#include <array>

#include "common/numbers.h"

// Stats of the characters, with their HP and EP. Each stat is a sum of four parts: from the level,
// from items and scripts, from worn gear, and from passive skills.

namespace seirinki {
struct GameLib;

/// The stats that a level raises. EP are also called MP, mind MND or INT, agility AGL or SPD.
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
int chr_para_get(const GameLib& app, CharacterNo character, StatValue value, int style = 0);

/// The part of a stat that the level gives; `level` counts from 0.
int lv_base_data_get(Stat stat, CharacterNo character, int level);
/// Experience needed from this level (counted from 0) to the next; 0 at the last one.
int GetNextExp(int level);

/// What happens to the experience still needed when a level is applied.
enum class NextExp { add, keep, set };
/// Gives a character the stats of its level, and full HP.
void lvup_dat_set(GameLib& app, CharacterNo character, NextExp next_exp, int style = 0);

/// Raises (or lowers) the part of a stat that items and scripts give.
void stat_add_set(GameLib& app, CharacterNo character, Stat stat, int amount, int style = 0);
/// Raises a stat as `stat_add_set` does, unless it is already at its limit. When max HP or max EP
/// rise, the character's HP or EP rise by as much.
void AllCharaStatusAddSub(GameLib& app, CharacterNo character, Stat stat, int amount);
/// Raises a stat of all six characters in this way.
void AllCharaStatusAdd(GameLib& app, Stat stat, int amount);

/// Recalculates what worn gear and passive skills add to the stats, as is needed whenever one of
/// them, a rank or a ring has changed. HP and EP are cut to their new limits, unless this is only a
/// preview.
void all_stat_add(GameLib& app, CharacterNo character, bool preview = false, int style = 0);

/// Restores a character's full HP after the best gear was put on or some was forged. EP are only
/// cut to their limit.
void CharaResetHPMP(GameLib& app, CharacterNo character);

/// The stats with which a character begins a battle: max HP, max EP, attack, defence, strength,
/// vitality, mind, magic defence, agility.
std::array<int, 9> GetCharaStatus(const GameLib& app, CharacterNo character, int style = 0);

}  // namespace seirinki

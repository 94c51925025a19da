#pragma once

#include <array>

#include "common/numbers.h"

// Strength and points of the characters. Each stat is a sum of four parts: from the level, from
// items and scripts, from worn gear, and from passive skills.

namespace seirinki {
struct GameLib;

/// The stats that a level raises. EP are also called MP, mind MND or INT, agility AGL or SPD.
enum class Stat : int { max_hp, max_ep, strength, vitality, mind, magic_defence, agility };
inline constexpr int kStats = 7;

/// What `chr_para_get` can tell, capped at 9,999, or at 99,999 for HP.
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
/// Experience from this level (from 0) to the next; 0 at the last one.
int GetNextExp(int level);

/// What happens to the experience still needed when a level is applied.
enum class NextExp { add, keep, set };
/// Gives a character the stats of its level, and full HP.
void lvup_dat_set(GameLib& app, CharacterNo character, NextExp next_exp, int style = 0);

/// Raises (or lowers) the part of a stat that items and scripts give.
void stat_add_set(GameLib& app, CharacterNo character, Stat stat, int amount, int style = 0);
/// The same for good, unless the stat is full; HP and EP rise along.
void AllCharaStatusAddSub(GameLib& app, CharacterNo character, Stat stat, int amount);
/// For all six.
void AllCharaStatusAdd(GameLib& app, Stat stat, int amount);

/// Works out anew what worn gear and passive skills add, as is needed whenever one of them, a rank
/// or a ring has changed. HP and EP stay within their new limits, unless this is only a preview.
void all_stat_add(GameLib& app, CharacterNo character, bool preview = false, int style = 0);

/// Full HP for whoever got the best gear or forged some; EP stay within their limit.
void CharaResetHPMP(GameLib& app, CharacterNo character);

/// Max HP, max EP, attack, defence, strength, vitality, mind, magic defence, agility: as a fight
/// begins with them.
std::array<int, 9> GetCharaStatus(const GameLib& app, CharacterNo character, int style = 0);

}  // namespace seirinki

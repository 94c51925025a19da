#pragma once

#include <string>

#include "common/number_types.h"
#include "data/tables/difficulty.h"
#include "data/tables/gear_effects.h"

// The battlers: everyone who takes part in a battle, in fifteen slots. Slots 0 to 5 are the party,
// 6 to 14 the enemies. Party members fill the first slots of the party; the remaining ones are
// empty, or contain companions that a skill has called.
//
// A battle has 27 areas: 0 to 17 belong to the party (three rows of six, front row first), 18 to 26
// to the enemies (three rows of three).

namespace seirinki {
struct GameLib;

inline constexpr int kBattlers = 15, kPartyBattlers = 6, kEnemyBattlers = 9;
inline constexpr int kPartyAreas = 18, kEnemyAreas = 9, kAreas = kPartyAreas + kEnemyAreas;
inline constexpr int kFirstEnemyArea = kPartyAreas;
inline constexpr int kPartyColumns = 6, kEnemyColumns = 3, kAreaRows = 3;

enum class BattleSide { party, enemies };

/// Monster groups with special rules: the last battle of the story, and the practice battle.
inline constexpr int kFinalBattleGroup = 175, kPracticeGroup = 999;

/// Whether this is the practice battle, whose enemy takes little damage and can't be defeated.
bool is_practice_battle(const GameLib& app);
/// Whether the party is so much stronger that it wins the battle immediately.
bool is_instant_win(const GameLib& app);

constexpr bool is_battler(BattlerIndex idx) { return idx >= 0 && idx < kBattlers; }

/// Returns how many party members take part in the battle, not counting companions.
int BtlPlayerMaxGet(const GameLib& app);
/// Whether a battler is a party member, as opposed to a companion or an enemy.
bool IsBtlPlayer(const GameLib& app, BattlerIndex idx);
bool IsBtlEnemy(const GameLib& app, BattlerIndex idx);
/// Whether a slot belongs to the party's side. This includes companions and empty slots.
bool IsBtlChr(const GameLib& app, BattlerIndex idx);
bool is_summoned(const GameLib& app, BattlerIndex idx);

/// Returns the battler whose turn it is: the first one in the action queue.
BattlerIndex acting_battler(const GameLib& app);
bool IsBtlActiveChr(const GameLib& app, BattlerIndex idx);
bool IsBtlChrActionTurn(const GameLib& app);
bool IsBtlEmyActionTurn(const GameLib& app);

/// Returns the battler that stands in an area, or -1 for none. A large enemy is only found in its
/// first area.
BattlerIndex BtlAreaChrGet(const GameLib& app, BattleArea area);
/// Return the row in which a battler stands (`row::front`, ...), and its column, counted from 0.
int battler_row(const GameLib& app, BattlerIndex idx);
int battler_column(const GameLib& app, BattlerIndex idx);
/// Returns the displayed name of a battler. The name of an isolated member is empty, unless
/// `include_isolated` is true.
std::string BtlChrNameGet(const GameLib& app, BattlerIndex idx, bool include_isolated = false);

/// Returns `percent` percent of an amount of HP.
int BtlHpCalc(int hp, int percent);
/// Returns `percent` percent of a value, or 1 if that would be 0.
int nonzero_percent_of(int value, int percent);

/// Whether a battler can act now: alive, facing the enemy, and in control of itself.
bool BtlCanActChk(const GameLib& app, BattlerIndex idx);

/// Whether a battler is the party member with this character number.
bool BtlChrChk(const GameLib& app, BattlerIndex idx, CharacterId character);
/// Whether the skill being prepared calls a companion.
bool IsBtlShoukanAction(const GameLib& app);
/// Whether all six members are alive.
bool BtlChrLivingCountMaxChk(const GameLib& app);
/// Returns the party slot of the first member whose equipment has this effect, or -1.
PartySlot SoubiChrIdxGet(const GameLib& app, GearEffect effect);
/// `btl_chr_death_turn` counts how long each enemy has been defeated. The counters only increase
/// when certain monsters get a turn. Returns whether `monster` is one of these.
bool IsBtlEmyDeathCounterAdd(int monster);
void BtlRevivalTargetMarkDelete(GameLib& app);  ///< not called yet

// Not called yet: all functions below.

/// Returns the area of a character, or -1 if it isn't in the party.
BattleArea BtlChrAreaGet(const GameLib& app, CharacterId character);
/// Returns how many battlers of a side can act.
int CanActGet(const GameLib& app, BattleSide side);
/// Whether a called companion is alive.
bool IsShoukanChk(const GameLib& app);
/// Returns 1 plus the difference between `scale` and the battler's own scale on this axis.
float BtlEmyScaleOfsGet(const GameLib& app, BattlerIndex idx, float scale, int axis);
/// Whether the party is fighting an arena battle of this rank. Ranks are numbered across all cups,
/// three per cup.
bool IsThisTougijyouRank(const GameLib& app, int rank);

}  // namespace seirinki

#pragma once

#include <string>

#include "common/numbers.h"
#include "data/tables/worn_effects.h"

// The battlers: everybody who takes part in a battle, in fifteen slots. 0 to 5 are the party, 6 to
// 14 the enemies. The members of the party come first; the slots behind them stay empty, or hold
// companions that a skill has called.
//
// A battle has 27 areas: 0 to 17 belong to the party (three rows of six, front row first), 18 to 26
// to the enemies (three rows of three).

namespace seirinki {
struct GameLib;

inline constexpr int kBattlers = 15, kPartyBattlers = 6, kEnemyBattlers = 9;
inline constexpr int kPartyAreas = 18, kEnemyAreas = 9, kAreas = kPartyAreas + kEnemyAreas;
inline constexpr int kPartyColumns = 6, kEnemyColumns = 3, kAreaRows = 3;

/// Monster groups with special rules: the last battle of the story, and the practice battle.
inline constexpr int kLastBattle = 175, kPractice = 999;

inline constexpr int kHard = 2, kVeryHard = 3;  ///< `place::difficulty`

/// Whether this is the practice battle, whose enemy takes little damage and never falls.
bool is_practice(const GameLib& app);
/// Whether the party is so much stronger that it wins the battle at once.
bool is_won_at_once(const GameLib& app);

constexpr bool is_battler(BattlerNo idx) { return idx >= 0 && idx < kBattlers; }

/// How many party members take part in the battle, companions not counted.
int BtlPlayerMaxGet(const GameLib& app);
/// Whether a battler is a party member, not a companion or an enemy.
bool IsBtlPlayer(const GameLib& app, BattlerNo idx);
bool IsBtlEnemy(const GameLib& app, BattlerNo idx);
/// Whether a slot belongs to the party's side: a member, a companion or an empty place.
bool IsBtlChr(const GameLib& app, BattlerNo idx);
bool is_summoned(const GameLib& app, BattlerNo idx);

/// The battler whose turn it is: the head of the action queue.
BattlerNo acting_battler(const GameLib& app);
bool IsBtlActiveChr(const GameLib& app, BattlerNo idx);
bool IsBtlChrActionTurn(const GameLib& app);
bool IsBtlEmyActionTurn(const GameLib& app);

/// The battler that stands in an area, -1 for none. A large enemy stands in its first area only.
BattlerNo BtlAreaChrGet(const GameLib& app, AreaNo area);
/// The displayed name of a battler. It is empty for isolated members unless `even_isolated`.
std::string BtlChrNameGet(const GameLib& app, BattlerNo idx, bool even_isolated);

/// `percent` percent of an amount of HP.
int BtlHpCalc(int hp, int percent);
/// `percent` percent of a value, but 1 where that would be 0.
int some_of(int value, int percent);

/// Whether a battler can act now: alive, facing the enemy, and in control of itself.
bool BtlCanActChk(const GameLib& app, BattlerNo idx);

/// Whether a battler is the party member with this character number.
bool BtlChrChk(const GameLib& app, BattlerNo idx, CharacterNo character);
/// Whether the skill being prepared calls a companion.
bool IsBtlShoukanAction(const GameLib& app);
/// Whether all six members live.
bool BtlChrLivingCountMaxChk(const GameLib& app);
/// The first party slot whose gear has this effect, or -1.
SlotNo SoubiChrIdxGet(const GameLib& app, WornEffect effect);
/// Whether each turn of this monster adds one to the turns counted for fallen enemies.
bool IsBtlEmyDeathCounterAdd(int monster);
void BtlRevivalTargetMarkDelete(GameLib& app);  ///< nobody calls it yet

// Nobody calls these yet; each says what it is for.

/// The area of a character, -1 when it isn't in the party.
AreaNo BtlChrAreaGet(const GameLib& app, CharacterNo character);
/// How many battlers of a side can act: `side` is 0 for the party, 1 for the enemies.
int CanActGet(const GameLib& app, int side);
/// Whether a companion that was called is alive.
bool IsShoukanChk(const GameLib& app);
/// A model's scale relative to the battler's own size: 1 when both are equal.
float BtlEmyScaleOfsGet(const GameLib& app, BattlerNo idx, float scale, int axis);
/// Whether the party fights an arena battle of this rank; ranks count on from cup to cup, three
/// each.
bool IsThisTougijyouRank(const GameLib& app, int rank);

}  // namespace seirinki

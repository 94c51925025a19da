#pragma once

#include <string>

#include "common/numbers.h"
#include "data/tables/worn_effects.h"

// Who fights. Fifteen slots: 0 to 5 the party, 6 to 14 the enemies. The members of the party come
// first; the places behind them stay empty, or hold companions that were called.
//
// A battle has 27 areas: 0 to 17 belong to the party (three rows of six, front row first), 18 to 26
// to the enemies (three rows of three).

namespace seirinki {
struct GameLib;

inline constexpr int kBattlers = 15, kPartyBattlers = 6, kEnemyBattlers = 9;
inline constexpr int kPartyAreas = 18, kEnemyAreas = 9, kAreas = kPartyAreas + kEnemyAreas;
inline constexpr int kPartyColumns = 6, kEnemyColumns = 3, kAreaRows = 3;

/// Monster groups with rules of their own: the last battle of the story, and the one to practise.
inline constexpr int kLastBattle = 175, kPractice = 999;

inline constexpr int kHard = 2, kVeryHard = 3;  ///< `place::difficulty`

/// The practice battle: its enemy takes little and never falls.
bool is_practice(const GameLib& app);
/// The party is so strong that the battle is won at once.
bool is_won_at_once(const GameLib& app);

constexpr bool is_battler(BattlerNo idx) { return idx >= 0 && idx < kBattlers; }

/// Party members in this battle, companions not counted.
int BtlPlayerMaxGet(const GameLib& app);
/// A party member.
bool IsBtlPlayer(const GameLib& app, BattlerNo idx);
bool IsBtlEnemy(const GameLib& app, BattlerNo idx);
/// On the party's side: a member, a companion or an empty place.
bool IsBtlChr(const GameLib& app, BattlerNo idx);
bool is_summoned(const GameLib& app, BattlerNo idx);

/// Whoever acts: the head of the action queue.
BattlerNo acting_battler(const GameLib& app);
bool IsBtlActiveChr(const GameLib& app, BattlerNo idx);
bool IsBtlChrActionTurn(const GameLib& app);
bool IsBtlEmyActionTurn(const GameLib& app);

/// Who stands in an area, -1 for nobody. A large enemy stands in its first area only.
BattlerNo BtlAreaChrGet(const GameLib& app, AreaNo area);
/// What a battler is called. Isolated members lose their name unless `even_isolated`.
std::string BtlChrNameGet(const GameLib& app, BattlerNo idx, bool even_isolated);

/// So many percent of some HP.
int BtlHpCalc(int hp, int percent);
/// So many percent of a value, and always something.
int some_of(int value, int percent);

/// Able to act now: standing, facing the enemy, and in control of itself.
bool BtlCanActChk(const GameLib& app, BattlerNo idx);

/// Whether this member is that character.
bool BtlChrChk(const GameLib& app, BattlerNo idx, CharacterNo character);
/// Whether the skill being prepared calls a companion.
bool IsBtlShoukanAction(const GameLib& app);
/// Whether all six members live.
bool BtlChrLivingCountMaxChk(const GameLib& app);
/// The first party slot that wears an equipment effect, or -1.
SlotNo SoubiChrIdxGet(const GameLib& app, WornEffect effect);
/// Whether the fallen count another turn whenever this monster acts.
bool IsBtlEmyDeathCounterAdd(int monster);
void BtlRevivalTargetMarkDelete(GameLib& app);  ///< nobody calls it yet

// Nobody calls these yet; each says what it is for.

/// The area of a character, -1 when it isn't in the party.
AreaNo BtlChrAreaGet(const GameLib& app, CharacterNo character);
/// How many can act: 0 of the party, 1 of the enemies.
int CanActGet(const GameLib& app, int side);
/// Whether a companion that was called is alive.
bool IsShoukanChk(const GameLib& app);
/// A model's scale as seen from the battler's own size.
float BtlEmyScaleOfsGet(const GameLib& app, BattlerNo idx, float scale, int axis);
/// Whether this rank of the arena is being fought.
bool IsThisTougijyouRank(const GameLib& app, int rank);

}  // namespace seirinki

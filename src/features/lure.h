#pragma once

#include <vector>

namespace seirinki {
struct GameLib;

// The magic statues (魔寄せ). At a statue, the player sets how often monsters attack around it, or
// calls some at once: for three battles in a row, or, for star stones, for one battle against rare
// monsters.

/// The number under which the game saves the level and the gauge of the statue whose area the party
/// is in.
int GetMayoseIdx(const GameLib& app);
/// The levels to choose from: 0 no monsters, 1 half as many as usual, 2 usual, 3 double, 4 triple.
/// 0 and 4 are there once the gauge is full.
std::vector<int> GetMayoseLvTbl(const GameLib& app);
int GetMayoseLv(const GameLib& app);
void SetMayoseLv(GameLib& app, int level);
/// Fills the gauge at the first visit, unless the statue is a `@small-lure`. True when this call
/// has filled it.
bool IsMayoseGaugeOpen(GameLib& app);

/// Which monsters to call: rare ones, which give much experience, or some that live here.
enum class Lured { rare, nearby };
/// Whether the party has enough star stones to call them.
bool IsMayoseBattleOK(const GameLib& app, Lured who);
/// Chooses the monsters; the event then starts the battle with `@battle 300`.
void MayoseBattleSet(GameLib& app, Lured who);
/// Takes the price of a battle against rare monsters, and stores it together with what the battle
/// has brought. Called once after each battle; after a defeat or an escape it takes nothing.
void pay_for_lure(GameLib& app);

}  // namespace seirinki

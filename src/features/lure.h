#pragma once

#include <vector>

namespace seirinki {
struct GameLib;

// The call of the magic statues (魔寄せ): how many monsters meet the party around a statue, and
// three battles in a row for whoever calls them.

/// The statue's area under the party.
int GetMayoseIdx(const GameLib& app);
/// Levels 0 none, 1 half, 2 usual, 3 double, 4 triple; the outer ones once the gauge is full.
std::vector<int> GetMayoseLvTbl(const GameLib& app);
int GetMayoseLv(const GameLib& app);
void SetMayoseLv(GameLib& app, int level);
/// Fills the gauge at the first visit; true when it has just been filled.
bool IsMayoseGaugeOpen(GameLib& app);

/// Chooses which of the monsters that live here come; the event goes on with `@battle 300`.
void MayoseBattleSet(GameLib& app);

}  // namespace seirinki

#pragma once

#include <vector>

namespace seirinki {
struct GameLib;

// The call of the magic statues (魔寄せ): how many monsters meet the party around a statue, three
// battles in a row for whoever calls them, and one against rare monsters for star stones.

/// The statue's area under the party.
int GetMayoseIdx(const GameLib& app);
/// Levels 0 none, 1 half, 2 usual, 3 double, 4 triple; the outer ones once the gauge is full.
std::vector<int> GetMayoseLvTbl(const GameLib& app);
int GetMayoseLv(const GameLib& app);
void SetMayoseLv(GameLib& app, int level);
/// Fills the gauge at the first visit, where the statue isn't a `@small-lure`; true when it has
/// just been filled.
bool IsMayoseGaugeOpen(GameLib& app);

/// Who comes: rare monsters, which teach much, or some that live here.
enum class Lured { rare, nearby };
/// Whether there are enough stones for them.
bool IsMayoseBattleOK(const GameLib& app, Lured who);
/// Chooses them; the event goes on with `@battle 300`.
void MayoseBattleSet(GameLib& app, Lured who);
/// Takes the price of rare monsters, and stores it together with what they have brought. Once after
/// each battle: whoever lost or ran from it pays nothing.
void pay_for_lure(GameLib& app);

}  // namespace seirinki

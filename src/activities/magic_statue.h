#pragma once

#include <vector>

namespace seirinki {
struct GameLib;

// Magic statues (魔寄せ). At a statue, the player can change how often monsters attack in the area
// around it. The player can also call monsters immediately: for three battles in a row, or, for
// star stones, for one battle against rare monsters.

/// Returns the index of the statue for the party's area in `saved::lure_encounter_rate` and
/// `saved::lure_gauge`.
int GetMayoseIdx(const GameLib& app);
/// Returns the available encounter rates: 0 = no monsters, 1 = half, 2 = normal, 3 = double, 4 =
/// triple. The rates 0 and 4 are available only once the gauge is full.
std::vector<int> GetMayoseLvTbl(const GameLib& app);
int GetMayoseLv(const GameLib& app);
void SetMayoseLv(GameLib& app, int level);
/// Fills the gauge on the first visit, unless the statue is a `@small-lure`. Returns true if this
/// call has filled the gauge.
bool IsMayoseGaugeOpen(GameLib& app);

/// The monsters to call: rare ones, which give a lot of experience, or some that live nearby.
enum class LureKind { rare, nearby };
/// Whether the party has enough star stones to call these monsters.
bool IsMayoseBattleOK(const GameLib& app, LureKind kind);
/// Selects the monsters. The event script then starts the battle with `@battle 300`.
void MayoseBattleSet(GameLib& app, LureKind kind);
/// Takes the price of a battle against rare monsters, and saves it together with the rewards of the
/// battle. Call once after each battle. After a defeat or an escape, the battle is free.
void pay_for_lure(GameLib& app);

}  // namespace seirinki

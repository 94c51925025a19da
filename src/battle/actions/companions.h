#pragma once

#include "state/place.h"

namespace seirinki {
struct GameLib;

// Companions: little helpers that a skill calls. A companion takes an empty place on its master's
// side, has a percentage of the master's values, and acts by itself. The table `hitogataStatusTbl`
// has the eight kinds.

/// The companion that the party has been lent for its next battle, as its kind + 1; 0: none.
/// Scripts set this byte.
inline constexpr Place lent_companion = place::save_byte(6599);

/// Shows companions that were called in earlier battles of a chain in this battle, too.
void companions_go_along(GameLib& app);
/// Adds the lent companion to the party if a place is free. The loan ends with this battle, unless
/// the battle is won at once.
void companion_comes_on_loan(GameLib& app);
/// Calls the companions of the chosen skill, one or four.
void BtlHitogataShoukan(GameLib& app);
/// The skill that a companion uses in all its turns; -1 if it strikes instead, or if the battler
/// isn't a companion.
int companion_skill(const GameLib& app, int idx);
/// If it is a companion's turn: prepares the skill that its kind uses, and aims it.
void BtlHitogataSkillSet(GameLib& app);

}  // namespace seirinki

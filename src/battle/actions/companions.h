#pragma once

#include "state/place.h"

namespace seirinki {
struct GameLib;

// Companions: little helpers that a skill calls. They take an empty place beside their master, are
// as strong as it to some percent, and act by themselves. Their eight kinds stand in
// `hitogataStatusTbl`.

/// The kind and one that somebody has lent the party for its next battle; 0: none. Scripts write
/// it.
inline constexpr Place lent_companion = place::save_byte(6599);

/// Whoever was called in one battle of a chain is seen in the next one, too.
void companions_go_along(GameLib& app);
/// Has the lent one come, if a place is free, and the loan end with this battle. One that is won at
/// once doesn't count.
void companion_comes_on_loan(GameLib& app);
/// Calls whom the chosen skill calls, one or four.
void BtlHitogataShoukan(GameLib& app);
/// The skill that a companion uses in all its turns; -1: it strikes, or is none.
int companion_skill(const GameLib& app, int idx);
/// A companion whose turn it is prepares the skill that its kind knows.
void BtlHitogataSkillSet(GameLib& app);

}  // namespace seirinki

#pragma once

#include "state/saved_value.h"

namespace seirinki {
struct GameLib;

// Companions are small helpers summoned by a skill. A companion takes a free area on its summoner's
// side, has a percentage of the summoner's stats, and acts on its own. The eight kinds are defined
// in `hitogataStatusTbl`.

/// Columns of `hitogataStatusTbl`.
namespace companion_column {
enum : int { element, hp_percent, atk, def, mnd, mdef, agl, own_skill, height, uses_skill };
}

/// A skill that summons four companions at once. Battlers can't learn it; other skills and
/// equipment use it.
inline constexpr int kFourCompanionsSkill = 999;

/// The companion that is lent to the party for its next battle: its kind + 1, or 0 for none. Set by
/// scripts.
inline constexpr SavedValue lent_companion = saved::save_byte(6599);

/// Shows the companions that were summoned in earlier battles of the same series (see
/// flow/battle_series.h).
void show_earlier_companions(GameLib& app);
/// Adds the lent companion to the party if there is a free area, and ends the loan. Does nothing if
/// the party is so strong that it wins the battle immediately, so that the companion is still
/// available for the next one.
void add_lent_companion(GameLib& app);
/// Summons the companions of the chosen skill (one or four).
void BtlHitogataShoukan(GameLib& app);
/// Returns the skill that a companion uses every turn, or -1 if it uses normal attacks or the
/// battler isn't a companion.
int companion_skill(const GameLib& app, int idx);
/// Selects the skill and target of the acting battler if it is a companion.
void BtlHitogataSkillSet(GameLib& app);

}  // namespace seirinki

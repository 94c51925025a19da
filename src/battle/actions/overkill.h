#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// This file is about two amounts that are counted during a battle:
// - overkill, which is damage beyond an enemy's HP and earns rewards
// - the healing that a party member has received. Some skills and equipment convert it into damage.

/// Adds a queued HP change of an enemy to the damage that the enemy takes this turn.
void BtlTotalDamageSet(GameLib& app, int idx, std::int64_t amount);
/// Counts a hit as overkill if the damage queued so far reduces the enemy's HP to 0. The actor's
/// equipment may restore EP for it.
void BtlOverKillChk(GameLib& app, int idx, int kind);

/// Whether a battler can't die.
bool BtlNonDeathChk(const GameLib& app, int idx);

/// Why a battler keeps 1 HP after a loss that is at least as high as its HP.
enum class SurvivalReason {
    none,           ///< the battler doesn't survive
    harmless_loss,  ///< this kind of loss never kills
    protection,     ///< the battler can't die, or covers all its allies
    one_time_gear,  ///< equipment that works once per battle
};
/// `is_cover_unused` is whether covering all allies hasn't saved a battler in this battle yet.
SurvivalReason survival_reason(const GameLib& app, int idx, int damage_kind, bool is_cover_unused);

/// Adds to the amount of healing that a party member has received. Some skills and equipment
/// convert it into damage.
void SetOverHealDamUpValue(GameLib& app, int idx, std::int64_t healing);
/// Returns the additional damage that a battler's equipment makes of the healing that the battler
/// has received. The stored healing is used up at the end of the action.
std::int64_t use_received_healing(GameLib& app, int idx);
/// Restores `percent` of a battler's maximum HP and EP. Used by equipment that heals.
void BtlSoubiKoukaHealSet(GameLib& app, int idx, int percent, int wait);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// The most HP that a member can have who wears equipment with `WornEffect::frail`.
inline constexpr int kFrailHp = 4;

/// Revives a fallen battler with `percent` of its maximum HP, or with `fixed` HP if `percent` is 0.
/// Returns the HP that it has now.
int BtlRevivalSet(GameLib& app, int idx, int percent, int fixed);

/// The sum of the actor's bonuses to healing, in percent.
int BtlHealPowUpValue(GameLib& app, int actor);
/// HP that a healing skill restores.
int heal_hp_damage_get(const GameLib& app, int skill, int actor, int target);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// The maximum HP of a party member whose equipment has `GearEffect::frailty`.
inline constexpr int kFrailMaxHp = 4;

/// Revives a dead battler with `percent` of its maximum HP, or with `fixed_hp` HP if `percent` is
/// 0. Returns its new HP.
int BtlRevivalSet(GameLib& app, int idx, int percent, int fixed_hp = 0);

/// Returns the sum of the actor's healing bonuses, in percent.
int BtlHealPowUpValue(GameLib& app, int actor);
/// Returns the HP that a healing skill restores.
int heal_hp_damage_get(const GameLib& app, int skill, int actor, int target);

}  // namespace seirinki

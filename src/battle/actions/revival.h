#pragma once

namespace seirinki {
struct GameLib;

/// Worn things may keep their wearer at so few HP (`WornEffect::frail`).
inline constexpr int kFrailHp = 4;

/// Brings a fallen battler back with so many percent of its HP, or with `fixed` HP when `percent`
/// is 0. The result is the HP it has.
int BtlRevivalSet(GameLib& app, int idx, int percent, int fixed);

/// What raises the healing of whoever acts, in percent.
int BtlHealPowUpValue(GameLib& app, int actor);
/// HP that a healing skill restores.
int heal_hp_damage_get(const GameLib& app, int skill, int actor, int target);

}  // namespace seirinki

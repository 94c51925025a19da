#pragma once

// Lasting boosts from the secret room. All save slots share them.

namespace seirinki {
struct GameLib;

/// Boosts by their number.
enum class Cheat : int {
    physical_damage,
    energy_damage,
    experience,
    skill_points,
    gold,
    drops,
    rare_drops,
    weapon_bag,
    armour_bag,
    found_gear,
    refill,
    stats,
};

/// What a boost adds now, in its own unit; 0 while it is switched off.
int CheatValueGet(const GameLib& app, Cheat cheat);

}  // namespace seirinki

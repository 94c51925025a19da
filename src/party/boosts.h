#pragma once

namespace seirinki {
struct GameLib;

// Lasting boosts, which the secret room sells (`features/secret_room.h`).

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

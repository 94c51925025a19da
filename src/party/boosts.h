#pragma once

namespace seirinki {
struct GameLib;

// Permanent boosts that the player buys in the secret room (`activities/secret_room.h`).

/// Boost ids.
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
    stat_items,  ///< regular gifts of items that raise a stat
};

/// Returns the current bonus of a boost, or 0 while it is switched off. The unit depends on the
/// boost.
int CheatValueGet(const GameLib& app, Cheat cheat);

}  // namespace seirinki

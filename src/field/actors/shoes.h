#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// How equipment, and shoes that the story unlocks, affect walking and encounters.

/// Whether the party has received shoes to change into at this point of the story.
bool can_change_shoes(const GameLib& app);
/// Returns the short name of the shoes that the party wears.
std::string_view equipped_shoes_name(const GameLib& app);

/// Whether running is switched on. It makes the party faster on foot and in the ship, but not in
/// the airship.
bool IsDashShoesOn(const GameLib& app);
/// Return whether the party's equipment or shoes prevent all encounters, or every other one.
bool IsKyozetuShoesOn(GameLib& app);
bool IsKyozetuShoesHalfOn(const GameLib& app);
/// Whether the party's equipment or shoes attract encounters. Loading a save switches such shoes
/// off.
bool IsYobiyoseShoesOn(GameLib& app);

}  // namespace seirinki

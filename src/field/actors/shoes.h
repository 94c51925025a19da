#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// How equipment, and shoes that the story unlocks, affect walking and encounters.

/// Whether the party has received shoes to change into at this point of the story.
bool has_shoes(const GameLib& app);
/// Returns the short name of the shoes that the party wears.
std::string_view worn_shoes(const GameLib& app);

/// Whether the party runs when it is on foot. This has no effect in the airship.
bool IsDashShoesOn(const GameLib& app);
/// Whether there are no encounters, or only half as many as usual.
bool IsKyozetuShoesOn(GameLib& app);
bool IsKyozetuShoesHalfOn(const GameLib& app);
/// Whether the party attracts encounters. Loading a save ends this.
bool IsYobiyoseShoesOn(GameLib& app);

}  // namespace seirinki

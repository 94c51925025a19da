#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// How the party's equipment, and shoes that the story unlocks, change walking and encounters.

/// Whether the party has got shoes to change into, in the course of the story.
bool has_shoes(const GameLib& app);
/// The short name of the shoes that the party wears.
std::string_view worn_shoes(const GameLib& app);

/// Whether the party runs when it is on foot; in the airship this makes no difference.
bool IsDashShoesOn(const GameLib& app);
/// Whether there are no encounters, or only half as many.
bool IsKyozetuShoesOn(GameLib& app);
bool IsKyozetuShoesHalfOn(const GameLib& app);
/// Whether the party attracts encounters. Loading a game ends that.
bool IsYobiyoseShoesOn(GameLib& app);

}  // namespace seirinki

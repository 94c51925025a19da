#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// Aids for walking, from what the party wears or from a setting that the story unlocks.

/// Somebody of the story has given the party shoes to change.
bool has_shoes(const GameLib& app);
/// What the party has on its feet, in a word.
std::string_view worn_shoes(const GameLib& app);

/// Runs on foot; in the airship it makes no difference.
bool IsDashShoesOn(const GameLib& app);
/// No encounters; and half as many.
bool IsKyozetuShoesOn(GameLib& app);
bool IsKyozetuShoesHalfOn(const GameLib& app);
/// Calls encounters. Loading a game ends it.
bool IsYobiyoseShoesOn(GameLib& app);

}  // namespace seirinki

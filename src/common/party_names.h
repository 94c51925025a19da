#pragma once

#include <string>

#include "state/save_map.h"
#include "state/types.h"

namespace seirinki {
struct SavedGame;

/// The girl from the laboratory has just got her name, in quest 29.
inline constexpr Place erne_named = place::save_byte(541);

/// What the party is called in a game: as the player wants it, else by the names that the story has
/// for them. The seventh belongs to a phantom.
Array<std::string, 8> names_in(const SavedGame& game);

}  // namespace seirinki

#pragma once

#include <string>

#include "state/types.h"

namespace seirinki {
struct SavedGame;

/// What the party is called in a game: as the player wants it, else by the names that the story has
/// for them. The seventh belongs to a phantom.
Array<std::string, 8> names_in(const SavedGame& game);

}  // namespace seirinki

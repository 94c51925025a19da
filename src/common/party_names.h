#pragma once

#include <string>

#include "state/types.h"

namespace seirinki {
struct SavedGame;

/// What the party is called in a game: as the player wants it, else by the names that the story has
/// for them. The seventh belongs to a phantom.
Array<std::string, 8> names_in(const SavedGame& game);

/// What the story calls somebody of the party as far as it has come.
std::string name_in_story(const SavedGame& game, int character);

}  // namespace seirinki

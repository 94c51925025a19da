#pragma once

#include <string>

#include "state/types.h"

namespace seirinki {
struct SavedGame;

/// Returns the names of the party in a saved game: those that the player has given, for all others
/// the names from the story. Entry 6 is a phantom.
Array<std::string, 8> names_in(const SavedGame& game);

/// Returns a character's name in the story, as far as the story has come in this game.
std::string name_in_story(const SavedGame& game, int character);

}  // namespace seirinki

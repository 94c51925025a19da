#pragma once

#include <string>

#include "state/types.h"

namespace seirinki {
struct SavedGame;

/// Returns the names of the party in a save: the names chosen by the player, or else the names from
/// the story. Entry 6 is the name of a phantom, who isn't a party member.
Array<std::string, 8> party_names(const SavedGame& game);

/// Returns a character's name at the current point of the story.
std::string story_name(const SavedGame& game, int character);

}  // namespace seirinki

#pragma once

#include <string>
#include <string_view>

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// The name of a character on the field or in the party. The player can change those of the party.
std::string get_chr_name(const GameLib& app, CharacterNo character);

/// Renames a member of the party. Returns false and changes nothing unless the name has one to five
/// characters.
bool set_chr_name(GameLib& app, CharacterNo character, std::string_view name);
/// Reads the names of the party from the game that was begun or loaded.
void read_names(GameLib& app);

/// Replaces "%P0" to "%P7" in a text by the names of the party. Right behind a digit, "%" is a
/// percent sign.
std::string get_pname_chg(const GameLib& app, std::string_view text);
/// Replaces "%P0" to "%P7" by the names in a save slot, as `save_item_make` has listed them.
std::string get_sav_pname_chg(const GameLib& app, std::string_view text, int slot);

}  // namespace seirinki

#pragma once

#include <string>
#include <string_view>

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

/// Returns the name of a party member or of any other character. The player can rename party
/// members.
std::string get_chr_name(const GameLib& app, CharacterId character);

/// Renames a member of the party. Returns false and changes nothing unless the name has one to five
/// characters.
bool set_chr_name(GameLib& app, CharacterId character, std::string_view name);
/// Loads the names of the party members from the current game. Call after starting or loading a
/// game.
void load_party_names(GameLib& app);

/// Replaces "%P0" to "%P7" in a text with the names of the party members. A "%" directly after a
/// digit is a percent sign and stays.
std::string get_pname_chg(const GameLib& app, std::string_view text);
/// Like `get_pname_chg`, but uses the names in a save slot. `save_item_make` has to read them
/// first.
std::string get_sav_pname_chg(const GameLib& app, std::string_view text, int slot);

}  // namespace seirinki

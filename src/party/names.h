#pragma once

#include <string>
#include <string_view>

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// The name of a character on the field or in the party; the party's can be changed.
std::string get_chr_name(const GameLib& app, CharacterNo character);

/// Gives a member of the party another name; false, and nothing is changed, when it has not one to
/// five characters.
bool set_chr_name(GameLib& app, CharacterNo character, std::string_view name);
/// The names of the game that was begun or loaded.
void read_names(GameLib& app);

/// A text with the party's names in the place of "%P0" to "%P7". Right behind a digit, "%" is a
/// percent sign.
std::string get_pname_chg(const GameLib& app, std::string_view text);
/// The same with the names of a save slot, as `save_item_make` has listed them.
std::string get_sav_pname_chg(const GameLib& app, std::string_view text, int slot);

}  // namespace seirinki

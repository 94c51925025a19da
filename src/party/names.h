#pragma once

#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

/// The name of a character on the field or in the party; the party's can be changed.
std::string get_chr_name(const GameLib& app, int character);

/// A text with the party's names in the place of "%P0" to "%P7". Right behind a digit, "%" is a
/// percent sign.
std::string get_pname_chg(const GameLib& app, std::string_view text);

}  // namespace seirinki

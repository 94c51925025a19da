#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// The texts of event scripts are in Shift-JIS. All other texts are in UTF-8.

namespace seirinki {
struct GameLib;

/// Reads the code table: pairs of hexadecimal numbers, a Shift-JIS code and its character.
void sjis_tbl_set(GameLib& app, std::string_view table);

/// Returns the text in `length` bytes from `start` as UTF-8. A character that starts within these
/// bytes is read completely. Codes that are missing from the table are skipped.
std::string sjis_to_unicode(const GameLib& app, std::span<const std::int8_t> bytes, int start,
                            int length);

}  // namespace seirinki

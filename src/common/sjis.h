#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Event scripts keep their texts in Shift-JIS; everything else is UTF-8.

namespace seirinki {
struct GameLib;

/// Reads the code table: pairs of hexadecimal numbers, a Shift-JIS code and its character.
void sjis_tbl_set(GameLib& app, std::string_view table);

/// Returns the text in `length` bytes from `start` as UTF-8. A character that begins within these
/// bytes is taken whole; codes missing from the table are left out.
std::string sjis_to_unicode(const GameLib& app, std::span<const std::int8_t> bytes, int start,
                            int length);

}  // namespace seirinki

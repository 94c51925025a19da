/*
 * Converts Shift-JIS bytes to UTF-8 with a lookup table that has one entry for each 16-bit code.
 * `sjis_tbl_set` builds the table from text, and while the table is empty, `sjis_to_unicode`
 * returns an empty text.
 */
#include "common/sjis.h"

#include <algorithm>
#include <charconv>

#include "common/text.h"
#include "runtime/text/utf8.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr std::size_t kCodeCount = 0x10000;

/// Removes the next hexadecimal number from the table and returns it, or -1 at the end.
int take_number(std::string_view& table) {
    constexpr std::string_view kWhitespace = "\t\n\r";
    table.remove_prefix(std::min(table.find_first_not_of(kWhitespace), table.size()));
    if (table.starts_with("0x")) table.remove_prefix(2);
    const std::size_t end = std::min(table.find_first_of(kWhitespace), table.size());
    int number = -1;
    // `from_chars` leaves `number` unchanged if it finds no digits, so the end of the table and an
    // unreadable entry both give -1, which ends the loop in `sjis_tbl_set`.
    std::from_chars(table.data(), table.data() + end, number, 16);
    table.remove_prefix(end);
    return number;
}

// ASCII and half-width katakana take one byte. Any other byte is the first of two.
bool is_single_byte(int byte) { return byte < 0x80 || (byte >= 0xA0 && byte <= 0xDF); }

}  // namespace

void sjis_tbl_set(GameLib& app, std::string_view table) {
    auto& characters = app.sys->uni;
    characters.assign(kCodeCount, 0);
    for (;;) {
        const int code = take_number(table);
        const int character = take_number(table);
        if (code < 0 || character < 0) return;
        const std::size_t valid_code = code % kCodeCount;  // the table may be corrupted
        characters[valid_code] = static_cast<char16_t>(character);
    }
}

std::string sjis_to_unicode(const GameLib& app, std::span<const std::int8_t> bytes, int start,
                            int length) {
    std::string text;
    const auto& characters = app.sys->uni;
    if (characters.empty() || start < 0) return text;
    const int size = static_cast<int>(bytes.size());
    const auto byte = [&](int at) { return static_cast<std::uint8_t>(bytes[at]); };

    // `length` may be so large that `start + length` would overflow.
    const int end = length < size - start ? start + length : size;
    for (int at = start; at < end; ++at) {
        std::size_t code = byte(at);
        if (!is_single_byte(static_cast<int>(code))) {
            // The second byte may lie beyond `end`, but not beyond the data. A first byte without
            // a second is dropped.
            if (++at >= size) break;
            // For example, 0x82 and 0xA0 become 0x82A0.
            code = code << 8 | byte(at);
        }
        if (characters[code]) append(text, char32_t{characters[code]});
    }
    return text;
}

}  // namespace seirinki

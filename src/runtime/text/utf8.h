#pragma once

#include <string>
#include <string_view>

namespace rt {

/// Returns the number of bytes of the character that starts with this byte.
inline std::size_t character_length(unsigned char first) {
    if (first < 0x80) return 1;
    if (first >> 5 == 0b110) return 2;
    return first >> 4 == 0b1110 ? 3 : 4;
}

/// Removes the next character from a UTF-8 text and returns it. Returns U+FFFD for each invalid
/// byte.
inline char32_t next_character(std::string_view& text) {
    if (text.empty()) return 0;
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byte(0);
    const std::size_t length = character_length(first);
    bool valid = first < 0x80 || (first >= 0xc2 && first < 0xf5 && text.size() >= length);
    char32_t character = length == 1 ? first : first & (0xffu >> (length + 1));
    for (std::size_t i = 1; valid && i < length; ++i) {
        valid = byte(i) >> 6 == 0b10;
        character = character << 6 | (byte(i) & 0x3fu);
    }
    // Characters encoded in more bytes than needed, and surrogates (halves of UTF-16 pairs), are
    // invalid.
    if (length == 3 && (character < 0x800 || character >> 11 == 0x1b)) valid = false;
    if (length == 4 && (character < 0x10000 || character > 0x10ffff)) valid = false;
    text.remove_prefix(valid ? length : 1);
    return valid ? character : U'\ufffd';
}

/// Returns how many bytes follow the first byte of this character.
inline int continuation_count_of(char32_t c) {
    if (c < 0x80) return 0;
    if (c < 0x800) return 1;
    return c < 0x10000 ? 2 : 3;
}

inline void append_character(std::string& text, char32_t c) {
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    const int continuation_count = continuation_count_of(c);
    constexpr char32_t kFirst[] = {0, 0xc0, 0xe0, 0xf0};
    add(kFirst[continuation_count] | c >> (6 * continuation_count));
    for (int left = continuation_count - 1; left >= 0; --left) add(0x80 | (c >> (6 * left) & 0x3f));
}

inline std::u32string to_utf32(std::string_view text) {
    std::u32string characters;
    while (!text.empty()) characters += next_character(text);
    return characters;
}

inline std::string to_utf8(std::u32string_view characters) {
    std::string text;
    for (const char32_t character : characters) append_character(text, character);
    return text;
}

}  // namespace rt

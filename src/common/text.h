#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

// Functions that build texts. All texts are UTF-8. `append` adds to an existing text, so that a
// text which is built anew in every frame needs no new memory.

namespace seirinki {

void append(std::string& text, std::string_view more);
void append(std::string& text, char32_t character);
void append(std::string& text, int number);

/// Replaces every `old` in the text by `now`. Occurrences don't overlap, and `now` isn't searched
/// again.
void replace(std::string& text, std::string_view old, std::string_view now);

/// Fills in numbered placeholders: `Format("{0}{1}.bin", {"data", "07"})`. A width after a comma
/// (`{0,5}`) pads the value with spaces in front, a negative width behind; anything after a colon
/// is ignored.
std::string Format(std::string_view format, std::initializer_list<std::string_view> values);

/// A number, padded with zeros in front to `digits` characters.
std::string ZeroFill(int value, int digits);

/// A number in full-width digits; a minus stays half-width.
std::string full_width(int value);

/// A number in the forms that scripts ask for. With `width` 0 it stays as it is. With 1 to 9 it has
/// exactly so many digits, or one fewer behind a minus. From 10 on, it stands behind `width` % 10 +
/// 1 spaces; a negative number is left out, and only `width` % 10 spaces remain.
std::string NumKeta(int number, int width);

/// The text without its full stops.
std::string PeriodDelete(std::string_view text);

/// Splits a text at its line breaks.
std::vector<std::string> lines_of(std::string_view text);

/// Number of characters.
int length_of(std::string_view text);

// Nobody calls these yet; each says what it is for.

/// Pads a text with spaces in front to `width` characters; from 10 on, with spaces behind it to
/// `width` % 10 characters.
std::string StrKeta(std::string_view text, int width);

}  // namespace seirinki

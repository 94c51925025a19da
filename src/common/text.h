#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

// Functions that build texts. All texts are UTF-8. `append` adds to an existing text, so that a
// text that is rebuilt in every frame needs no new memory.

namespace seirinki {

void append(std::string& text, std::string_view more);
void append(std::string& text, char32_t character);
void append(std::string& text, int number);

/// Replaces every `old` in the text with `replacement`. Occurrences don't overlap, and
/// `replacement` isn't searched again.
void replace(std::string& text, std::string_view old, std::string_view replacement);

/// Fills in numbered placeholders: `Format("{0}{1}.bin", {"data", "07"})`. A width after a comma
/// (`{0,5}`) pads the value with leading spaces, a negative width with trailing spaces. Anything
/// after a colon is ignored.
std::string Format(std::string_view format, std::initializer_list<std::string_view> values);

/// Returns a number, padded with leading zeros to `digits` characters.
std::string ZeroFill(int value, int digits);

/// Returns a number in full-width digits. A minus sign stays half-width.
std::string full_width(int value);

/// Returns a number in one of the formats that scripts use:
/// - `width` 0: the number as it is
/// - `width` 1 to 9: exactly this number of digits, or one fewer after a minus sign
/// - `width` 10 or more: `width` % 10 + 1 spaces and then the number. If the number is negative,
///   only `width` % 10 spaces.
std::string NumKeta(int number, int width);

/// Returns the text without its full stops.
std::string PeriodDelete(std::string_view text);

/// Splits a text at its line breaks.
std::vector<std::string> split_lines(std::string_view text);

/// Returns the number of characters.
int text_length(std::string_view text);

// Not called yet: the function below.

/// Pads a text to `width` characters with leading spaces. From 10 on, pads it to `width` % 10
/// characters with trailing spaces.
std::string StrKeta(std::string_view text, int width);

}  // namespace seirinki

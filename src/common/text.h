#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

// Building texts. All texts are UTF-8. The builders add to a text that its owner keeps, so that
// texts made anew in every frame need no new memory.

namespace seirinki {

void append(std::string& text, std::string_view more);
void append(std::string& text, char32_t character);
void append(std::string& text, int number);

/// Puts `now` wherever `old` stands. Occurrences don't overlap, and `now` isn't searched again.
void replace(std::string& text, std::string_view old, std::string_view now);

/// Fills in numbered places: `Format("{0}{1}.bin", {"data", "07"})`. A width after a comma pads
/// with spaces, in front or, below 0, behind; what follows a colon means nothing here.
std::string Format(std::string_view format, std::initializer_list<std::string_view> values);

/// A number with zeros in front, up to so many characters.
std::string ZeroFill(int value, int digits);

/// A number in full-width digits, with a plain minus.
std::string full_width(int value);

/// A number as scripts ask for it. `width` 0: as it is; 1 to 9: exactly so many digits, or one
/// fewer behind a minus; from 10: behind `width` % 10 + 1 spaces.
std::string NumKeta(int number, int width);

/// The text without its full stops.
std::string PeriodDelete(std::string_view text);

/// What stands between line breaks.
std::vector<std::string> lines_of(std::string_view text);

/// Number of characters.
int length_of(std::string_view text);

// Nobody calls these yet; each says what it is for.

/// A text padded with spaces to `width` characters; from 10, to `width` % 10 and behind it.
std::string StrKeta(std::string_view text, int width);

}  // namespace seirinki

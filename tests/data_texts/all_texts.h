#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace seirinki {

/// A line that the player can read, and how many full-width characters its place on the screen
/// holds.
struct ShownLine {
    std::string where;
    std::string_view text;
    double width;
};

/// Every text of every table.
std::vector<ShownLine> all_texts();

/// Full-width characters that a text takes; kana and signs of half width count a half.
double width_of(std::string_view text);

/// A number in the full-width digits of the game's texts.
std::string wide(int number);

/// The code points of a UTF-8 text.
std::vector<char32_t> code_points(std::string_view text);

}  // namespace seirinki

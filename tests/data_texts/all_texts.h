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

}  // namespace seirinki

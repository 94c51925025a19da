#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace seirinki {

/// A line of text that the player can see, and the number of full-width characters that fit into
/// its place on the screen.
struct DisplayedLine {
    std::string source;
    std::string_view text;
    double max_width;
};

/// Returns every text of every table.
std::vector<DisplayedLine> all_texts();

}  // namespace seirinki

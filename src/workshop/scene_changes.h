#pragma once

#include <filesystem>

namespace seirinki {

/// Tells which pages of a play look different in two folders of `film_scenes`, and puts them side
/// by side on sheets in a third, called after the play; none when nothing does.
void compare_scenes(const std::filesystem::path& before, const std::filesystem::path& now,
                    const std::filesystem::path& sheets);

}  // namespace seirinki

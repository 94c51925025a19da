#pragma once

#include <filesystem>

namespace seirinki {

/// Lists the pages of a play that look different in two folders written by `film_scenes`, and puts
/// them side by side on sheets in a third folder, named after the play; no sheets if nothing
/// differs.
void compare_scenes(const std::filesystem::path& before, const std::filesystem::path& now,
                    const std::filesystem::path& sheets);

}  // namespace seirinki

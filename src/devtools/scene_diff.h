#pragma once

#include <filesystem>

namespace seirinki {

/// Compares two folders written by `film_scenes` and lists the pages that look different. Writes
/// them side by side to contact sheets in the folder `sheets`, named after the play. Writes no
/// sheets if nothing differs.
void compare_scenes(const std::filesystem::path& before, const std::filesystem::path& now,
                    const std::filesystem::path& sheets);

}  // namespace seirinki

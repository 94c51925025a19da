#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "workshop/program.h"

namespace seirinki {

/// Leaves every page and silence of `options.play` in the folder `000 way` of `options.scenes`, and
/// in others beside it what follows the answers that the play doesn't give, called after the
/// question's number, its words and the answer. What looks different from `options.before` is told
/// as `compare_scenes` does. The result is the program's: 0 when the play holds.
int film_scenes(ProgramOptions options);

/// A page of a scene as it was left: the picture's file, and what was said.
struct ScenePage {
    std::filesystem::path picture;
    std::string words;  ///< empty in a silence
};
std::vector<ScenePage> read_scene(const std::filesystem::path& folder);

}  // namespace seirinki

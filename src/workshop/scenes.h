#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "workshop/program.h"

namespace seirinki {

/// Plays `options.play` and saves a picture of every page and silence in the folder `000 way` of
/// `options.scenes`. What follows the answers that the play doesn't give goes into other folders
/// beside it, named after the question's number, its words and the answer. Reports what looks
/// different from `options.before`, as `compare_scenes` does. Returns the program's exit code: 0 if
/// the play worked.
int film_scenes(ProgramOptions options);

/// A saved page of a scene: its picture file, and what was said.
struct ScenePage {
    std::filesystem::path picture;
    std::string words;  ///< empty for a silence
};
std::vector<ScenePage> read_scene(const std::filesystem::path& folder);

}  // namespace seirinki

#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "devtools/command_line.h"

namespace seirinki {

/// Runs the play file `options.play_file` and saves a picture of every page of dialogue, and of
/// longer stretches without dialogue, in the folder `000 way` of `options.scene_folder`. Also plays
/// the scenes that follow the answers that the play doesn't give; each gets a folder of its own,
/// named after the question's number, its text and the answer. If `options.previous_scenes` is set,
/// reports the differences from that folder with `compare_scenes`. Returns the program's exit code:
/// 0 if the play succeeded.
int film_scenes(ProgramOptions options);

/// A saved page of a scene: its picture file and its dialogue.
struct ScenePage {
    std::filesystem::path screenshot;
    std::string text;  ///< empty if nobody speaks
};
std::vector<ScenePage> read_scene(const std::filesystem::path& folder);

}  // namespace seirinki

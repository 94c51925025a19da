#pragma once

#include <filesystem>
#include <iosfwd>
#include <string>
#include <vector>

namespace rt {
class Machine;
}

namespace seirinki {

class PlayGame;
class PlayNames;

/// One line of a play file, split at its spaces.
struct PlayStep {
    int line = 0;
    std::vector<std::string> words;
};

/// Reads a play file: one step a line, `#` starts a remark. Throws std::runtime_error that names
/// the line and says what is wrong when a step is unknown or lacks something.
std::vector<PlayStep> read_play_script(const std::filesystem::path& file);

/// The options that stand behind "# with" in a play file: they say how its game begins.
std::vector<std::string> play_begins(const std::filesystem::path& file);

/// The steps of a play file, with the steps of all files that it plays or follows in their place.
std::vector<PlayStep> read_whole_play(const std::filesystem::path& file);

/// Runs one step, for callers that choose their steps on the way. Throws like `play_script`.
void play_step(const PlayStep& step, rt::Machine& machine, const PlayNames& names,
               std::ostream& out, PlayGame& game);

/// Plays a file on a machine that runs the game, and returns the game's exit code. Printed values
/// go to `out`. Throws std::runtime_error that names the line and says why when a step fails. Steps
/// that walk, talk, fight and go through menus need `game`; `pictures` is the folder for the
/// pictures of `see`.
int play_script(const std::filesystem::path& file, rt::Machine& machine, const PlayNames& names,
                std::ostream& out, PlayGame* game = nullptr,
                const std::filesystem::path& pictures = {});

/// All known steps, one a line, for `--help`.
std::string play_script_help();

}  // namespace seirinki

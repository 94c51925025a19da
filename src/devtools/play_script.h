#pragma once

#include <filesystem>
#include <iosfwd>
#include <string>
#include <vector>

namespace rt {
class Machine;
}

namespace seirinki {

class AutoPlayer;
class GameValues;

/// One line of a play file, split at the spaces.
struct PlayStep {
    int line = 0;
    std::vector<std::string> words;
};

/// Reads a play file, which has one step per line; `#` starts a comment. If a step is unknown or
/// lacks an argument, throws std::runtime_error with the line number and the reason.
std::vector<PlayStep> read_play_script(const std::filesystem::path& file);

/// Returns the options after "# with" in a play file, which set the starting point of its game.
std::vector<std::string> read_start_options(const std::filesystem::path& file);

/// Returns the steps of a play file, with its `play` and `follow` steps replaced by the steps of
/// those files.
std::vector<PlayStep> read_expanded_play(const std::filesystem::path& file);

/// Runs a single step, for callers that choose the next step while the game runs. Throws like
/// `run_play_script`.
void run_play_step(const PlayStep& step, rt::Machine& machine, const GameValues& values,
                   std::ostream& out, AutoPlayer& player);

/// Runs a play file on a machine that is running the game, and returns the game's exit code.
/// Printed values are written to `out`. If a step fails, throws std::runtime_error with the line
/// number and the reason. Steps that walk, talk, fight or use menus need `player`.
/// `screenshot_folder` is the folder for the pictures of the `see` step.
int run_play_script(const std::filesystem::path& file, rt::Machine& machine,
                    const GameValues& values, std::ostream& out, AutoPlayer* player = nullptr,
                    const std::filesystem::path& screenshot_folder = {});

/// Returns a list of all steps, one per line, for `--help`.
std::string play_script_help();

}  // namespace seirinki

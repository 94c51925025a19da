#pragma once

#include <filesystem>
#include <iosfwd>
#include <optional>
#include <string>
#include <vector>

#include "devtools/start_point.h"

namespace rt {
class Machine;
}

namespace seirinki {

class AutoPlayer;
class GameValues;

/// One line of a play file, such as "go 25 33".
struct PlayStep {
    int line = 0;                        ///< line number in the file
    std::string name;                    ///< the first word
    std::vector<std::string> arguments;  ///< the other words

    std::string text() const;  ///< the whole line
};
PlayStep parse_play_step(const std::string& text);

/// Reads a play file, which has one step per line; `#` starts a comment. If a step is unknown or
/// lacks an argument, throws std::runtime_error with the line number and the reason.
std::vector<PlayStep> read_play_script(const std::filesystem::path& file);

/// Returns the options after "# with" in a play file, which set the starting point of its game.
std::vector<std::string> read_start_options(const std::filesystem::path& file);

/// Returns the starting point defined by `read_start_options`, or none if they define none.
std::optional<StartPoint> read_start_point(const std::filesystem::path& file);

/// Returns the steps of a play file, with its `play` and `follow` steps replaced by the steps of
/// those files.
std::vector<PlayStep> read_expanded_play(const std::filesystem::path& file);

/// Whether the story has reached the end of a play file, or is already past it. `last_step` is the
/// file's last step, which waits for a value of the story that never decreases.
bool is_play_finished(const PlayStep& last_step, const GameValues& values);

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

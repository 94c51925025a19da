#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "devtools/start_point.h"

namespace seirinki {

struct ProgramOptions {
    bool headless = false;  ///< no window, no sound device, no real time
    bool fullscreen = false;
    bool careless = false;      ///< see `AutoPlayer::test_side_actions`
    bool clumsy = false;        ///< see `MenuNavigator::simulates_mistakes`
    bool guided = false;        ///< prints the goal shown in the menu before every step
    int random_play_count = 0;  ///< how many times `RandomPlayer` runs the play file
    int width = 1136;
    int height = 640;
    bool has_size = false;            ///< the size was given on the command line
    std::filesystem::path assets;     ///< baked files
    std::filesystem::path storage;    ///< saved games and settings
    std::filesystem::path play_file;  ///< play file to run
    std::string device = "keys";      ///< input device for a play: finger, keys, pad or mixed
    std::filesystem::path screenshot_folder;  ///< folder for the pictures that a play takes
    std::filesystem::path sheet_folder;       ///< folder of pictures to put on a contact sheet
    std::filesystem::path input_recording;    ///< file to record input events to
    std::filesystem::path input_replay;       ///< file with recorded input events to play back
    std::optional<int> slow_frame_ms;         ///< reports frames longer than this many ms
    std::optional<std::uint32_t> seed;        ///< seed for the random numbers
    std::string film_event;                   ///< event whose pages `event_sheet` shows
    std::filesystem::path event_sheet;        ///< contact sheet for all pages of `film_event`
    std::filesystem::path page_sheet;         ///< contact sheets for every page of a play
    /// Folder in which each page of a play is saved as a single picture. This includes the scenes
    /// that follow if the player gives other answers than the play.
    std::filesystem::path scene_folder;
    std::filesystem::path
        previous_scenes;  ///< `scene_folder` folder of an earlier run, to compare with
    std::filesystem::path watched_content;  ///< content folder to reload whenever it changes
    std::optional<StartPoint> start;        ///< starts in the middle of the story
    bool help = false;
};

/// Throws std::runtime_error with a message for the user if an argument is invalid.
ProgramOptions read_options(int argc, const char* const* argv);

/// Runs the game with the program's arguments and returns the exit code. `assets` is the build's
/// folder of baked files; an installed program finds its own next to the executable.
int run_program(int argc, char** argv, const char* assets = "");

}  // namespace seirinki

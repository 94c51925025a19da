#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "workshop/play_start.h"

namespace seirinki {

/// What the program was asked for on the command line.
struct ProgramOptions {
    bool headless = false;  ///< no window, no sound device, no real time
    bool fullscreen = false;
    bool careless = false;  ///< see `PlayGame::stray`
    bool clumsy = false;    ///< see `PlayMenu::clumsy`
    bool guided = false;    ///< tells before every step what the menu says to do next
    int wander = 0;         ///< how many times `Wanderer` plays the play file
    int width = 1136;
    int height = 640;
    bool sized = false;                 ///< the size was given on the command line
    std::filesystem::path assets;       ///< baked files
    std::filesystem::path storage;      ///< saved games and settings
    std::filesystem::path play;         ///< a text file that plays the game
    std::string hand = "keys";          ///< what a play uses: finger, keys, pad or mixed
    std::filesystem::path pictures;     ///< where a play leaves pictures of the screens it sees
    std::filesystem::path sheet;        ///< puts the pictures of this folder on one sheet, and ends
    std::filesystem::path record;       ///< file in which device events are recorded
    std::filesystem::path replay;       ///< device events to play back
    std::optional<int> holds;           ///< reports frames longer than this many ms
    std::optional<std::uint32_t> seed;  ///< makes random numbers repeatable
    std::string film_event;             ///< this event is played without a window …
    std::filesystem::path film;         ///< … and its pages put on this sheet
    std::filesystem::path reel;         ///< sheets for every page and silence that a play sees
    /// Folder for the same as single pictures, also those after other answers.
    std::filesystem::path scenes;
    std::filesystem::path before;     ///< an earlier folder of `scenes` to compare with
    std::filesystem::path watch;      ///< content folder to bake and show whenever it changes
    std::optional<StartPoint> start;  ///< begins in the middle of the story
    bool help = false;
};

/// Throws std::runtime_error with a message for the user when an argument makes no sense.
ProgramOptions read_options(int argc, const char* const* argv);

/// Runs the game with the program's arguments; the result is the program's exit code.
/// `assets` is where the build put the baked files; an installed program finds them beside itself.
int run_program(int argc, char** argv, const char* assets = "");

}  // namespace seirinki

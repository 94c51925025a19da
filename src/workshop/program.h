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
    int wander = 0;         ///< so many times a play is played as `Wanderer` does
    int width = 1136;
    int height = 640;
    bool sized = false;                 ///< somebody has chosen them
    std::filesystem::path assets;       ///< baked files
    std::filesystem::path storage;      ///< saved games and settings
    std::filesystem::path play;         ///< a text file that plays the game
    std::string hand = "keys";          ///< with which it goes through menus
    std::filesystem::path pictures;     ///< where it leaves those of the screens it sees
    std::filesystem::path sheet;        ///< puts those of a folder on one sheet, and ends
    std::filesystem::path record;       ///< where device events are written down
    std::filesystem::path replay;       ///< device events to play back
    std::optional<int> holds;           ///< frames longer than this many ms are told
    std::optional<std::uint32_t> seed;  ///< makes chance repeatable
    std::string film_event;             ///< is played without a window …
    std::filesystem::path film;         ///< … and its pages put on this sheet
    std::filesystem::path reel;         ///< what a play sees of its scenes, on sheets
    std::filesystem::path scenes;       ///< the same page by page, after other answers as well
    std::filesystem::path before;       ///< what that was like, to be compared
    std::filesystem::path watch;        ///< content to bake and show whenever it changes
    std::optional<StartPoint> start;    ///< begins in the middle of the story
    bool help = false;
};

/// Throws std::runtime_error with a message for the user when an argument makes no sense.
ProgramOptions read_options(int argc, const char* const* argv);

/// Runs the game with the program's arguments; the result is the program's exit code.
/// `assets` is where the build put the baked files; an installed program finds them beside itself.
int run_program(int argc, char** argv, const char* assets = "");

}  // namespace seirinki

#include "devtools/command_line.h"

#include <SDL_messagebox.h>
#include <unistd.h>

#include <malloc.h>

#include <algorithm>
#include <charconv>
#include <csignal>
#include <cstdlib>
#include <functional>
#include <iostream>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>

#include "core/host.h"
#include "devtools/auto_player.h"
#include "devtools/contact_sheet.h"
#include "devtools/content_watch.h"
#include "devtools/game_values.h"
#include "devtools/play_script.h"
#include "devtools/play_value_setup.h"
#include "devtools/run_random_player.h"
#include "devtools/scene_capture.h"
#include "devtools/slow_frames.h"
#include "platform/settings.h"
#include "runtime/files/files.h"
#include "runtime/image.h"
#include "runtime/log.h"
#include "runtime/machine.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view kUsage =
    "Usage: seirinki [OPTION …]\n"
    "\n"
    "--fullscreen     fill the whole screen\n"
    "--size WxH       size of the window, such as 1136x640; by default, it fits the desktop\n"
    "--storage DIR    folder for saves, screenshots and settings\n"
    "--assets DIR     folder with the game's own files\n"
    "\n"
    "Options that start in the middle of the game (docs/playtesting.md):\n"
    "--at MAP X Y     start on this map, at column X and row Y\n"
    "--facing WAY     direction in which the party looks: right, up, left or down\n"
    "--quest N        start where quest N of the story begins\n"
    "--level N        level of the party\n"
    "--gold N         gold of the party\n"
    "--party WHO      members of the party: all, a number from 1 to 6, or names with commas\n"
    "--fight N        start with a battle against monster group N\n"
    "--stage N        background of this battle\n"
    "--set 4=80       change value 4 of the story to 80\n"
    "--flag 401=2     change flag 401 of the story to 2\n"
    "--game FILE      continue from a save; with --play, its path is relative to the play file\n"
    "--watch content  show changes in the folder content at once, while the game is running\n"
    "\n"
    "Options for a game that plays by itself:\n"
    "--play FILE      run a play file: each line is one of the steps below; # begins a comment\n"
    "--headless       run without a window, and faster than real time\n"
    "--hand DEVICE    play with this device: finger, keys, pad or mixed\n"
    "--seed N         seed of the random numbers; with the same seed, the same things happen\n"
    "--careless       play carelessly: walk back on the way, and lose each battle once\n"
    "--clumsy         in menus, tap twice and hold keys too long; fail if something is lost\n"
    "--guided         print each new goal that the game's menu shows to the player\n"
    "--wander N       play N times with random detours, and report where the party gets stuck\n"
    "--holds MS       report each frame that takes longer than MS milliseconds\n"
    "--record FILE    record all input from keys, mouse, touch screen and gamepad\n"
    "--replay FILE    play back recorded input\n"
    "\n"
    "Options that take pictures:\n"
    "--film NAME FILE play the event NAME of the map, and save pictures of all its pages in FILE\n"
    "--reel FILE      with --play: save pictures of all pages in FILE\n"
    "--pictures DIR   with --play: save a picture of each screen that a step `see` opens\n"
    "--sheet DIR      combine all pictures of a folder in DIR/sheet.png\n"
    "--scenes DIR     with --play: give every possible answer, and save a picture of each page\n"
    "--before DIR     with --scenes: compare with the pages in DIR; save differences in "
    "--pictures\n"
    "\n"
    "Steps of a play file:\n";

std::uint32_t parse_option_number(std::string_view text, std::string_view option) {
    std::uint32_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) {
        throw std::runtime_error(std::string(option) + ": \"" + std::string(text) +
                                 "\" is no number");
    }
    return value;
}

void read_size(std::string_view text, ProgramOptions& options) {
    const std::size_t cross = text.find('x');
    if (cross == text.npos)
        throw std::runtime_error("--size needs a width and a height, such as 1136x640");
    options.has_size = true;
    options.width = static_cast<int>(parse_option_number(text.substr(0, cross), "--size"));
    options.height = static_cast<int>(parse_option_number(text.substr(cross + 1), "--size"));
    const auto fits = [](int side) { return side >= 16 && side <= 8192; };
    if (!fits(options.width) || !fits(options.height)) {
        throw std::runtime_error("--size: width and height must be from 16 to 8192");
    }
}

/// Converts the argument of --flag, such as "401=2", into the setting "B[401]=2".
std::string flag_setting(std::string_view text) {
    const std::size_t equals = std::min(text.find('='), text.size());
    return "B[" + std::string(text.substr(0, equals)) + "]" + std::string(text.substr(equals));
}

/// Returns the folder of the game's files. Tries these folders:
/// 1. the folder of the installed game, relative to the program
/// 2. the folder in the build folder, relative to the program, because the build folder may have
///    been moved
/// 3. `built`, the path at the time of the build
fs::path default_assets(const char* built) {
    std::error_code ignored;
    const fs::path program = fs::read_symlink("/proc/self/exe", ignored);
    const fs::path installed = program.parent_path() / SEIRINKI_INSTALLED;
    const fs::path copied = program.parent_path() / SEIRINKI_BUILT;
    for (const fs::path& place : {installed, copied})
        if (fs::is_directory(place, ignored)) return place;
    return built;
}

}  // namespace

ProgramOptions read_options(int argc, const char* const* argv) {
    ProgramOptions options;
    std::string option;  // the current one
    int i = 1;
    // Advances to the next word after the option and returns it.
    const auto next = [&]() -> std::string_view {
        if (i + 1 >= argc) throw std::runtime_error(option + " needs a value");
        return argv[++i];
    };
    const auto start = [&]() -> StartPoint& {
        return options.start ? *options.start : options.start.emplace();
    };
    const auto next_integer = [&] { return static_cast<int>(parse_option_number(next(), option)); };
    const std::map<std::string_view, std::function<void()>> handlers{
        {"--help", [&] { options.help = true; }},
        {"--headless", [&] { options.headless = true; }},
        {"--fullscreen", [&] { options.fullscreen = true; }},
        {"--size", [&] { read_size(next(), options); }},
        {"--seed", [&] { options.seed = parse_option_number(next(), option); }},
        {"--assets", [&] { options.assets = next(); }},
        {"--storage", [&] { options.storage = next(); }},
        {"--play", [&] { options.play_file = next(); }},
        {"--hand", [&] { options.device = next(); }},
        {"--holds", [&] { options.slow_frame_ms = next_integer(); }},
        {"--careless", [&] { options.careless = true; }},
        {"--guided", [&] { options.guided = true; }},
        {"--wander", [&] { options.random_play_count = next_integer(); }},
        {"--clumsy", [&] { options.clumsy = true; }},
        {"--sheet", [&] { options.sheet_folder = next(); }},
        {"--pictures", [&] { options.screenshot_folder = next(); }},
        {"--record", [&] { options.input_recording = next(); }},
        {"--replay", [&] { options.input_replay = next(); }},
        {"--watch", [&] { options.watched_content = next(); }},
        {"--game", [&] { start().save_file = next(); }},
        {"--film",
         [&] {
             options.film_event = next();
             options.event_sheet = next();
             options.headless = true;
         }},
        {"--reel", [&] { options.page_sheet = next(); }},
        {"--scenes", [&] { options.scene_folder = next(); }},
        {"--before", [&] { options.previous_scenes = next(); }},
        {"--at",
         [&] {
             const int map = next_integer(), x = next_integer(), y = next_integer();
             start().cell = {map, x, y};
         }},
        {"--facing", [&] { start().facing = next(); }},
        {"--quest", [&] { start().quest = next_integer(); }},
        {"--level", [&] { start().level = next_integer(); }},
        {"--gold", [&] { start().gold = next_integer(); }},
        {"--fight", [&] { start().monster_group = next_integer(); }},
        {"--stage", [&] { start().battle_background = next_integer(); }},
        {"--party", [&] { start().party = next(); }},
        {"--set", [&] { start().settings.emplace_back(next()); }},
        {"--flag", [&] { start().settings.push_back(flag_setting(next())); }},
    };
    for (; i < argc; ++i) {
        option = argv[i];
        const auto handler = handlers.find(option);
        if (handler == handlers.end())
            throw std::runtime_error("unknown option " + option + "; see --help");
        handler->second();
    }
    return options;
}

namespace {

/// Sets the folder for the player's data, unless it was given by an option. Returns the settings
/// file. Settings and pictures are stored in the same folder, except in a normal game.
fs::path set_storage_folder(ProgramOptions& options) {
    // A game that starts in the middle of the story is saved immediately, and a play file or a
    // replay may begin a new game. Use a separate folder, so that this doesn't overwrite the
    // player's saves.
    const bool is_trial =
        options.start || !options.play_file.empty() || !options.input_replay.empty();
    const bool is_normal_game = options.storage.empty() && !is_trial;
    if (is_normal_game) {
        options.storage = rt::data_folder("seirinki");
        return settings_file();
    }
    if (options.storage.empty()) options.storage = rt::data_folder("seirinki-trial");
    setenv("XDG_PICTURES_DIR", fs::absolute(options.storage).c_str(), 1);
    return options.storage / "settings.conf";
}

/// Runs a play file. If it fails, saves a picture of the screen as `stuck.png`.
int run_play_file(rt::Machine& machine, AutoPlayer& player, const ProgramOptions& options,
                  const GameValues& values) {
    constexpr int kSheetColumns = 4, kSheetRows = 6;
    if (!options.page_sheet.empty())
        player.start_recording(ContactSheet(options.page_sheet, kSheetColumns, kSheetRows));
    player.is_starting = options.start.has_value();
    try {
        const int code = run_play_script(options.play_file, machine, values, std::cout, &player,
                                         options.screenshot_folder);
        if (const auto sheet = player.stop_recording()) sheet->write();
        return code;
    } catch (const std::exception&) {
        if (const auto sheet = player.stop_recording()) sheet->write();
        rt::write_png(options.storage / "stuck.png", player.take_screenshot());
        throw;
    }
}

/// Runs a play file or films an event, with the input device and the habits that the options give
/// to the simulated player.
int play_automatically(rt::Machine& machine, GameLib& app, const ProgramOptions& options,
                       const GameValues& values) {
    AutoPlayer player(machine, app, options.assets / "story", input_device_named(options.device));
    player.plays_carelessly = options.careless;
    player.prints_goals = options.guided;
    player.menu.simulates_mistakes = options.clumsy;
    player.menu.input.set_seed(options.seed.value_or(1));
    if (options.headless && !options.slow_frame_ms) player.disable_drawing();
    if (options.event_sheet.empty()) return run_play_file(machine, player, options, values);
    player.start_event(options.film_event);
    player.film_scene(options.event_sheet);
    return 0;
}

/// Opens the window and runs the game, or what the options ask for instead. Returns the program's
/// exit code.
int run_game(ProgramOptions& options, const fs::path& settings) {
    // Recordings and plays need the default window size.
    const bool uses_recording = !options.play_file.empty() || !options.input_recording.empty() ||
                                !options.input_replay.empty();
    const bool fits_desktop =
        !options.has_size && !options.fullscreen && !options.headless && !uses_recording;
    // Drawing like a graphics chip improves screenshots, but takes too long to measure frames.
    const bool emulates_gpu = options.headless && !options.slow_frame_ms;
    rt::Machine machine({.title = "星輪記",
                         .width = fits_desktop ? 0 : options.width,
                         .height = options.height,
                         .fullscreen = options.fullscreen,
                         .headless = options.headless,
                         .emulate_gpu = emulates_gpu,
                         .assets = options.assets,
                         .icon_file = options.assets / "pictures" / "icon.png",
                         .window_state_file = fits_desktop ? settings.parent_path() / "window" : "",
                         .recording_file = options.input_recording,
                         .replay_file = options.input_replay});
    Host host(machine, {options.storage, options.seed, read_settings(settings)});
    GameValues values;
    add_play_values(values, machine, host.app());
    if (options.start && !options.start->save_file.empty())
        options.start->save_file = options.play_file.parent_path() / options.start->save_file;
    if (options.slow_frame_ms)
        report_slow_frames(machine, host.app(), *options.slow_frame_ms, std::cout);
    if (options.start)
        start_in_story(machine, host.app(), *options.start, options.assets / "story/quests.txt");
    if (!options.watched_content.empty()) {
        ContentWatch watch(machine, host.app(), options.watched_content, options.assets);
        while (machine.run_frame()) watch.update();
        return machine.exit_code();
    }
    if (options.play_file.empty() && options.event_sheet.empty()) return machine.run();
    return play_automatically(machine, host.app(), options, values);
}

}  // namespace

int run_program(int argc, char** argv, const char* assets) {
    // Loading images needs large buffers for a short time. Return them to the system immediately.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    // If a file reaches the size limit, make the write fail instead of ending the game.
    std::signal(SIGXFSZ, SIG_IGN);
    // Closing the terminal closes the game, unless it was started with SIGHUP ignored (`nohup`).
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN)
        std::signal(SIGHUP, SIG_IGN);
    bool started_from_icon = false;
    try {
        ProgramOptions options = read_options(argc, argv);
        if (options.help) {
            std::cout << kUsage << play_script_help();
            return 0;
        }
        if (!options.sheet_folder.empty()) {
            write_folder_sheet(options.sheet_folder);
            return 0;
        }
        started_from_icon =
            !options.headless && options.play_file.empty() && !isatty(STDERR_FILENO);
        // Writing messages must not end the game if the program that reads them has been closed.
        // Use a handler because, unlike SIG_IGN, it isn't inherited by programs that the game
        // starts.
        if (!options.headless) std::signal(SIGPIPE, [](int) {});
        const fs::path settings = set_storage_folder(options);
        if (options.assets.empty()) options.assets = default_assets(assets);
        if (!fs::is_directory(options.assets))
            throw std::runtime_error("the game's files are not in " + options.assets.string());
        // Report syntax errors in the play file before starting, so that `stuck.png` of the last
        // failed run is kept.
        if (!options.play_file.empty()) read_play_script(options.play_file);
        if (options.random_play_count) return run_random_plays(options);
        if (!options.scene_folder.empty()) return film_scenes(options);
        return run_game(options, settings);
    } catch (const std::exception& error) {
        rt::log(error.what());
        // Show a message box if the game was started from an icon, without a terminal.
        if (started_from_icon)
            SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "星輪記", error.what(), nullptr);
        return 1;
    }
}

}  // namespace seirinki

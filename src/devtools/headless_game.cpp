/*
 * Builds a game without a window and moves it to a point in the story. The storage folder is
 * emptied first, then the machine and the host are created, and finally the values are registered
 * and the story starts.
 */
#include "devtools/headless_game.h"

#include <stdexcept>
#include <string>
#include <vector>

#include "devtools/play_script.h"
#include "devtools/play_value_setup.h"
#include "platform/settings.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;

fs::path recreate_folder(const fs::path& folder) {
    fs::remove_all(folder);
    fs::create_directories(folder);
    return folder;
}

}  // namespace

StartPoint require_start_point(const fs::path& play) {
    if (const auto start = read_start_point(play)) return *start;
    throw std::runtime_error(
        "the play file needs a line such as \"# with --quest 13\", to start at this point of the "
        "story");
}

HeadlessGame::HeadlessGame(const ProgramOptions& options, const StartPoint& start, unsigned seed)
    // Use a subfolder, because everything in it is deleted first.
    : storage_(recreate_folder(options.storage / "own")),
      machine({.title = "",
               .width = options.width,
               .height = options.height,
               .headless = true,
               .emulate_gpu = true,
               .assets = options.assets}),
      host(machine, {storage_, seed, read_settings(storage_ / "settings.conf")}) {
    add_play_values(values, machine, host.app());
    start_in_story(machine, host.app(), start, options.assets / "story/quests.txt");
}

}  // namespace seirinki

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <stdexcept>

#include "core/host.h"
#include "core/play_start.h"
#include "runtime/files/files.h"
#include "runtime/machine.h"
#include "support/temporary_folder.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;

/// The game's files, of which every third in one folder has been damaged.
void copy_damaged(const fs::path& to, const std::string& folder, std::mt19937& chance) {
    for (const auto& part : fs::directory_iterator(SEIRINKI_ASSETS)) {
        if (part.path().filename() != folder)
            fs::create_directory_symlink(part, to / part.path().filename());
    }
    for (const auto& file : fs::recursive_directory_iterator(fs::path(SEIRINKI_ASSETS) / folder)) {
        const fs::path copy = to / fs::relative(file, SEIRINKI_ASSETS);
        fs::create_directories(copy.parent_path());
        if (file.is_directory()) continue;
        if (chance() % 3) {
            fs::create_symlink(file, copy);
            continue;
        }
        rt::Bytes bytes = rt::read_file(file).bytes;
        if (chance() % 6 == 0) bytes.resize(chance() % (bytes.size() + 1));
        for (unsigned i = 1u << chance() % 8; i > 0 && !bytes.empty(); --i) {
            const std::size_t room = chance() % 2 ? std::min<std::size_t>(400, bytes.size())
                                                  : bytes.size();  // heads matter most
            bytes[chance() % room] = std::byte(chance());
        }
        rt::write_file(copy, bytes);
    }
}

}  // namespace

/// A message, a missing picture, a silent sound: anything but a crash.
TEST(DamagedFiles, AreToldOrLeftOut) {
    std::mt19937 chance(24);
    for (const char* folder :
         {"XdGUI", "bundles", "data", "fonts", "models", "pictures", "sounds", "story"}) {
        SCOPED_TRACE(folder);
        const TemporaryFolder place;
        fs::create_directories(place / "game");
        copy_damaged(place / "game", folder, chance);
        for (const bool fights : {false, true}) {
            try {
                rt::Machine machine{
                    {.width = 284, .height = 160, .headless = true, .assets = place / "game"}};
                Host host(machine, {place / "games", 1});
                StartPoint start{.at = {{3, 25, 33}}, .party = "all"};
                if (fights) start = {.level = 10, .fight = 21, .party = "3"};
                start_in_story(machine, host.app(), start, place / "game/story/quests.txt");
                for (int i = 0; i < 200; ++i) machine.run_frame();
                EXPECT_EQ(machine.capture().width, 284);
            } catch (const std::runtime_error& error) {
                EXPECT_STRNE(error.what(), "");
            }
        }
    }
}

}  // namespace seirinki

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <random>
#include <stdexcept>

#include "core/host.h"
#include "core/phases.h"
#include "core/title_phases.h"
#include "core/title_screen.h"
#include "devtools/start_point.h"
#include "platform/saves.h"
#include "platform/settings.h"
#include "runtime/files/files.h"
#include "runtime/machine.h"
#include "support/paths.h"
#include "support/temporary_folder.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;

void damage(rt::Bytes& bytes, std::mt19937& random) {
    for (unsigned i = 1u << random() % 8; i > 0 && !bytes.empty(); --i) {
        const std::size_t room = random() % 2 ? std::min<std::size_t>(400, bytes.size())
                                              : bytes.size();  // the start of a file matters most
        bytes[random() % room] = std::byte(random());
    }
}

/// Writes a file without syncing it to the disk. The game syncs its saves, but on a busy disk that
/// takes too long for this test.
void write_unsynced(const fs::path& file, const rt::Bytes& bytes) {
    std::ofstream(file, std::ios::binary) << rt::as_text(bytes);
}

/// Links the game's files into a folder, but corrupts copies of about a third of one folder's
/// files.
void copy_damaged(const fs::path& target_folder, const std::string& folder, std::mt19937& random) {
    for (const auto& part : fs::directory_iterator(assets_folder())) {
        if (part.path().filename() != folder)
            fs::create_directory_symlink(part, target_folder / part.path().filename());
    }
    for (const auto& file : fs::recursive_directory_iterator(fs::path(assets_folder()) / folder)) {
        const fs::path copy = target_folder / fs::relative(file, assets_folder());
        fs::create_directories(copy.parent_path());
        if (file.is_directory()) continue;
        if (random() % 3) {
            fs::create_symlink(file, copy);
            continue;
        }
        rt::Bytes bytes = rt::read_file(file).bytes;
        if (random() % 6 == 0) bytes.resize(random() % (bytes.size() + 1));
        damage(bytes, random);
        write_unsynced(copy, bytes);
    }
}

}  // namespace

/// Corrupted files may cause an error message, a missing image or a silent sound, but no crash.
/// SEED=7 corrupts other bytes.
TEST(DamagedFiles, AreToldOrLeftOut) {
    const char* seed = std::getenv("SEED");
    std::mt19937 random(seed ? static_cast<unsigned>(std::atoi(seed)) : 24);
    for (const char* folder : {"XdGUI", "bundles", "data", "effects", "fonts", "models", "pictures",
                               "sounds", "story"}) {
        SCOPED_TRACE(folder);
        const TemporaryFolder place;
        fs::create_directories(place / "game");
        copy_damaged(place / "game", folder, random);
        for (const bool fights : {false, true}) {
            try {
                rt::Machine machine{
                    {.width = 284, .height = 160, .headless = true, .assets = place / "game"}};
                Host host(machine, {place / "games", 1});
                StartPoint start{.cell = {{3, 25, 33}}, .party = "all"};
                if (fights) start = {.level = 10, .monster_group = 21, .party = "3"};
                start_in_story(machine, host.app(), start, place / "game/story/quests.txt");
                for (int i = 0; i < 200; ++i) machine.run_frame();
                EXPECT_EQ(machine.capture().width, 284);
            } catch (const std::runtime_error& error) {
                EXPECT_STRNE(error.what(), "");
            }
        }
    }
}

/// A corrupted save is either rejected or playable, and never harms the other slots. The test cuts
/// off the checksum, which saves of older versions don't have either. Without it, the game can't
/// detect all errors. GAMES=500 tries more saves, starting with SEED.
TEST(DamagedFiles, SavedGamesAreRefusedOrPlayed) {
    constexpr int kSlot = 3, kSlotBytes = 29'000;
    const TemporaryFolder storage;
    {
        Game game({.storage = storage.path()});
        game.go_to_village();
        ASSERT_TRUE(save_manually(game.app, kSlot));
    }
    const rt::Bytes whole = rt::read_file(storage / "savedata5").bytes;
    const char* game_count_text = std::getenv("GAMES");
    const int games = game_count_text ? std::atoi(game_count_text) : 10;
    const char* from = std::getenv("SEED");
    const int first = from ? std::atoi(from) : 0;
    int refused = 0;
    for (int seed = first; seed < first + games; ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(static_cast<unsigned>(seed));
        const TemporaryFolder copy;
        fs::copy(storage.path(), copy.path(),
                 fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        rt::Bytes bytes = rt::read_file(storage / "savedata102").bytes;
        bytes.resize(kSlotBytes);
        damage(bytes, random);
        write_unsynced(copy / "savedata102", bytes);
        Game game({.storage = copy.path()});
        game.go_to_title();
        changeNextPhasePhaTit(game.app, title_choice::automatic_save);
        game.run_frames(300);
        refused += game.app.gamPha == kPhaseTitle;
        for (const rt::Key key : {rt::Key::right, rt::Key::m, rt::Key::enter, rt::Key::enter}) {
            game.press(key);
            game.run_frames(40);
        }
        EXPECT_EQ(rt::read_file(copy / "savedata5").bytes, whole);
    }
    EXPECT_LT(refused, games);
    if (game_count_text) std::cout << refused << " refused\n";
}

/// Invalid settings are ignored.
TEST(DamagedFiles, InvalidSettingsAreIgnored) {
    const TemporaryFolder folder;
    const fs::path file = folder / "settings.conf";
    read_settings(file);
    const rt::Bytes whole = rt::read_file(file).bytes;
    std::mt19937 random(24);
    for (int i = 0; i < 500; ++i) {
        rt::Bytes bytes = whole;
        damage(bytes, random);
        write_unsynced(file, bytes);
        const GameSettings settings = read_settings(file);
        EXPECT_TRUE(settings.file_server.empty() || settings.file_server.starts_with("http"));
        EXPECT_EQ(rt::read_file(file).bytes, bytes)
            << "reading the settings shouldn't change the user's file";
    }
}

}  // namespace seirinki

/*
 * Plays the whole game on a folder of assets in which one file is missing or replaced by garbage,
 * then travels to another map. Each case saves in the village, makes the trip and expects a
 * dialog, a way back to the title and unchanged bytes in both saves. Slot 3 is then loaded in the
 * same running game, so the failed trip must not keep it from reaching the field again.
 */
#include <gtest/gtest.h>

#include <array>
#include <filesystem>
#include <fstream>

#include "common/travel.h"
#include "core/phases.h"
#include "platform/saves.h"
#include "runtime/files/files.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/whole_game.h"

namespace fs = std::filesystem;

namespace seirinki {
namespace {

/// A folder with links to the game's files, except one. If that is a picture, the bundles are left
/// out as well, because they hold copies of the pictures.
class PartialAssets {
  public:
    explicit PartialAssets(const std::string& missing_file) {
        for (const auto& entry : fs::recursive_directory_iterator(assets_folder())) {
            const fs::path name = fs::relative(entry.path(), assets_folder());
            const bool bundled = *name.begin() == "bundles" && missing_file.starts_with("pictures");
            if (bundled) continue;
            // A folder is visited before its contents, so the real directories made here are ready
            // when links are placed inside them.
            if (entry.is_directory()) {
                fs::create_directories(folder / name);
            } else if (name != missing_file) {
                // The target has to be absolute, because a relative one would be resolved from the
                // folder of the link.
                fs::create_symlink(fs::absolute(entry.path()), folder / name);
            }
        }
    }
    const TemporaryFolder folder;
};

/// The contents of slot 3 and of the automatic save.
std::array<rt::Bytes, 2> saved_games(const fs::path& storage) {
    return {rt::read_file(storage / "savedata5").bytes,
            rt::read_file(storage / "savedata102").bytes};
}

struct BrokenFile {
    const char* file;
    const char* content;  ///< null if the file is missing
};
void PrintTo(const BrokenFile& broken, std::ostream* out) {
    *out << broken.file << (broken.content ? " is damaged" : " is missing");
}

class BrokenMap : public testing::TestWithParam<BrokenFile> {};

}  // namespace

TEST_P(BrokenMap, LeadsToTheTitleWithAMessageAndLeavesTheSaveAlone) {
    const PartialAssets content(GetParam().file);
    // The constructor left this name free, so the stream creates a new file; through a link it
    // would overwrite the game's own asset. The temporary stream closes here, before the game
    // starts.
    if (GetParam().content) std::ofstream(content.folder / GetParam().file) << GetParam().content;
    const TemporaryFolder storage;
    // Declared after both folders, so it ends before they are destroyed.
    Game game({.assets = content.folder.path(), .storage = storage.path()});
    game.go_to_village();
    GameLib& app = game.app;
    game.run_frames(60);  // the game saves automatically on arrival
    ASSERT_TRUE(save_manually(app, 3));
    const auto before = saved_games(storage.path());
    // Two empty results would compare equal further down and prove nothing.
    ASSERT_FALSE(before[0].empty() || before[1].empty());

    constexpr int kLaboratory = 13;
    travel_to(app, kLaboratory, {14, 35}, 0);
    game.run_frames(30);
    EXPECT_TRUE(app.dialogFlg);
    game.press(rt::Key::enter);
    game.go_to_title();
    EXPECT_TRUE(saved_games(storage.path()) == before);
    EXPECT_EQ(game_load(app, 3), SlotState::saved) << "the save should still be loadable";
    game.run_frames(120);
    EXPECT_EQ(app.gamPha, kPhaseField);
}

INSTANTIATE_TEST_SUITE_P(Files, BrokenMap,
                         testing::Values(BrokenFile{"data/k0_map00_cnv_mp.bin", nullptr},
                                         BrokenFile{"data/k0_map00_cnv_mp.bin", "\x40\x40 no map"},
                                         BrokenFile{"data/mstr_014.bin", nullptr},
                                         BrokenFile{"data/mstr_014.bin", "no script"},
                                         BrokenFile{"pictures/k0_map_png.png", nullptr},
                                         BrokenFile{"pictures/k0_map_png.png", "no picture"}));

}  // namespace seirinki

/*
 * Films the same talks under different conditions and checks what the comparison reports. Waiting
 * longer before the talks must not count as a change, but another position must, and only for the
 * talk that it affects. record_scenes makes one folder of pictures per name, and compare returns
 * the printed report for two such folders.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "devtools/scene_capture.h"
#include "devtools/scene_diff.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

namespace {

namespace fs = std::filesystem;

class Scenes : public testing::Test {
  protected:
    /// Records the pictures of two talks, after the steps in `before`.
    fs::path record_scenes(const std::string& name, const std::string& before) const {
        const fs::path play = folder_ / (name + ".play");
        // The start options stand only in this first line; none of them is set in `options` below.
        std::ofstream(play) << "# with --quest 36 --flag 93=1 --at 7 40 35\n"
                            << before
                            << "\ntalk 女の子\nskip\ntalk 猟師\nanswer 見てこよう\nskip\n";
        seirinki::ProgramOptions options;
        options.assets = assets_folder();
        options.storage = folder_ / "games";
        options.play_file = play;
        options.scene_folder = folder_ / name;
        EXPECT_EQ(film_scenes(options), 0);
        return options.scene_folder;
    }
    std::string compare(const fs::path& before, const fs::path& now) const {
        testing::internal::CaptureStdout();
        seirinki::compare_scenes(before, now, folder_ / "sheets");
        return testing::internal::GetCapturedStdout();
    }

    // Holds the recordings, the storage they share and the sheets. Recordings in one test need
    // different names, or they would use the same play file and folder.
    TemporaryFolder folder_;
};

TEST_F(Scenes, ChangeOnlyWhenACharacterMoves) {
    const auto before = record_scenes("before", "wait 1"),
               later = record_scenes("later", "wait 97");
    // The recording also has the answer that the play file doesn't choose.
    EXPECT_FALSE(
        seirinki::read_scene(before / "001 腰がいかん。代わりに畑の獣を見てくれんか → 腰は大事だ")
            .empty());
    EXPECT_EQ(compare(before, later), "");
    EXPECT_FALSE(fs::exists(folder_ / "sheets"));

    // `sheets` is still missing at this point, so the picture found below comes from this
    // comparison.
    const std::string told = compare(before, record_scenes("behind", "go 20 24"));
    EXPECT_THAT(told, testing::StartsWith("behind way 1: 女の子"));
    EXPECT_THAT(told, testing::Not(testing::HasSubstr("猟師")));
    EXPECT_TRUE(fs::exists(folder_ / "sheets/behind_1.png"));
}

}  // namespace

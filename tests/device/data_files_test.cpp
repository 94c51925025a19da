#include "platform/data_files.h"

#include <gtest/gtest.h>

#include "platform/bundles.h"
#include "runtime/resources.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

class DataFiles : public testing::Test {
  protected:
    DataFiles() {
        bundles_init(game.app, resources);
        rt::write_file(folder / "data/ten.bin", "0123456789");
        rt::write_file(folder / "data/set1_500.bin", "ja");
        rt::write_file(folder / "data/eset1_500.bin", "en");
        rt::write_file(folder / "data/set1_501.bin", "ja");
        rt::write_file(folder / "data/big.bin", std::string(409'601, 'x'));
    }
    std::string file_text(std::string_view name) {
        return std::string(rt::as_text(read_data_file(game.app, name).bytes));
    }

    TemporaryFolder folder;
    rt::Resources resources{folder.path()};
    TestGame game;
};

TEST_F(DataFiles, AreReadOnlyIfTheyFitTheBuffer) {
    std::array<std::int8_t, 12> buffer{};
    EXPECT_EQ(file_read(game.app, "ten", buffer, 2, 4), 4);
    EXPECT_EQ(buffer, (std::array<std::int8_t, 12>{0, 0, '0', '1', '2', '3'}));
    EXPECT_EQ(file_read(game.app, "ten", buffer, 3, 99), -1);
    EXPECT_EQ(file_read(game.app, "none", buffer, 0, 12), -1);
    EXPECT_EQ(file_read(game.app, "../data/ten", buffer, 0, 12), -1);
    EXPECT_EQ(buffer[11], 0);
    EXPECT_EQ(file_text("big"), "");
}

TEST_F(DataFiles, EnglishFilesReplaceJapaneseOnes) {
    EXPECT_EQ(file_text("set1_500"), "ja");
    game.sys.japan = false;
    EXPECT_EQ(file_text("set1_500"), "en");
    EXPECT_EQ(file_text("set1_501"), "ja");
    EXPECT_EQ(file_text("ten.bin"), "0123456789");
}

TEST_F(DataFiles, EachMapHasItsScript) {
    EXPECT_EQ(GetScrFileNum(-1), 0);
    EXPECT_EQ(GetScrFileNum(999), 0);
    set(game.app, saved::map, 3);
    EXPECT_EQ(script_file(game.app), "mstr_004");
}

}  // namespace

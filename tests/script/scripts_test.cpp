/*
 * Plays scripts that ship with the game and checks what the player reads and receives. A test
 * enters the town at a chosen story progress, starts an event with a person or a box, and compares
 * the collected text and the saved values before and after. One test plays nothing: it compiles
 * the scripts of the maps to compare their flags with the list for saves.
 */
#include <algorithm>
#include <fstream>

#include "common/text.h"
#include "data/engine/treasure.h"
#include "support/paths.h"
#include "town.h"

using namespace seirinki;

namespace {

/// Plays scripts that the game contains.
struct Scripts : MapScriptTest {
    // The progress must be set before `enter_map`, which already runs the first frames of the
    // script.
    void enter_town(int progress) {
        set(app, saved::story_progress[0], progress);
        // Script files are numbered from 1 and maps from 0, so 002 belongs to map 1, the default
        // of `enter_map`.
        enter_map(read_script("002_serena.script"));
    }
    /// Returns the number of a person in the script of `enter_town`. It depends on how many people
    /// are above them in the script.
    static int person(const std::string& name) {
        std::ifstream names(assets_folder() + "/story/names_002.txt");
        std::string kind, who;
        // Each entry consists of a kind, a number and a name, separated by white space. The loop
        // ends when no complete entry is left.
        for (int number = 0; names >> kind >> number >> who;) {
            if (kind == "person" && who == name) return number;
        }
        ADD_FAILURE() << "the script has no person called " << name;
        return 0;
    }
};

TEST_F(Scripts, FlagsAreListedForSaves) {
    constexpr int kMapsWithFlags = 35;
    bake::Names names = script_names();
    names.floors = std::make_shared<bake::Floors>(assets_folder() + "/data", names.maps);
    for (const auto& file : bake::files_below(source_folder() + "/content/scripts", {".script"})) {
        // `stoi` reads only the leading digits: "002_serena" gives map 1, and "000_common" gives
        // -1 and is skipped.
        const int map = std::stoi(file.stem().string()) - 1;
        if (map < 0 || map >= kMapsWithFlags) continue;
        bake::ScriptInfo info;
        bake::compile_script(bake::read_file(file), names, map, &info);
        EXPECT_EQ(bake::missing_flag_lines(names.saved_flags[map], info.flags), "")
            << "add these lines to content/scripts/saved_flags.txt, below " << file.stem();
    }
}

/// The game opens on a black screen with three lines, which return in the last scene.
TEST_F(Scripts, GameStartsOnABlackScreen) {
    enter_town(0);
    for (int i = 0; i < 600 && message_line(0).empty(); ++i) run_frames();
    EXPECT_EQ(message_line(0), "「先生、起きてる？」");
    EXPECT_NE(get(app, saved::screen_fill), 0);
}

TEST_F(Scripts, FirstConversationIsNotRepeated) {
    const int tammy = person("タミー");
    enter_town(20);
    // `talk_to` returns only the first line of each page, so the expected phrases must stand on
    // such lines.
    const std::string said = talk_to(tammy);
    EXPECT_TRUE(said.starts_with("先生、起きてる？")) << said;
    EXPECT_NE(said.find("嘘が下手だね"), said.npos) << said;
    EXPECT_EQ(get(app, saved::story_progress[0]), 23);
    EXPECT_TRUE(talk_to(tammy).starts_with("長いほう"))
        << "the first conversation must not be repeated";
}

TEST_F(Scripts, PeopleReactToStoryProgress) {
    const int elder = person("村長");
    enter_town(23);
    // Read after entering the town, so that the difference of 500 comes from the conversation
    // alone.
    const int gold = get(app, saved::gold);
    EXPECT_NE(talk_to(elder).find("研究所から来た"), std::string::npos);
    EXPECT_EQ(get(app, saved::gold), gold + 500) << "the gold must be paid exactly once";
    EXPECT_TRUE(talk_to(elder).starts_with("村を出たら"));
    EXPECT_EQ(get(app, saved::gold), gold + 500);
}

TEST_F(Scripts, BoxesGiveTheirContentsOnce) {
    constexpr int kBox = 13;
    enter_town(23);
    const auto& boxes = SYSDAT::tbox_data;
    const auto elements = std::ranges::find_if(boxes, [](const TreasureBox& box) {
        return box.content == box_content::energy_elements && box.count > 1;
    });
    // The two boxes cover both places where contents can go: the inventory and the counter of
    // energy elements. The first box must not contain energy elements, because `in_purse` also
    // decides which index is passed to the event.
    for (const TreasureBox& box : {boxes[0], *elements}) {
        const bool in_purse = box.content == box_content::energy_elements;
        const auto owned = [&] {
            return in_purse ? get(app, saved::energy_elements) : item_get(app, box.content);
        };
        const int before = owned();
        // The event finds its box by this parameter, an index into `tbox_data`.
        app.makParDat[0] = in_purse ? static_cast<int>(elements - boxes.begin()) : 0;
        app.makParCnt = 1;
        begin_event(2, kBox, 5);
        run_frames(60);
        write_screenshot("message_box");
        EXPECT_NE(message_line(0).find("×" + full_width(box.count) + "を手に入れた"),
                  std::string::npos)
            << message_line(0);
        finish_event();
        // Checked after the event is over, so contents that were given twice would be noticed.
        EXPECT_EQ(owned(), before + box.count);
    }
}

}  // namespace

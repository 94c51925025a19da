#include "data/engine/treasure.h"
#include "party/items.h"
#include "story.h"

using namespace seirinki;

namespace {

/// The game's own scripts, run without a map: who is spoken to is written down by hand.
struct Scripts : Story {
    /// Enters the first town with the story at a point.
    void enter_town(int progress) {
        set(app, place::map, 1);
        set(app, place::story_progress[0], progress);
        const std::string image = read("000") + read("002");
        std::ranges::copy(image, app.scr_data.begin());
        scr_init(app, static_cast<int>(image.size()));
        frame(5);
    }
    static std::string read(const std::string& number) {
        std::ifstream file(SEIRINKI_ASSETS "/data/mstr_" + number + ".bin", std::ios::binary);
        std::stringstream bytes;
        bytes << file.rdbuf();
        return bytes.str();
    }
    void begin_event(int request, int kind, int target) {
        set(app, place::event_target, target);
        set(app, place::event_kind, kind);
        set(app, place::event_request, request);
        set(app, place::event_running, 1);
        frame(5);
    }
    /// Reads on until the field is free; the first answer is taken. Returns all that was said.
    std::string read_all() {
        std::string said, last;
        for (int i = 0; i < 3000 && get(app, place::event_request); ++i) {
            frame(1, i % 12 == 0 ? kSelect : 0);
            begin();
            if (!line(0).empty() && line(0) != last) said += (last = line(0)) + "\n";
        }
        EXPECT_FALSE(get(app, place::event_running));
        return said;
    }
};

TEST_F(Scripts, TheStoryBeginsInTheFirstTown) {
    constexpr int kTalk = 4, kTammy = 2;
    enter_town(0);
    for (int i = 0; i < 100 && app.top_msg[0].empty(); ++i) frame(1), begin();
    EXPECT_EQ(app.top_msg[0], "セレナ村　朝");
    read_all();
    begin_event(2, kTalk, kTammy);
    const std::string said = read_all();
    EXPECT_TRUE(said.starts_with("鐘がひとつ鳴って、")) << said;
    EXPECT_NE(said.find("嘘が下手だね"), said.npos) << said;
    EXPECT_EQ(get(app, place::story_progress[0]), 5);
    begin_event(2, kTalk, kTammy);
    EXPECT_TRUE(read_all().starts_with("村長さんは")) << "once is enough";
}

TEST_F(Scripts, PeopleAnswerByTheStateOfTheStory) {
    constexpr int kTalk = 4, kElder = 3;
    enter_town(5);
    const int gold = get(app, place::gold);
    begin_event(2, kTalk, kElder);
    EXPECT_NE(read_all().find("研究所から来た"), std::string::npos);
    EXPECT_EQ(get(app, place::gold), gold + 500) << "paid once, however many frames pass";
    begin_event(2, kTalk, kElder);
    EXPECT_EQ(read_all(), "日が暮れる前に、東へ発ちなされ。\n");
    EXPECT_EQ(get(app, place::gold), gold + 500);
}

TEST_F(Scripts, BoxesPayOnce) {
    constexpr int kBox = 13;
    enter_town(5);
    const TreasureBox box = SYSDAT::tbox_data[0];
    const int before = item_get(app, box.content);
    app.makParDat[0] = 0;
    app.makParCnt = 1;
    begin_event(2, kBox, 5);
    frame(60);
    shot("message_box");
    EXPECT_NE(line(0).find("を手に入れた"), std::string::npos);
    read_all();
    EXPECT_EQ(item_get(app, box.content), before + box.count);
}

}  // namespace

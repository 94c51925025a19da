#include <gmock/gmock.h>

#include "field/actors/character_records.h"
#include "field/actors/move_slots.h"
#include "render/event_patterns.h"
#include "script/scene_tint.h"
#include "script/waiting_scenes.h"
#include "town.h"

using namespace seirinki;

namespace {

/// Plays scenes frame by frame, so that tests can check their state in between.
struct Scenes : MapScriptTest {
    void start_scene(const std::string& lines) {
        enter_map(
            "person タミー at 5 5 looks tammy apart\nperson 漁師 at 6 5 looks girl\ntalk 漁師\n" +
            lines);
        begin_event(2, kTalk, kFirstPerson + 1);
    }
    /// Returns the number of frames until a page shows this text completely; -1 if it never does.
    int run_until_text(const std::string& text) {
        for (int i = 0; i < 600; ++i, run_frames())
            if (message_line(0) == text && app.scr_msg_put_cnt == app.scr_msg_cnt_max) return i;
        return -1;
    }
};

TEST_F(Scenes, LinesSetTheFaceOfTheirSpeaker) {
    start_scene("  タミー（泣き笑い、雪）：あ。\n  タミー：い。\n  タミー、遠く：う。\n  ：え。\n");
    const auto face = [&] { return std::pair<int, int>(app.face_type[2], app.mouth_type[2]); };
    run_frames(20);
    EXPECT_EQ(app.bupImg[2], 2) << "the first speaker must be visible at once";
    EXPECT_EQ(face(), std::pair(12, 17));
    press(kSelect);
    run_frames(20);
    EXPECT_EQ(message_line(0), "い。");
    EXPECT_EQ(face(), std::pair(0, 0)) << "a face must apply only to its own line";
    EXPECT_EQ(app.portrait_overlay[2], 1) << "the snow on the hair must stay";
    press(kSelect);
    run_frames(20);
    EXPECT_EQ(message_line(0), "う。");
    EXPECT_EQ(app.bupImg[2], 0);
    EXPECT_EQ(app.name_win_idx, 1) << "a distant speaker must have a name, but no portrait";
    press(kSelect);
    run_frames(20);
    EXPECT_EQ(message_line(0), "え。");
    EXPECT_EQ(app.name_win_idx, -1);
}

TEST_F(Scenes, LinesCanPauseAndContinueAutomatically) {
    start_scene("  ：じゃあ、{60}先生だよ。{40}\n  ：次。\n");
    run_frames(50);
    const int held = app.scr_msg_put_cnt;
    run_frames(15);
    EXPECT_EQ(app.scr_msg_put_cnt, held) << "the text must pause at {60}";
    EXPECT_GT(run_until_text("じゃあ、先生だよ。"), 10);
    EXPECT_GT(run_until_text("次。"), 30)
        << "{40} at the end of a line must turn the page after a pause";
}

/// If the game is saved when a scene has ended but its light is still changing, the save contains
/// the light at the end of the change.
TEST_F(Scenes, SavesContainTheFinalTintOfAFade) {
    constexpr int kDusk[] = {1, 0x203040, 0, 70, 300}, kDay[] = {0, 300};
    set_scene_tint(app, kDusk);
    finish_scene_tint_fade(app);
    EXPECT_EQ(get(app, saved::tint_opacity), 70);
    set_scene_tint(app, kDay);
    finish_scene_tint_fade(app);
    EXPECT_EQ(get(app, saved::tint_mode), 0);
}

/// The people of a scene appear and disappear with it. Meanwhile, people of the map with the same
/// names are hidden.
TEST_F(Scenes, AddTheirOwnPeople) {
    start_scene("  cast タミー at 9 9 sits · フォルク at 10 9\n  ：あ。\n");
    const auto exists = [&](int num) { return app.makFlgIdx[num] != 0; };
    constexpr int kOwn = kFirstPerson, kTammy = kFirstPerson + 2, kFolk = kFirstPerson + 3;
    run_frames(20);
    EXPECT_EQ(message_line(0), "あ。");
    EXPECT_TRUE(exists(kTammy) && exists(kFolk));
    EXPECT_FALSE(exists(kOwn));
    finish_event();
    run_frames(5);
    EXPECT_FALSE(exists(kTammy) || exists(kFolk));
    EXPECT_TRUE(exists(kOwn));
}

/// If a scene begins by fading out, its people only appear once the screen is dark, and those of
/// the map stay until then.
TEST_F(Scenes, PeopleAppearDuringTheFirstFadeOut) {
    start_scene("  cast タミー at 9 9\n  @タミー hides\n  @fade-out 40\n  @fade-in 10\n  ：あ。\n");
    const auto exists = [&](int num) { return app.makFlgIdx[num] != 0; };
    run_frames(20);
    EXPECT_FALSE(exists(kFirstPerson + 2))
        << "the scene's character must not appear before the screen is dark";
    EXPECT_TRUE(exists(kFirstPerson));
    EXPECT_GE(run_until_text("あ。"), 0);
    EXPECT_TRUE(exists(kFirstPerson + 2));
}

/// If a scene ends by fading out and in, its people disappear while the screen is dark.
TEST_F(Scenes, PeopleDisappearDuringTheLastFadeOut) {
    start_scene(
        "  cast タミー at 9 9\n  ：あ。\n  @fade-out 10\n  @pause 10\n  @fade-in 40\n  @music "
        "map\n");
    const auto exists = [&] { return app.makFlgIdx[kFirstPerson + 2] != 0; };
    EXPECT_GE(run_until_text("あ。"), 0);
    EXPECT_TRUE(exists());
    press(kSelect);
    run_frames(8);
    EXPECT_TRUE(exists()) << "the scene's character must stay until the screen is dark";
    run_frames(32);
    EXPECT_FALSE(exists());
}

/// Scenes use the same character numbers one after the other: only one runs at a time, and a map
/// has few numbers.
TEST_F(Scenes, ReuseCharacterNumbers) {
    const std::string first = "  cast タミー at 9 9 · フォルク at 10 9\n  ：あ。\n  @scene 次\n";
    start_scene(first + "scene 次\n  cast ラウル at 3 3\n  ：い。\n");
    constexpr int kPlayer = kFirstPerson + 2;
    const auto exists = [&](int num) { return app.makFlgIdx[num] != 0; };
    EXPECT_GE(run_until_text("あ。"), 0);
    EXPECT_TRUE(exists(kPlayer) && exists(kPlayer + 1));
    const int before = app.makFlgIdx[kPlayer];
    press(kSelect);
    EXPECT_GE(run_until_text("い。"), 0);
    EXPECT_TRUE(exists(kPlayer) && !exists(kPlayer + 1));
    EXPECT_NE(app.makFlgIdx[kPlayer], before)
        << "the character's number must belong to another person now";
}

/// A scene can wait until the party has done something. Meanwhile the player can move the party,
/// and saves remember that the scene isn't over.
TEST_F(Scenes, CanWaitForACondition) {
    constexpr int kVisitors = 206;
    start_scene("  ：待つ。\n  @until 206 >= 2 and no flag 401\n  タミー（笑って）：来た。\n");
    const auto continues = [&] {
        resume_waiting_scene(app);
        return get(app, saved::event_request) != 0;
    };
    EXPECT_EQ(finish_event(), "待つ。\n");
    EXPECT_FALSE(continues());
    set(app, saved::save16(kVisitors), 2);
    set(app, saved::save_byte(401), 1);
    EXPECT_FALSE(continues()) << "the scene must not continue before both conditions are true";
    set(app, saved::save_byte(401), 0);
    ASSERT_TRUE(continues());
    EXPECT_GE(run_until_text("来た。"), 0);
    EXPECT_EQ(app.bupImg[2], 2)
        << "the speaker must be visible, although the message has been interrupted";
    EXPECT_EQ(finish_event(), "来た。\n");
    EXPECT_FALSE(continues()) << "the scene must continue only once";
}

TEST_F(Scenes, TextIsShownOnABlackScreen) {
    start_scene("  @black\n  ：あ。\n");
    run_frames(20);
    EXPECT_EQ(get(app, saved::screen_fill), 2) << "the black picture must be behind the text";
}

TEST_F(Scenes, PictureIsVisibleAfterAFadeIn) {
    start_scene("  @black\n  @picture table\n  @fade-in 60\n  @pause 60\n");
    for (int i = 0; i < 60 && get(app, saved::screen_fill) == 0; ++i) run_frames();
    ASSERT_NE(get(app, saved::screen_fill), 0);
    for (int i = 0; i < 60 && get(app, saved::screen_fill) != 0; ++i) run_frames();
    EXPECT_EQ(app.story_image_opacity, 100)
        << "the picture must be opaque, otherwise the map is visible through it";
}

TEST_F(Scenes, ErrorsNameTheirLine) {
    const struct {
        std::string line, told;
    } cases[] = {
        {"タミー（笑っで）：あ。", "there is no face '笑っで'; did you mean 笑って?"},
        {"@タミー lefft 2", "unknown action 'lefft'; did you mean left?"},
        {"@タミー spins 12", "repeated 1 to 9 times, not 12"},
        {"@タミ left 2", "there is no @タミ"},
        {"@look タミー at 村長", "nobody on this map is called '村長'"},
        {"@while 村長 jumps", "nobody on this map is called '村長'"},
        {"@view タミー", "expected \"on NAME\" or \"to X Y\""},
        {"：あ{四十}。", "expected a number of frames between { and }"},
    };
    for (const auto& [line, told] : cases) {
        const std::string error =
            compile_error("person タミー at 5 5 looks tammy\ntalk タミー\n  " + line + "\n");
        EXPECT_THAT(error, testing::HasSubstr(told));
        EXPECT_TRUE(error.starts_with("line 3: ")) << error;
    }
}

/// The next scene's people get the same character numbers. They stand where they are cast, and
/// nothing of the previous character's look or movement remains.
TEST_F(Scenes, NextCharacterInheritsNothing) {
    start_scene(
        "  cast タミー at 9 9 above mirrored\n"
        "  @while タミー PT1,PTS4,Z50,50,100 to 30 9, to 9 9\n  ：あ。\n  @scene 次\n"
        "scene 次\n  cast タミー at 3 3\n  ：い。\n");
    constexpr int kPlayer = kFirstPerson + 2;
    EXPECT_GE(run_until_text("あ。"), 0);
    press(kSelect);
    EXPECT_GE(run_until_text("い。"), 0);
    run_frames(40);
    EXPECT_EQ(app.gchr_x[kPlayer], 3 * 60);
    EXPECT_EQ(app.gchr_flg2[kPlayer], 0)
        << "the character must no longer be mirrored or in front of everything";
    EXPECT_EQ(app.gchr_scaleW_cnt[kPlayer], 0);
    EXPECT_FALSE(EvePtnCtrl::IsActive(app, kPlayer))
        << "the character must no longer be upside down";
}

/// A character's patrol continues after the character was absent for a while, but ends if they come
/// back at another place.
TEST_F(Scenes, PatrolsEndWhenTheCharacterIsMoved) {
    enter_map(
        "person タミー at 5 5 looks tammy apart when 52 = 0, at 9 9 when 52 = 2\n"
        "event 朝 when 53 = 0\n  @patrol タミー R3 L3\n  @value 53 1\n");
    const auto change_step = [&](int step) {
        set_saved_value(52, step);
        app.chrMakChk = true;
        mes_chr_make_chk(app);
        run_frames(30);
    };
    finish_event();
    ASSERT_TRUE(move_chr_chk(app, kFirstPerson));
    change_step(1);
    change_step(0);
    EXPECT_TRUE(move_chr_chk(app, kFirstPerson));
    change_step(1);
    change_step(2);
    EXPECT_EQ(app.gchr_x[kFirstPerson], 9 * 60);
}

TEST_F(Scenes, MovingACharacterEndsItsPath) {
    enter_map(
        "person タミー at 5 5 looks tammy apart when 52 = 0, at 5 5 faces up when 52 = 1, at 9 9\n"
        "event 朝 when 53 = 0\n  @value 53 1\n"
        "  @while タミー to 15 5\n  ：あ。\n  @value 52 1\n  ：い。\n"
        "  @while タミー to 15 5\n  ：う。\n  @value 52 2\n  ：え。\n");
    for (const int place : {5, 9}) {
        EXPECT_GE(run_until_text(place == 5 ? "あ。" : "う。"), 0);
        press(kSelect);
        EXPECT_GE(run_until_text(place == 5 ? "い。" : "え。"), 0);
        run_frames(90);
        EXPECT_EQ(app.gchr_x[kFirstPerson], place * 60);
        press(kSelect);
    }
}

/// A command in a character's path may remove the character. The scene then doesn't wait for the
/// rest of the path.
TEST_F(Scenes, RemovedCharactersAreNotWaitedFor) {
    enter_map(
        "person タミー at 5 5 looks tammy apart when 52 = 0\nperson 漁師 at 6 5 looks girl\n"
        "talk 漁師\n  @move タミー R3)+(*H(52,1))+(R3\n  ：あ。\n");
    begin_event(2, kTalk, kFirstPerson + 1);
    EXPECT_GE(run_until_text("あ。"), 0);
}

}  // namespace

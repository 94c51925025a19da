/*
 * Plays raw message text in the engine and checks what reaches the window, the saves, the
 * characters and the history. `show_message` loads a text whose codes, between percent signs or
 * after a backslash, act as commands; `run_frames` lets it advance and `press` answers for the
 * player. All of this state is in `app`, so the numbers of frames and presses belong to each test:
 * a press completes a page that is still being written and turns one that is complete.
 */
#include "common/name_slots.h"
#include "data/engine/scripts.h"
#include "field/actors/character_table.h"
#include "field/actors/motions.h"
#include "field/actors/move_slots.h"
#include "party/names.h"
#include "script/choices.h"
#include "script/portraits.h"
#include "state/save_layout.h"
#include "story.h"

using namespace seirinki;

namespace {

struct Messages : ScriptTest {};

TEST_F(Messages, AreReadPageByPage) {
    show_message("%N000%先生、遅い！\nもうみんな待ってるよ。\n\\K%N001%すまん。\n\\E");
    run_frames();
    EXPECT_EQ(message_line(0), "先生、遅い！");
    EXPECT_EQ(message_line(1), "もうみんな待ってるよ。");
    run_frames(10);
    // After these frames the letters are still appearing, which the next press needs in order to
    // complete the page and not turn it.
    EXPECT_LT(app.scr_msg_put_cnt, app.scr_msg_cnt_max);
    press(kSelect);  // shows the whole page at once
    EXPECT_EQ(app.scr_msg_put_cnt, app.scr_msg_cnt_max);
    press(kSelect);
    run_frames();
    run_frames(1, kSelect);  // too early to turn the page, but the press is remembered
    run_frames();
    EXPECT_EQ(message_line(0), "すまん。");
    // The early press wasn't lost: it has completed the second page.
    EXPECT_EQ(app.scr_msg_put_cnt, app.scr_msg_cnt_max);
    press(kSelect);
    run_frames();
    EXPECT_FALSE(is_message_open(app));
}

/// Commands in a message run once and take up no line, however many there are and whatever follows
/// them: text, a battle or nothing.
TEST_F(Messages, CommandsRunOnceAndTakeNoLine) {
    std::string twelve;
    for (int i = 0; i < 12; ++i) twelve += "%A(30,1)%\n";
    for (const std::string rest : {"%N000%行こう。\n\\K", "\\G(G=0,P=1,F=-1)\\K", "\\K"}) {
        set(app, saved::save16(30), 0);
        show_message(twelve + rest + "\\E");
        app.scr_idx = -1;  // no script continues after the message
        run_frames();
        EXPECT_EQ(get(app, saved::save16(30)), 12) << rest;
        EXPECT_EQ(message_line(0), rest.starts_with("%N") ? "行こう。" : "");
        run_frames(30);
        // The message may stay open for these 30 frames, but the commands must not run again: the
        // sum is still 12.
        EXPECT_EQ(get(app, saved::save16(30)), 12) << rest;
    }
}

/// The colour of a weapon's name depends on its slots. The message history and the speed of the
/// letters ignore the colour codes.
TEST_F(Messages, NameGearInItsColour) {
    show_message("%b0%を手に入れた。\n\\E");
    // The name is set after the message has been loaded and still appears, because `%b0%` is
    // filled in only while the message runs. Its colour codes don't become part of the line.
    SMINC_SetName(app, "%C1短剣%C0", 0);
    run_frames();
    EXPECT_EQ(message_line(0), "短剣を手に入れた。");
}

TEST_F(Messages, PercentSignsInNamesAreShown) {
    EXPECT_TRUE(set_chr_name(app, CharacterId{2}, "100%"));
    show_message("%n2%は笑った。\n\\E");
    run_frames();
    // A percent sign in a name would otherwise begin a code, so it is shown as the full-width ％.
    EXPECT_EQ(message_line(0), "100％は笑った。");
}

TEST_F(Messages, InvalidNumbersAreShownAsErrors) {
    set(app, saved::save16(30), 7);
    // Only the first code is complete and reads the 7 stored above. The others have letters where
    // a number belongs, and each is replaced on its own while the text around it stays.
    show_message("%q(1,30)%、%q(1,x)%、%Q(1x,30)%、%Wx%、%wx%。\n\\E");
    run_frames();
    EXPECT_EQ(message_line(0), "7、##エラー##、##エラー##、##エラー##、##エラー##。");
}

TEST_F(Messages, PauseDelaysLaterCommands) {
    show_message("%H(30,1)%\n%m(w20)%\n%H(30,2)%\n\\K\\E");
    app.scr_idx = -1;
    // The pause lasts 20 frames: after 15 the second value must not be there yet, and after 30 it
    // must.
    run_frames(15);
    EXPECT_EQ(get(app, saved::save16(30)), 1);
    run_frames(15);
    EXPECT_EQ(get(app, saved::save16(30)), 2);
}

TEST_F(Messages, CommandsAnimatePeopleAndStoreValues) {
    // Both `%H` codes name number 30 but write to different places. Before `TKSAV=0` the 7 goes to
    // `mem_hensu`, and after it the 8 goes to the saved value.
    show_message("%a(tx5,0)%\n%a(6,12,30)%\n%H(30,7)%\n%c(TKSAV=0)%\n%H(30,8)%\n\\K\\E");
    for (const int num : {5, 6}) set_flags(app, num, character_flag::in_use);
    app.scr_idx = -1;
    run_frames(2);
    EXPECT_TRUE(is_animating(app, 5));
    EXPECT_EQ(app.gchr_ofy[6], 12);
    EXPECT_EQ(app.mem_hensu[30], 7);
    EXPECT_EQ(get(app, saved::save16(30)), 8);
}

TEST_F(Messages, PeopleReturnToTheirRecordedPosition) {
    // The row tells which saved values hold the position of one character. The record begins with
    // the character's number, 5, followed by the column 600, while character 6 has none.
    const auto& row = SYSDAT::HenChrIdxChgTbl[2];
    const int record[] = {5, 600, 240, 1};
    for (int column = 0; column < 4; ++column) set(app, saved::save16(row[column]), record[column]);
    show_message("%m5(X258,Y258,S99)%\n%m6(X258,Y258,S99)%\n\\K\\E");
    for (const int num : {5, 6}) set_flags(app, num, character_flag::in_use);
    app.gchr_x[6] = app.gchr_object_x[6] = 120;
    app.scr_idx = -1;
    run_frames(2);
    // Reads the end of the planned path, so the test needn't wait until the character arrives. A
    // result of -1 means that there is no path.
    const auto goal = [&](int num) {
        const MoveSlot* slot = move_chr_make_idx_get(app, num, -1);
        return slot && !slot->steps.empty() ? slot->steps.back().pos_x : -1;
    };
    EXPECT_EQ(goal(5), 600);
    EXPECT_EQ(goal(6), 120) << "a character without a recorded position must stay where it is";
}

TEST_F(Messages, WriteScreenshots) {
    show_message(
        "%v%%N000%%lx010000%\n%v%%N001%%lx020000%\n\\K"
        "%N001%先生、遅い！%C6%もうみんな%C0%待ってるよ。\n"
        "今夜は星が近いから、窓を開けておいたんだ。\n\\K"
        "%N000%……そうか。\n\\K%N999%遠くで鐘が鳴った。\n\\E");
    run_frames(90);
    write_screenshot("message_speaker");
    press(kSelect);
    press(kSelect);
    run_frames(60);
    write_screenshot("message_answer");
    press(kSelect);
    press(kSelect);
    run_frames(60);
    write_screenshot("message_narrator");
}

TEST_F(Messages, AreStoredInTheHistory) {
    // The third page turns by itself.
    show_message(
        "%N000%そうか。\n\\K%N000%……行こう。\n\\K%N001%待ってよ、先生！\n\\s%N999%"
        "鐘が鳴った。\n\\E");
    for (int i = 0; i < 6; ++i) press(kSelect);
    run_frames(60);
    const std::vector<std::string> lines(app.scr_keep_msg.begin(), app.scr_keep_msg.begin() + 5);
    // アルベ speaks on two pages in a row, but his name is stored only once, before the first.
    EXPECT_EQ(lines, (std::vector<std::string>{"アルベ", "そうか。", "……行こう。", "タミー",
                                               "待ってよ、先生！"}));
}

TEST_F(Messages, CanHaveATransitionAndABanner) {
    show_message("%T(568,200,0,0,1,0,200,32)%セレナ村　朝\n\\K%N001%おはよう。\n\\E");
    run_frames(40);
    write_screenshot("message_banner");
    // The first page goes to the banner and not to the window. No key is pressed, so it also has
    // to give way to the second page by itself.
    EXPECT_EQ(app.top_msg[0], "セレナ村　朝");
    EXPECT_EQ(message_line(0), "おはよう。");
}

TEST_F(Messages, CanEndWithAChoice) {
    show_message(
        "%v%%N001%%lx020000%\n\\K%N001%どっちにする？\n\\s"
        "%c(SEL_MSG=1)%\\P干し肉\\P\n\\P甘いもの\\P\n\\P両方\\P\n\\C1\\U\n"
        "\\99000\n%N001%やっぱりね。\n\\E\n\\99001\n%N001%意外。\n\\E\n\\99002\n%N001%"
        "欲張り！\n\\E\n");
    run_frames(60);
    ASSERT_EQ(app.scr_msg_wait, kWaitForChoice);
    write_screenshot("message_choice");
    press(kDown);
    press(kSelect);
    run_frames(40);
    // Answers are counted from 0, so one press down gives 1, and the text goes on at the mark
    // `\99001`.
    EXPECT_EQ(get(app, saved::choice_answer), 1);
    EXPECT_EQ(message_line(0), "意外。");
}

/// While the player skips text, the window stays open between pages: otherwise it would flicker.
TEST_F(Messages, WindowStaysOpenWhileSkipping) {
    show_message(
        "%N000%そうか。\n\\K%m(w20)%\n\\K%N001%待って！\n\\K%m(w20)%\n\\K%N000%行こう。\n\\K\\E");
    run_frames(5);
    set(app, saved::is_skipping_text, 1);
    // One point of the window is remembered as a sample. If the window closed between two pages,
    // the picture behind it would show there.
    const rt::Rgba8 window = render_frame().at(1060, 620);
    int frames = 0;
    for (run_frames(); is_message_open(app) && frames < 60; ++frames, run_frames())
        EXPECT_EQ(render_frame().at(1060, 620).b, window.b) << frames;
    // A message that closed at once would skip the loop and its comparisons, so a few frames must
    // have passed.
    EXPECT_GT(frames, 5);
}

/// When players answer too late, the scene starts again and gives them more time, so that nobody is
/// stuck there.
TEST_F(Messages, RepeatedTimedChoiceAllowsMoreTime) {
    int before = 0;
    for (int time = 0; time < 3; ++time) {
        show_message(
            "%N001%頭を守って！\n\\s%c(SEL_MSG=1)%%c(HURRY=180)%\\P待つ\\P\n\\P守る\\P\n\\C0\\U\n"
            "\\99000\n%N001%けがをした。\n\\E\n\\99001\n%N001%よし。\n\\E\n");
        int frames = 0;
        for (; message_line(0) != "けがをした。" && frames < 2000; ++frames) run_frames();
        // No answer is given, so the first one is taken when the time is up. Each round shows the
        // same text and must last over 120 frames longer than the one before.
        EXPECT_GT(frames, before + 120);
        before = frames;
    }
}

TEST_F(Messages, TimeBarIsNoWiderThanTheAnswers) {
    constexpr int kMargin = 40;
    show_message(
        "%N001%頭を守って！\n\\s%c(SEL_MSG=1)%%c(BRIGHT)%%c(HURRY=270)%\\P待つ\\P\n"
        "\\P守る\\P\n\\C0\\U\n\\99000\n\\E\n\\99001\n\\E\n");
    while (app.scr_msg_wait != kWaitForChoice) run_frames();
    run_frames(5);
    const Point answer = answer_position(app, 0);
    const rt::Image picture = render_frame();
    // The bar is recognised by its red and green alone. The search runs from the left edge, a
    // little above the first answer.
    const auto is_time = [](const rt::Rgba8& c) { return c.r == 0xe9 && c.g == 0xbd; };
    int first = 0;
    while (first < 1136 && !is_time(picture.at(first, answer.y - 38))) ++first;
    // Reaching 1136 would mean that no bar was found, and the comparison below would then pass for
    // the wrong reason.
    EXPECT_LT(first, 1136);
    EXPECT_GT(first, answer.x - kMargin);
}

}  // namespace

/*
 * Checks the language of the map scripts from compiling to the effects in the running game. Most
 * tests hand a short script to `enter_map`, start a talk or an event, advance the frames and
 * compare the text shown, the saved values or the character tables. Others call the compiler
 * directly and look at its error text or at the `ScriptInfo` it fills in. Saved values outlive
 * `enter_map`, so within a test the order of setting, playing and expecting matters. The last
 * fixture also writes small map files, so that positions can be checked against walls.
 */
#include <set>

#include "field/actors/character_flags.h"
#include "field/actors/character_records.h"
#include "field/actors/drawing.h"
#include "party/gear.h"
#include "platform/sound.h"
#include "render/pattern_tables.h"
#include "script/choices.h"
#include "script/news_balloons.h"
#include "script/story_picture.h"
#include "script/triggers.h"
#include "state/features.h"
#include "support/paths.h"
#include "support/temporary_folder.h"
#include "town.h"

using namespace seirinki;

namespace {

struct Language : MapScriptTest {
    /// Plays the script of one person and returns what they say.
    std::string play_talk(const std::string& lines) {
        // `lines` becomes the body of the talk, so callers must indent each line by at least two
        // spaces and end it with a line break.
        enter_map("person 漁師 at 5 5 looks girl\ntalk 漁師\n" + lines);
        return talk_to();
    }
};

TEST_F(Language, PeopleSayALineForEachChapter) {
    // Conditions that follow each other form one chain, and the first that holds wins. With value
    // 4 at 100 the first line is said, and `else` is skipped although value 5 is below 10. The
    // line without a condition ends the chain, so `4 = 100` is tested on its own.
    const std::string lines =
        "  4 < 120: さむい。\n"
        "  5 >= 10 and no flag 229:\n"
        "    タミー：どう？\n"
        "    ：海が光る。\n"
        "  else: タミー：あたたかい。\n"
        "  ：波の音。\n"
        "  4 = 100: ：白い息。\n";
    set_saved_value(4, 100);
    EXPECT_EQ(play_talk(lines), "さむい。\n波の音。\n白い息。\n");
    set_saved_value(4, 120);
    EXPECT_EQ(play_talk(lines), "あたたかい。\n波の音。\n");
    set_saved_value(5, 10);
    // Value 4 is still 120, so the chain passes its first line and reaches the branch for value 5,
    // which says both of its lines.
    EXPECT_EQ(play_talk(lines), "どう？\n海が光る。\n波の音。\n");
    set(app, saved::save_byte(229), 1);
    // Value 5 is still 10, but `and` needs both parts: flag 229 is now set and the chain falls
    // through to `else`.
    EXPECT_EQ(play_talk(lines), "あたたかい。\n波の音。\n");
}

TEST_F(Language, Conditions) {
    set_saved_value(206, 300);
    set(app, saved::save_byte(413), 2);
    set(app, saved::gold, 100'000);
    set(app, saved::choice_answer, 1);
    set(app, saved::plant_timer_on[2], 1);  // planted more than a day ago
    // The item ヒールドロップ has number 0. One is enough for the plain condition but not for the one
    // that asks for 99.
    item_chk(app, 0, ItemAction::add);
    set(app, saved::open_warp_points[0], 1);
    // The results follow from the state set above. For example, `quest 13 done` holds because
    // quest 13 is kept in flag 413, where 2 means done.
    const struct {
        std::string condition;
        bool holds;
    } cases[] = {
        {"206 = 300", true},
        {"206 != 300", false},
        {"206 > 299", true},
        {"206 < 300", false},
        {"206 >= 300", true},
        {"206 <= 299", false},
        {"no 206 = 300", false},
        {"flag 413 = 2", true},
        {"flag 413", true},
        {"no flag 413", false},
        {"quest 13 done", true},
        {"quest 港へ runs", false},
        {"gold >= 100000", true},
        {"gold > 100000", false},
        {"item ヒールドロップ", true},
        {"item ヒールドロップ 99", false},
        {"no item 0", false},
        {"with タミー", true},
        {"206 = 300 and flag 413 = 1", false},
        {"chosen タミー", true},
        {"chosen nobody", false},
        {"sown 1", false},
        {"grown 2", true},
        {"visited セレナ村", true},
        {"visited ルント村", false},
        {"closest タミー", true},  // the first of those who trust him equally
        {"closest ラウル", false},
    };
    for (const auto& [condition, holds] : cases) {
        // An `if` with an `else` shows one of two texts, so a condition that is skipped altogether
        // can't pass for a false one.
        EXPECT_EQ(play_talk("  if " + condition + "\n    ：はい。\n  else\n    ：いいえ。\n"),
                  holds ? "はい。\n" : "いいえ。\n")
            << condition;
        // The same words follow `when` for a person and for an event, which must agree with `if`.
        enter_map("person 漁師 at 5 5 looks girl when " + condition + "\nevent 朝 again when " +
                  condition + "\n  ：はじまり。\n");
        // `makFlgIdx` holds the place of a person's record, and 0 means that the person isn't on
        // the map.
        EXPECT_EQ(app.makFlgIdx[kFirstPerson] != 0, holds) << condition;
        EXPECT_EQ(chk_event(app, 1) != kNoEvent, holds) << condition;
    }
}

TEST_F(Language, CommandsHaveTheirEffects) {
    set(app, saved::gold, 100);
    // The count is compared with the one before the talk, because the party may own some already.
    // Three are added and one is taken, which leaves two more.
    const int drops = item_get(app, 0);
    EXPECT_EQ(play_talk("  @gold -30\n  @item ヒールドロップ 3 · @take ヒールドロップ\n"
                        "  @value 206 1000 · @add 206 5 · @value 421 7\n"
                        "  @quest 13 done, 14 begins\n  ：よし。\n"),
              "よし。\n");
    EXPECT_EQ(get(app, saved::gold), 70);
    EXPECT_EQ(item_get(app, 0), drops + 2);
    EXPECT_EQ(saved_value(206), 1005);
    EXPECT_EQ(saved_value(421), 7) << "@value must store the number unchanged";
    // Both flags fit into one number: quest 13 is done (2) and quest 14 has begun (1), so 2 * 10 +
    // 1 = 21.
    EXPECT_EQ(saved_flag(413) * 10 + saved_flag(414), 21);
    EXPECT_EQ(saved_value(4), 85);
    EXPECT_EQ(saved_value(420), 18);
    EXPECT_EQ(saved_value(259), 31);
    // Four hours can't pass during the talk, so the plant counts as sown but not as grown. `off`
    // then clears the place, and `sown 1` no longer holds.
    EXPECT_EQ(
        play_talk("  @grow 1 4 hours\n  if sown 1 and no grown 1\n    ：芽だ。\n  @grow 1 off\n"
                  "  if no sown 1\n    ：土だ。\n"),
        "芽だ。\n土だ。\n");
}

TEST_F(Language, ScriptsCanDefineRecipes) {
    // The call puts 柵 in the place of WHAT and 3 in the place of TIMES. The recipe stores 4 and
    // adds 3, so its condition finds 7 and sets value 4 to 80. Any other result leaves value 4
    // alone.
    enter_map(
        "person 漁師 at 6 5 looks girl\n"
        "talk 漁師 · @pull 柵 3\n"
        "recipe pull WHAT TIMES\n"
        "  @here WHAT 4 · @add WHAT TIMES\n"
        "  if here WHAT = 7 · @value 4 80\n");
    begin_event(2, kTalk, kFirstPerson);
    // The script shows no text that could be compared, so the test gives it some frames and reads
    // the value it leaves behind.
    run_frames(20);
    EXPECT_EQ(saved_value(4), 80);
}

TEST_F(Language, ValuesOfRecipesMayContainTheParametersName) {
    // The argument begins with the parameter's own name. If the inserted word were searched again,
    // WHATEVER would become WHATEVEREVER, and so on without end.
    enter_map(
        "person 漁師 at 6 5 looks girl\n"
        "talk 漁師 · @pull WHATEVER\n"
        "recipe pull WHAT\n"
        "  @here WHAT 7\n"
        "  if here WHAT = 7 · @value 4 80\n");
    begin_event(2, kTalk, kFirstPerson);
    run_frames(20);
    EXPECT_EQ(saved_value(4), 80);
}

TEST_F(Language, ManyCommandsInARowAllRun) {
    std::string lines;
    // This gives 90 commands before the first text. Each raises a counter by one, so a command
    // that is lost or repeated shows in the sums.
    for (int i = 0; i < 45; ++i) lines += "  @add 206 1 · @gold 1\n";
    set_saved_value(206, 0);
    set(app, saved::gold, 0);
    EXPECT_EQ(play_talk(lines + "  ：おわり。\n"), "おわり。\n");
    EXPECT_EQ(saved_value(206), 45);
    EXPECT_EQ(get(app, saved::gold), 45);
}

TEST_F(Language, CommandsBeforeABattleTakeEffect) {
    enter_map("person 漁師 at 5 5 looks girl\ntalk 漁師\n  @value 206 3\n  @battle 155\n");
    begin_event(2, kTalk, kFirstPerson);
    // A few frames are enough for the request. The battle is checked while it is still only
    // requested, together with the value that the line before it wrote.
    run_frames(10);
    EXPECT_EQ(saved_value(206), 3);
    EXPECT_EQ(get(app, saved::feature_request_state), feature_state::requested);
    EXPECT_EQ(get(app, saved::monster_group), 155);
}

TEST_F(Language, PeopleCanHaveSeveralPositions) {
    // The two conditions leave a gap: at 71 neither `4 = 70` nor `4 >= 72` holds, and the girl
    // must be absent.
    const std::string script =
        "person 少女 at 5 6 looks girl when 4 = 70, at 25 34 faces up when 4 >= 72\n"
        "person 漁師 at 9 9 looks girl\n";
    const auto column = [&] {
        // The column is the byte at offset 4 of the record. A person who is absent has no record,
        // which gives 0 here.
        const int at = app.makFlgIdx[kFirstPerson];
        return at ? get_byte_code(app, at + 4) : 0;
    };
    for (const auto& [step, place] : {std::pair{60, 0}, {70, 5}, {71, 0}, {72, 25}}) {
        set_saved_value(4, step);
        enter_map(script);
        EXPECT_EQ(column(), place) << step;
        // The fisherman is read through the second number even when the girl is absent, so her
        // number has to stay reserved for her.
        EXPECT_EQ(get_byte_code(app, app.makFlgIdx[kFirstPerson + 1] + 4), 9)
            << "the second person must keep their number";
    }
}

TEST_F(Language, PropertiesOfPeopleAreParsed) {
    enter_map("person 少女 at 5 6 looks girl paces stares mirrored size 84 opacity 60\n");
    // This reads the record that the compiler produced. The table below goes one step further and
    // looks at the character that is made from such a record.
    const CharacterRecord girl = read_character(app, app.makFlgIdx[kFirstPerson]);
    EXPECT_EQ(girl.movement, movement::turns_around);
    EXPECT_EQ(girl.traits, trait::keeps_facing | trait::mirrored);
    EXPECT_EQ(girl.size, 84);
    EXPECT_EQ(girl.opacity, 60);

    // Each row holds only what its word changes. 1 is the movement of a person whose words name
    // none, the flags are those beyond `in_use`, and full opacity is 100.
    const struct {
        std::string word;
        int movement;
        std::uint32_t flags = 0, flags2 = 0;
        int opacity = 100;
    } cases[] = {
        {"passes", 8},
        {"holds-out", 9},
        {"returns", 10},
        {"paces", 11},
        {"vanishes", 12},
        {"settles", 13},
        {"drifts", 20},
        {"frozen", 1, character_flag::frozen},
        {"blinks", 1, character_flag::blinking},
        {"rigid", 1, character_flag::keeps_facing},
        {"stares frozen", 1, character_flag::keeps_facing | character_flag::frozen,
         character_flag2::scripts_can_turn},
        {"spins", 1, character_flag::spins_forwards},
        {"close-up", 1, character_flag::fades_with_zoom},
        {"shadowless", 1, character_flag::no_shadow},
        {"shadowless opacity 50", 1, character_flag::no_shadow, 0, 50},
        {"faces front", 1, 0, character_flag2::never_turns},
    };
    for (const auto& one : cases) {
        enter_map("person 少女 at 5 6 looks girl " + one.word + "\n");
        const int num = kFirstPerson;
        // Clearing both sets of flags first makes sure that the bits checked below come from this
        // record and not from an earlier case or from `enter_map`.
        app.gchr_flg[num] = app.gchr_flg2[num] = 0;
        gchr_Chara(app, num, read_character(app, app.makFlgIdx[num]));
        EXPECT_EQ(app.gchr_move_type[num], one.movement) << one.word;
        // `in_use` was cleared above as well, so `gchr_Chara` has to set it again along with the
        // flags of the word.
        EXPECT_EQ(static_cast<std::uint32_t>(app.gchr_flg[num]), character_flag::in_use | one.flags)
            << one.word;
        EXPECT_EQ(static_cast<std::uint32_t>(app.gchr_flg2[num]), one.flags2) << one.word;
        EXPECT_EQ(app.gchr_alpha[num], one.opacity) << one.word;
        // The direction is the same in all cases: `faces front` gives the one that people have
        // when the script names none.
        EXPECT_EQ(app.gchr_muki[num], 3) << one.word;
    }
}

TEST_F(Language, ScenesRememberWhatHasHappened) {
    // The state runs through the whole test: each fire adds 1 to value 206 as it leaves, and the
    // event waits until both have done so. The fisherman's four lines form one chain, in which the
    // first that holds is said.
    const std::string script =
        "person 火1 at 5 5 looks torch · 火2 at 7 5 looks torch · 漁師 at 9 9 looks fisher\n"
        "talk 火1 火2\n  ：消えた。\n  @gone · @add 206 1\n"
        "talk 漁師\n  once: はじめまして。\n  gone 火1 and gone 火2: ありがとう。\n"
        "  here 箱 = 2: 箱だ。\n  else: どうも。 · @here 箱 2\n"
        "event 朝 when 206 >= 2: 鐘が鳴る。\n";
    // People are numbered in the order in which the script lists them, also when one line lists
    // several.
    const int fire = kFirstPerson, other = fire + 1, fisher = fire + 2;
    set_saved_value(206, 0);
    enter_map(script);
    EXPECT_EQ(talk_to(fisher), "はじめまして。\n");
    // `once` is used up, no fire is gone and 箱 isn't 2 yet, so `else` is reached. It also sets 箱
    // to 2, which changes the next answer.
    EXPECT_EQ(talk_to(fisher), "どうも。\n");
    EXPECT_EQ(talk_to(fisher), "箱だ。\n");
    EXPECT_EQ(talk_to(other), "消えた。\n");
    EXPECT_NE(app.makFlgIdx[fire], 0);
    EXPECT_EQ(app.makFlgIdx[other], 0) << "the person who was talked to must leave";
    // Value 206 reaches 2 here, so the event can start when the map is entered again.
    talk_to(fire);
    enter_map(script);
    EXPECT_EQ(app.makFlgIdx[fire], 0) << "a person who has left must not return";
    // Entering the map has started the event by itself; the test only plays it to its end.
    EXPECT_EQ(finish_event(), "鐘が鳴る。\n");
    // The line about the two fires stands before the one about 箱, so it wins as soon as both are
    // gone.
    EXPECT_EQ(talk_to(fisher), "ありがとう。\n");
    enter_map(script);
    // Value 206 is still 2, so the condition alone would allow the event. It stays away because
    // the scene has been recorded as played.
    EXPECT_EQ(chk_event(app, 1), kNoEvent) << "the event must not start a second time";
}

TEST_F(Language, PeopleWhoAdvanceTheStoryHaveABalloon) {
    enter_map(
        "person 漁師 at 3 3 looks fisher\n"
        "talk 漁師\n  4 < 70: 魚だ。\n  once: 急げ。 · @advice 7\n  else: もう、言った。\n");
    // The balloons are worked out anew on each call. Events are counted from 1 and 0 means none,
    // while the list of balloons begins at 0, hence the `- 1`.
    const auto find_balloon = [&] {
        update_event_balloons(app);
        const int event = app.gchr_eve[kFirstPerson];
        return event > 0 ? int{get(app, saved::event_balloons[event - 1])} : 0;
    };
    set_saved_value(4, 60);
    // At 60 the fisherman would say the first line, which leads to nothing new, although a line
    // with `once` waits further down the chain.
    EXPECT_EQ(find_balloon(), 0);
    set_saved_value(4, 70);
    // At 70 the first line drops out and `once` is next. After the talk only `else` is left, and
    // the balloon has to go.
    EXPECT_GT(find_balloon(), 0);
    talk_to();
    EXPECT_EQ(find_balloon(), 0) << "the balloon must disappear after the talk";
    // A balloon doesn't depend on `once`: `@news` asks for it directly, and a line that changes
    // value 4 brings it too.
    for (const auto& [word, marked] : {std::pair{"@news", true}, {"@value 4 80", true}}) {
        enter_map("person 漁師 at 3 3 looks fisher\ntalk 漁師\n  ：魚だ。\n  " + std::string(word) +
                  "\n");
        EXPECT_EQ(find_balloon() > 0, marked) << word;
    }
}

TEST_F(Language, SharedLinesShowTheNameOfTheirSpeaker) {
    enter_map(
        "person 漁師 at 3 3 looks fisher · 商人 at 5 3 looks grocer · 漁師2 at 7 3 looks fisher\n"
        "talk 漁師 商人 漁師2\n  once: 塩をやろう。\n  else: 塩だ。\n");
    // The merchant is spoken to first and uses up `once` for all three, because they share one
    // talk. In the loop below they all say the second line.
    begin_event(2, kTalk, kFirstPerson + 1);
    EXPECT_EQ(message_line(0), "塩をやろう。");
    finish_event();
    std::vector<int> speakers;
    for (int person = kFirstPerson; person < kFirstPerson + 3; ++person) {
        begin_event(2, kTalk, person);
        EXPECT_EQ(message_line(0), "塩だ。");
        speakers.push_back(app.name_win_idx);
        finish_event();
    }
    // The person who looks like a grocer must have another name than the fishers. The first and
    // third person look alike and must share one name, although the script calls them 漁師 and 漁師2.
    EXPECT_NE(speakers[0], speakers[1]);
    EXPECT_EQ(speakers[0], speakers[2]);
}

TEST_F(Language, TimedChoiceContinuesWithoutAnAnswer) {
    enter_map(
        "person 漁師 at 5 5 looks girl\ntalk 漁師\n  : 右か？\n  ? 右\n    : そう。\n  ?2 ……\n"
        "    : おそい。\n");
    // `talk_to` picks the first answer by itself, and what it returns contains the chosen answer
    // as well as the reply.
    EXPECT_EQ(talk_to(), "右\nそう。\n");
    begin_event(2, kTalk, kFirstPerson);
    // No key is pressed here, so the time runs out and the script goes on in the branch marked
    // `?2`.
    run_frames(160);
    EXPECT_EQ(message_line(0), "おそい。");
    finish_event();
}

TEST_F(Language, StarredAnswersDontDarkenTheScreen) {
    // The star stands on both outer answers, while the choice nested in the second one has none.
    enter_map(
        "person 漁師 at 5 5 looks girl\ntalk 漁師\n  : どこへ？\n  ?* 前\n    : 前だ。\n"
        "  ?*< 横\n    : どう？\n    ? はい\n      : ああ。\n");
    begin_event(2, kTalk, kFirstPerson);
    // The limit keeps the test from hanging when the answers never appear; the expectations below
    // then fail.
    for (int i = 0; i < 300 && answer_count(app) == 0; ++i) run_frames();
    EXPECT_TRUE(app.has_bright_choice);
    EXPECT_GT(answer_position(app, 0).x, 568)
        << "the answers must be beside the picture, not on it";
    EXPECT_GT(answer_position(app, 1).y, answer_position(app, 0).y);
    finish_event();
    // The mark must not outlive the event, or it would still be set when the next choice opens.
    EXPECT_FALSE(app.has_bright_choice);
}

TEST_F(Language, StoryPictureFadesForTheNextSpeaker) {
    // The first speaker has a story picture. Each continuation below leads to タミー, and the picture
    // has to fade out when she speaks.
    const std::string begins =
        "person 漁師 at 5 5 looks girl\ntalk 漁師\n  ヴェスパ総長（静かに）：赤だよ。\n";
    // The next speaker is found directly, through another scene, or in the `else` branch. In the
    // last two, a line with いや stands nearer in the text but isn't played, so the order of play
    // counts and not the order of the lines.
    for (const std::string goes_on : {
             "  タミー：はい。\n",
             "  @scene 台所\nscene 広場\n  タミー：いや。\nscene 台所\n  タミー：はい。\n",
             "  if gold >= 1\n    タミー：いや。\n  else\n    タミー：はい。\n",
         }) {
        set(app, saved::gold, 0);
        enter_map(begins + goes_on);
        begin_event(2, kTalk, kFirstPerson);
        run_frames(10);
        // A positive step means that the picture is still fading in, and a negative one that it is
        // fading out.
        EXPECT_GT(app.story_image_opacity_step, 0) << goes_on;
        // The key is down in one frame out of twelve, so that each press is a new one and not a
        // key that is held. The limit ends the loop if the line never comes.
        for (int i = 0; i < 300 && message_line(0) != "はい。"; ++i)
            run_frames(1, i % 12 ? 0 : kSelect), begin_frame();
        // The sign of the step says something only once the second speaker is reached, so the test
        // stops here otherwise.
        ASSERT_EQ(message_line(0), "はい。");
        EXPECT_LT(app.story_image_opacity_step, 0) << goes_on;
        finish_event();
    }
}

TEST_F(Language, FadedOutSpeakerDoesNotReappear) {
    constexpr int kTsuzu = 67, kFades = 10;
    show_story_picture(app, kTsuzu, 1);
    draw_story_picture(app, true);
    ASSERT_GT(app.story_image_opacity, 0);
    draw_story_picture(app, false);
    // Picture 0 stands for none. The old picture has already been drawn as hidden, so one more
    // draw must settle on 0 at once and not play the ten steps of a fade.
    show_story_picture(app, 0, kFades);
    draw_story_picture(app, true);
    EXPECT_EQ(app.story_image, 0);
}

TEST_F(Language, BeatTimerPausesDuringMessages) {
    enter_map(
        "person 漁師 at 5 5 looks girl\ntalk 漁師 · ：やあ。\nevent 朝 · @beat 20 of 2 sound "
        "bell\n");
    // Counts the frames until value 48 reaches `beat`. A result of 60 means that it never did.
    const auto frames_until = [this](int beat) {
        int frames = 0;
        for (; saved_value(48) != beat && frames < 60; ++frames) run_frames(1), begin_frame();
        return frames;
    };
    // The timer may be anywhere in its beat, so this first wait only finds the start of beat 1.
    // From there the change back to 0 takes exactly the 20 frames of `@beat 20 of 2`.
    EXPECT_LT(frames_until(1), 60);
    EXPECT_EQ(frames_until(0), 20);
    begin_event(2, kTalk, kFirstPerson);
    // Beat 0 has just begun. While the message is open, 60 frames pass without a change, which is
    // as long as three beats.
    EXPECT_EQ(frames_until(1), 60)
        << "the timer that `@beat` starts must stand still while a message is open";
    finish_event();
    EXPECT_LT(frames_until(1), 60);
}

TEST_F(Language, MusicCanBeStoredAndRestored) {
    // Each call enters the map again, and both the music and what has been stored must survive
    // that. The calls below therefore depend on their order.
    const auto music_after = [&](const std::string& word) {
        play_talk("  " + word + "\n  ：……\n");
        return app.sys->shared_data.bgm_no;
    };
    constexpr int kFeast = 13, kHope = 11, kSilence = -1;
    EXPECT_EQ(music_after("@music 13"), kFeast);
    EXPECT_EQ(music_after("@music 17"), kFeast);  // 17 is a jingle: the music stays
    // `M099` silences the music and keeps its number, and `M098` brings it back.
    EXPECT_EQ(music_after("@code M099"), kSilence);
    EXPECT_EQ(music_after("@code M098"), kFeast);
    // `M097` and `M096` work as a pair as well: the music is stored, another piece plays in
    // between, and the stored one returns.
    music_after("@code M097");
    EXPECT_EQ(music_after("@music 11"), kHope);
    EXPECT_EQ(music_after("@code M096"), kFeast);
    EXPECT_EQ(music_after("@code M099"), kSilence);
    EXPECT_EQ(music_after("@party waits 1 *M98"), kFeast);  // as a command in a character's path
}

TEST_F(Language, EveryNamedSoundHasItsOwnFile) {
    std::set<std::string> reached;
    // Each row of names.txt is read as a kind, a name and a number. Other kinds of names are
    // skipped, so new rows for sounds and music are tested without a change here.
    std::istringstream lines(read_script("names.txt"));
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string kind, name;
        int number = -1;
        words >> kind >> name >> number;
        // Jingles are listed as music too, but they leave `bgm_no` as it was, so they can't be
        // checked in this way.
        const bool is_music = kind == "music" && !sound_name(number).starts_with("jin_");
        if ((kind != "sound" && !is_music) || name == "off" || name == "map") continue;
        // Both numbers are reset, so that a command without effect can't pass with the sound of an
        // earlier row.
        app.sys->plyKeepSe = app.sys->shared_data.bgm_no = -1;
        play_talk("  @" + kind + " " + name + "\n  ：……\n");
        EXPECT_EQ(is_music ? app.sys->shared_data.bgm_no : app.sys->plyKeepSe, number) << line;
        // `insert` reports false for a file that is already in the set, which catches two names
        // for one sound.
        EXPECT_TRUE(reached.insert(sound_name(number)).second) << line;
        EXPECT_TRUE(
            std::filesystem::exists(assets_folder() + "/sounds/" + sound_name(number) + ".ogg"))
            << line;
    }
    // If the list were empty or had another form, the loop would check nothing and pass. This
    // lower limit prevents that.
    EXPECT_GT(reached.size(), 60u);
}

TEST_F(Language, EveryNamedLookHasAnImage) {
    for (const std::string& name : script_names().all(bake::NameKind::look)) {
        const int image = std::stoi(script_names().find(bake::NameKind::look, name));
        const auto cut = pattern_lists(app).table("chr_ptn")[chr_pat_get(app, image, 3, 0)];
        // The size is tested before the third number is read, so a look without a usable entry
        // fails with its name.
        EXPECT_TRUE(cut.size() > 3 && cut[2] > 1) << name;
    }
}

TEST_F(Language, ScenesCanContinueInOtherScenes) {
    // `@scene` leaves the talk for good. With value 1 at 0 the line ここだ must not follow the scene,
    // although it stands after the `if`.
    enter_map(
        "person 漁師 at 5 5 looks girl\ntalk 漁師\n  if 1 = 0\n    ：行こう。\n    @scene 海\n"
        "  ：ここだ。\nscene 海: 海だ。\n");
    set_saved_value(1, 0);
    EXPECT_EQ(talk_to(), "行こう。\n海だ。\n");
    set_saved_value(1, 1);
    EXPECT_EQ(talk_to(), "ここだ。\n");
    // When the party comes from another map, value 454 may contain the number of a scene that
    // starts here.
    set_saved_value(454, bake::scene_id("海"));
    enter_map("scene 海: 海だ。\nevent 朝: 朝だ。\n");
    // The scene that was handed over is played before the map's own event.
    EXPECT_EQ(finish_event(), "海だ。\n朝だ。\n");
    // The number is used up, so entering the map again can't start the scene a second time.
    EXPECT_EQ(saved_value(454), 9999);
}

TEST_F(Language, ErrorsSuggestAFix) {
    const std::string person = "person 漁師 at 5 5 looks girl\n";
    // `told` is a part of the message, chosen to hold the advice or the line number. Where the
    // wrong word comes out of a recipe, the line is that of the call: in the last case 2, not the
    // line of the recipe. Percent signs are tested alone and in a pair, because two of them
    // enclose text as a code in a message does.
    const struct {
        std::string script, told;
    } cases[] = {
        {"persn 漁師 at 5 5 looks girl",
         "line 1: a line can't begin with 'persn'; did you mean person?"},
        {person + "person 漁師 at 6 6 looks girl", "line 2: the name 漁師 is already used"},
        {"person 漁師 at 5 5 looks gril", "did you mean girl?"},
        {"person 漁師 at five 5 looks girl", "'five' is neither a coordinate"},
        {"person 漁師 at 5 5 looks girl size 300", "expected 10 to 255 percent, not 300"},
        {"person 漁師 looks girl", "the position is missing; add \"at X Y\""},
        {"person 漁師 at 5 5 looks girl when 4 = x", "expected a number, not 'x'"},
        {"person 漁師 at 5 5 looks girl when moon = 1", "unknown condition 'moon'"},
        {person + "talk 魚師\n  ：あ。", "did you mean 漁師?"},
        {person + "talk 漁師\n  @walk タミー 5 5", "nobody on this map is called 'タミー'"},
        {person + "talk 漁師\n  @itme ヒールドロップ", "there is no @itme; did you mean item?"},
        {person + "talk 漁師\n  @item ヒルドロップ", "did you mean ヒールドロップ?"},
        {person + "talk 漁師\n  @words FACE=1,SH_MGS=1,1,0", "did you mean SH_MSG?"},
        {person + "talk 漁師\n  @gold 5 6", "unexpected '6'"},
        {person + "talk 漁師\n  @value 1000 5", "scripts can't change value 1000"},
        {person + "talk 漁師\n  @flag 700 1", "scripts can't change flag 700"},
        {person + "talk 漁師\n  @value fren 80", "there is no value 'fren'; did you mean fern?"},
        {"scene 海\n  @flag fihs-name 1", "line 2: there is no flag 'fihs-name'"},
        {person + "talk 漁師\n  こんにちは。", "this line has no speaker"},
        {person + "talk 漁師\n　　@gold 5", "indent this line with spaces"},
        {person + "talk 漁師\n  ＠gold 5", "begin this line with a half-width @"},
        {person + "talk 漁師\n  タミイ：やあ。", "did you mean タミー?"},
        {person + "talk 漁師\n  "
                  "：あああああああああああああああああああああああああああああああああああ",
         "exceeds the limit of 34 characters"},
        {person + "talk 漁師\n  : 50% off", "write a percent sign as ％"},
        {person + "talk 漁師\n  : 50% or 30% off", "write a percent sign as ％"},
        {person + "talk 漁師\n  : Un café", "no character for 'é'; write a similar one"},
        {person + "talk 漁師\n  : He\n    said: no", "text, write no space after its colon"},
        {person + "talk 漁師\n  : He\n    said：no", "write a colon inside a text as :"},
        {person + "talk 漁師\n  : Tea?\n  ?Yes please", "after the \"?\" and a space"},
        {"person Mary Ann at 5 5 looks girl", "'Ann' isn't an option such as"},
        {person + "talk 漁師\n  @scene 海", "this map has no scene 海"},
        {person + "talk 漁師\n  else\n    ：あ。", "no \"if\""},
        {person + "talk 漁師\n  seen 夜: あ。", "'夜' is neither an event of this map"},
        {"event 朝: あ。\nevent 朝: い。", "line 2: the name 朝 is already used"},
        {person + "talk 漁師\n  @who", "the question is missing"},
        {person + "talk 漁師\n  : どれ？\n  ?~ あ\n  ? い\n  ? う\n  ? え\n  ? お",
         "\"?~\" can shuffle only four answers"},
        {person + "talk 漁師\n  @grow 1 2 days", "expected hours or minutes"},
        {"scene 三つの穴\n  ：あ。\nscene すききらい\n  ：い。", "lead to the same number"},
        {person + "talk 漁師\n  @warp 世界 5 5 up\n  ：あ。", "line 4: this line is never reached"},
        {person + "talk 漁師\n  @warp セレナ村 5 5 up then 海", "has no scene 海"},
        {"way 1 1 1 1 to セレ村 2 2 up", "did you mean セレナ村?"},
        {"way 1 1 1 1 to セレナ村 2 2 north", "expected right, up, left or down, not 'north'"},
        {"event 朝 · @battle 999", "groups.txt has no group 999"},
        {person + "talk 漁師 · @pull\nrecipe pull\n  @itme 5", "line 2: there is no @itme"},
    };
    for (const auto& [script, told] : cases)
        EXPECT_THAT(compile_error(script), testing::HasSubstr(told)) << script;
    EXPECT_EQ(compile_error(person), "");
    // A line that is indented further goes on with the text above it and needs no speaker. It is
    // the counterpart of the two errors for `said`, where a colon makes the meaning unclear.
    EXPECT_EQ(compile_error(person + "talk 漁師\n  : Come\n    if you like.\n  : Bye."), "");
}

TEST_F(Language, FlagsKeepTheirNumbersInSaves) {
    bake::Names names = script_names();
    // Map 1 gets two rows of saved flags, each with its number, its description and the line on
    // which it stands in the file.
    names.saved_flags[1] = {{7, "漁師 once 1", 3}, {8, "", 4}};
    const auto flags = [&](const std::string& name) {
        bake::ScriptInfo info;
        bake::compile_script(
            "person " + name + " at 5 5 looks girl\ntalk " + name + "\n  once: あ。", names, 1,
            &info);
        return info.flags;
    };
    // The description is found in the list, so the flag keeps number 7 and doesn't get a new one.
    EXPECT_EQ(flags("漁師"), (std::map<std::string, int>{{"漁師 once 1", 7}}));
    EXPECT_NO_THROW(bake::check_saved_flags(names.saved_flags[1], flags("漁師")));
    try {
        bake::check_saved_flags(names.saved_flags[1], flags("船長"));
        FAIL() << "saves would forget what the renamed person has said";
    } catch (const std::runtime_error& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("saved_flags.txt:3: \"7 船長 once 1\""));
    }
}

TEST_F(Language, StoryValuesHaveNamesAndOwners) {
    // A row holds the kind, a number or range, a name, the scripts that may write it and its
    // meaning. `free` marks numbers that are still to be given out.
    const bake::StoryValues values(
        "value 168-170 free\nvalue 4 fern all: a chapter\nvalue 118 lamps 004: that burn\n"
        "flag 400-497 quest-0 all: how it stands\n");
    // Reads one write command as the script of `map` would contain it and returns the error, or an
    // empty text if it is allowed.
    const auto write_error = [&](const std::string& line, int map) -> std::string {
        const bake::ScriptLine source{1, 0, line};
        try {
            bake::WordReader words(source);
            values.check_write(words, bake::StoryValues::value,
                               values.read_id(words, bake::StoryValues::value), map);
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return "";
    };
    // The name of a range counts along with its numbers: quest-0 is 400, so quest-13 is 413.
    EXPECT_EQ(values.find(bake::StoryValues::flag, "quest-13"), 413);
    EXPECT_EQ(write_error("fern 80", 12), "");
    // Maps are counted from 0 here, but scripts from 1 in the rows and messages: map 3 is script
    // 004 and may write the lamps. Map 7, which is script 008, may not.
    EXPECT_EQ(write_error("lamps 1", 3), "");
    EXPECT_THAT(write_error("118 1", 7),
                testing::HasSubstr("value 118 is already used by script 004 (lamps: that burn)"));
    EXPECT_THAT(write_error("231 1", 7), testing::HasSubstr("add \"value 231 NAME 008: MEANING\""));
    // The free numbers come from the row 168-170, written out one by one.
    EXPECT_THAT(write_error("231 1", 7), testing::HasSubstr("free numbers: 168, 169, 170"));
    // Two names may share a number as long as no script owns both, as with 004 and 006.
    EXPECT_NO_THROW(
        bake::StoryValues("flag 498 lamp 004: it burns\nflag 498 river 006: it runs\n"));
    // Here the owners overlap: `all` includes 004, and the second list names it beside 006.
    for (const char* other : {"all", "006 004"}) {
        const std::string rows = "flag 498 prize 004: it was given\nflag 498 visit " +
                                 std::string(other) + ": she was met\n";
        EXPECT_THROW(bake::StoryValues{rows}, std::runtime_error) << other;
    }
}

TEST_F(Language, ReportsPeopleWhoAlwaysBlockTheWay) {
    bake::ScriptInfo info;
    bake::compile_script(
        "person 漁師 at 4 2.5 looks girl\n"
        "person 船長 at 5 2 looks girl when 1 >= 2, at 6 2\n"
        "thing 箱 at 7 2 looks door pushable\n",
        script_names(), 1, &info);
    // Only the fisherman is always there and in one place. The captain has two positions, and the
    // box can be pushed away.
    ASSERT_EQ(info.people.size(), 1U);
    EXPECT_EQ(info.people[0].name, "漁師");
    // Positions are counted in half cells, so that 4 and 2.5 become the whole numbers 8 and 5.
    EXPECT_EQ(std::pair(info.people[0].x, info.people[0].y), std::pair(8, 5));
}

TEST_F(Language, ReportsGatesOfTheStory) {
    bake::ScriptInfo info;
    bake::compile_script(
        "person 門番 at 4 2 looks union when 4 >= 70 · 犬 at 5 2 looks dog when 4 = 90\n"
        "touch 1 1 2 1 when 4 = 80 · @scene 港\n"
        "touch 2 1 2 1 sought when 4 = 80 · @scene 港\n"
        "touch 3 1 2 1 when 4 = 80 · ：海だ。\n"
        "touch 4 1 2 1 when 4 < 90\n  ：まだだよ。\n  @party left\n"
        "scene 港\n  ：船だ。\n  @scene 船\n"
        "scene 船\n  @value 4 90\n",
        script_names(), 1, &info);
    ASSERT_EQ(info.gates.size(), 1U);
    const bake::Gate& gate = info.gates[0];
    EXPECT_EQ(gate.line, 2);
    ASSERT_EQ(gate.people.size(), 1U);
    // At 80 the guard is there, since 80 >= 70, but the dog appears only at 90 and can't stand in
    // the way of this gate.
    EXPECT_EQ(gate.people[0].name, "門番");
    EXPECT_EQ(gate.blocked_areas.size(), 2U)
        << "`shut` must contain two places: one also begins the scene "
           "港, the other turns the party back";
}

TEST_F(Language, ReportsGatesThatLeadToEachOther) {
    bake::ScriptInfo info;
    // The steps are linked by the value 夜 of the map and not by a saved one: the talk sets 3,
    // which opens the first area; that sets 4, which opens the second, where the quest changes.
    bake::compile_script(
        "person お爺さん at 4 2 looks grandfather when here 夜 >= 1\n"
        "talk お爺さん\n  ：すう。\n  @scene 静か\n"
        "scene 静か\n  ：町が眠った。\n  @here 夜 3\n"
        "touch 1 1 2 1 when here 夜 = 3\n  ：まだ鳴っている。\n  @here 夜 4\n"
        "touch 7 1 2 1 when here 夜 = 4\n  ：おかえり。\n  @quest 16 done, 17 begins\n",
        script_names(), 1, &info);
    ASSERT_EQ(info.gates.size(), 2U);
    const bake::Gate& first = info.gates[0];
    // Bounds are in half cells like the positions of people: column 1 becomes 2, and column 7 of
    // the area that follows becomes 14.
    EXPECT_EQ(std::pair(first.bounds.x, first.next_bounds.x), std::pair(2, 14));
    // The grandfather sends the party to the first area, because the scene after his talk sets the
    // value that this area waits for.
    ASSERT_EQ(first.senders.size(), 1U);
    EXPECT_EQ(first.senders[0].name, "お爺さん");
}

/// Scripts on a map that the test draws: "." is grass, "#" a wall.
class MapScripts : public Language {
  protected:
    // Writes the three files from which the floor of a map is read. All rows must be as long as
    // the first, whose length alone is stored as the width.
    void write_map(const std::vector<std::string_view>& rows) {
        constexpr char kWall = 20;
        // Width and height take two bytes each with the low byte first. The high byte is fixed at
        // 0, which is enough for the small maps drawn here.
        const std::string size{static_cast<char>(rows[0].size()), 0, static_cast<char>(rows.size()),
                               0};
        std::string cells = size, levels = size, lands(140, '\0');
        for (const std::string_view row : rows) {
            for (const char what : row) {
                // A cell takes two bytes and holds 1 for a wall and 0 for grass, while its level
                // below takes a single byte.
                cells += {static_cast<char>(what == '#'), 0};
                levels += '\1';
            }
        }
        bake::write_file(stem() + "_cnv_mp.bin", cells);
        bake::write_file(stem() + "_3_cnv_mp.bin", levels);
        // The kinds of ground follow after 140 bytes, one for each number of a cell: 0 belongs to
        // grass and `kWall` to cell 1.
        bake::write_file(stem() + "_cel_cnv_mp.bin", lands + '\0' + kWall);
    }
    std::string stem() const { return (folder_.path() / "m0_map00").string(); }
    // Compiles a script for map 1 with the drawn floor and returns the error, or an empty text if
    // there is none. The names are copied, so other users of `script_names` don't get this floor.
    std::string map_error(const std::string& script) const {
        bake::Names names_with_floors = script_names();
        // The floors are made anew on each call, so files that a test writes between two calls are
        // taken into account.
        names_with_floors.floors =
            std::make_shared<bake::Floors>(folder_.path(), names_with_floors.maps);
        try {
            bake::compile_script(script, names_with_floors, 1);
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return "";
    }

  private:
    // Google Test makes a new fixture for each test, so each has a folder of its own and never
    // sees the map of another.
    const TemporaryFolder folder_;
};

TEST_F(MapScripts, PeopleMustStandOnPassableGround) {
    write_map({".#"});
    EXPECT_EQ(map_error("person 漁師 at 0 0 looks girl"), "");
    // A thing may stand in a wall, as a door does, but the next cases show that it must still be
    // on the map.
    EXPECT_EQ(map_error("thing 扉 at 1 0 looks door"), "");
    EXPECT_EQ(map_error("person 漁師 at 1 0 looks girl"), "line 1: nobody can stand at 1 0");
    EXPECT_EQ(map_error("thing 扉 at 2 0 looks door"), "line 1: 2 0 is outside the map");
    EXPECT_EQ(map_error("event 朝 · @warp here 1 0 up"), "line 1: nobody can stand at 1 0");
    // Cells after the name of a room are counted from the room's corner, but only on this map.
    bake::write_file(stem() + "_places.txt", "1 0 inn\n");
    // The corner of the room is at 1 0, so `inn 0 0` is the wall cell. The second position,
    // without a room, is still counted from the corner of the map.
    EXPECT_EQ(map_error("person 漁師 at inn 0 0 looks girl, at 0 0"),
              "line 1: nobody can stand at 1 0");
    // One cell further from the corner, 1 + 1 = 2 lies beyond the two columns of this map.
    EXPECT_EQ(map_error("event 朝 · @warp here inn 1 0 up"), "line 1: 2 0 is outside the map");
    EXPECT_THAT(map_error("way 0 0 1 1 to セレナ村 inn 0 0 up"),
                testing::HasSubstr("expected a column, not 'inn'"));
}

TEST_F(MapScripts, ScenesMustNotLeaveThePartyStuck) {
    // The top is open except for the wall at 4 1. Below the full row of walls lie a dead end of
    // two cells at 0 3 and a closed room of two by two cells at 3 3.
    write_map({"........",  //
               "....#...",  //
               "########",  //
               "..#..###",  //
               "###..###"});
    const auto stuck = [](int line, const std::string& place) {
        return "line " + std::to_string(line) + ": this leaves the party at " + place +
               ", where it is stuck";
    };
    // An empty text means that the script is accepted. The place 3.2 1.4 is wedged between the
    // wall at 4 1 and the row below it, and moves add up: from 3 1, right 0.2 and down 0.4 lead
    // there too. The line in an error is that of the move that left the party stuck, even if the
    // script goes on in another scene.
    const struct {
        const char* script;
        std::string told;
    } cases[] = {
        {"event 朝 · @party to 3 1", ""},
        {"event 朝 · @party to 3.2 1.4", stuck(1, "3.2 1.4")},
        {"event 朝 · @party at 3.2 1.4", stuck(1, "3.2 1.4")},
        {"event 朝\n  @party to 3 1\n  @party right 0.2, down 0.4, looks up", stuck(3, "3.2 1.4")},
        // The party is stuck only while walking or only while running, because the area in which it
        // collides with walls has a different height in each case.
        {"event 朝 · @party to 3.9 1.1", stuck(1, "3.9 1.1")},
        // Partly inside a wall, but able to walk away.
        {"event 朝 · @party to 3.5 1", ""},
        {"event 朝 · @party to 3 1.5", ""},
        // Corners without a way out.
        {"event 朝 · @party to 0 3", stuck(1, "0 3")},
        {"event 朝 · @warp here 1 3 up", stuck(1, "1 3")},
        {"event 朝 · @warp セレナ村 1 3 up", stuck(1, "1 3")},
        {"way 0 0 1 1 to セレナ村 1 3 up", stuck(1, "1 3")},
        // A closed room with more space is allowed: characters may be locked up there.
        {"event 朝 · @party to 3 3", ""},
        // The party is moved again later, in the same scene or in the one that follows.
        {"event 朝\n  @party to 3.2 1.4\n  ：ふう。\n  @party to 3 1", ""},
        {"event 朝\n  @party to 3.2 1.4\n  @scene 昼\nscene 昼\n  @party up 1", ""},
        {"event 朝\n  @party to 3.2 1.4\n  @scene 昼\nscene 昼\n  ：ふう。", stuck(2, "3.2 1.4")},
        // The player can move the party in between, or only one of the answers moves it on. In the
        // last case, it is moved on after both branches.
        {"event 朝\n  @party to 3.2 1.4\n  @until 1 = 2\n  @party to 3 1", stuck(2, "3.2 1.4")},
        {"event 朝\n  @party to 3.2 1.4\n  ：行く？\n  ? うん\n    @party to 3 1\n  ? いや\n    "
         "：え。",
         stuck(2, "3.2 1.4")},
        {"event 朝\n  @party to 3.2 1.4\n  if 1 = 2\n    ：え。\n  else\n    ：お。\n  @party to 3 "
         "1",
         ""},
    };
    for (const auto& [script, expected] : cases) EXPECT_EQ(map_error(script), expected) << script;
}

}  // namespace

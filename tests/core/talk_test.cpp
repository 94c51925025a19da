/*
 * Tests talks in a running game: when they are saved, how page turns and held keys act, and what
 * becomes of a walk that a message interrupts. start_message puts a text of the test's own into
 * the script data, so most tests need no scene from the story. VillageGame supplies a party in the
 * village, and Question adds a message that ends in three answers. Input and frames alternate,
 * since the game reacts to input as it runs.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <string>

#include "devtools/start_point.h"
#include "field/actors/character_table.h"
#include "platform/saves.h"
#include "script/choices.h"
#include "script/message.h"
#include "script/message_pages.h"
#include "state/save_layout.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

/// Shows a message, as a scene would.
void start_message(GameLib& app, std::string text) {
    // Lines in the script data end with a zero byte, which the tests write as a line break.
    std::ranges::replace(text, '\n', '\0');
    // The text goes behind the script already there. The index must be taken before the size
    // grows, as it has to point at the start of the text. The text must fit into the rest of
    // scr_data.
    std::ranges::copy(text, app.scr_data.begin() + app.all_scr_size);
    app.scr_msg_idx = app.all_scr_size;
    app.all_scr_size += static_cast<int>(text.size());
    scr_msg_clr(app);
}

struct VillageGame {
    VillageGame() {
        game.go_to_village();
        game.run_frames(60);
    }
    std::pair<int, int> party_position() const {
        return {app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]};
    }
    /// Reads on until the message is over.
    void read_to_end() {
        // A message that never ends fails the assertion after 40 presses instead of hanging the
        // test.
        for (int i = 0; i < 40 && is_message_open(app); ++i) {
            game.press(rt::Key::enter);
            game.run_frames(20);
        }
        ASSERT_FALSE(is_message_open(app));
    }
    // Tests unpack game and app with a structured binding, so another field here would break them.
    Game game;
    // Refers into game, which must therefore be declared first.
    GameLib& app = game.app;
};

/// Closes the window while this message is shown, and returns the gold in the automatic save. 777
/// means that the game kept what happened during the message.
int gold_after_closing(const std::string& text) {
    // Declared before the games so that it outlives both and the second finds what the first has
    // saved.
    const TemporaryFolder storage;
    const auto begin = [&] {
        return std::make_unique<Game>(Game::Options{.storage = storage.path()});
    };
    auto game = begin();
    game->go_to_village();
    game->run_frames(60);
    set(game->app, saved::event_running, 1);
    start_message(game->app, text);
    game->run_frames(30);
    set(game->app, saved::gold, 777);
    // Destroying the game closes it. Without this line, the assignment below would build the
    // second game while the first still existed.
    game.reset();
    game = begin();
    const auto saved = std::make_unique<SavedGame>();
    if (read_slot(game->app, kAutoSlot, *saved) != SlotState::saved) return 0;
    // The event was running when the game closed, but the save must not say so.
    EXPECT_EQ(get(*saved, saved::event_running), 0);
    return get(*saved, saved::gold);
}

TEST(Talk, ClosingTheWindowDuringATalkSavesOnlyInShops) {
    // The SH_MSG command is what makes the first text a shop's message.
    EXPECT_EQ(gold_after_closing("%c(SH_MSG=1,0,0)%%N999%Welcome.\n\\E"), 777);
    EXPECT_NE(gold_after_closing("%N999%You are the last of us.\n\\E"), 777);
}

TEST(Talk, EndOfASceneIsSavedEvenIfAKeyIsHeld) {
    VillageGame village;
    auto& [game, app] = village;
    game.run_frames(100);
    set(app, saved::event_running, 1);
    game.run_frames(30);
    set(app, saved::gold, 777);
    const auto start = village.party_position();
    game.send_key(rt::Key::right, true);
    game.run_frames(30);
    // A running event holds the party still although the key is down.
    EXPECT_EQ(village.party_position(), start);
    set(app, saved::event_running, 0);
    // The key is still held, so the end of the event alone must let the party walk, and the
    // automatic save must be written all the same.
    game.run_frames(40);
    EXPECT_NE(village.party_position(), start)
        << "the party should be able to walk as soon as the talk is over";
    const auto saved = std::make_unique<SavedGame>();
    ASSERT_EQ(read_slot(app, kAutoSlot, *saved), SlotState::saved);
    EXPECT_EQ(get(*saved, saved::gold), 777);
}

TEST(Talk, DoublePressTurnsOnlyOnePage) {
    VillageGame village;
    auto& [game, app] = village;
    start_message(app, "%N999%One.\n\\K%N999%Two.\n\\K%N999%Three.\n\\E");
    game.run_frames(60);
    // Two presses with only 5 frames between them. The first leads to the second page, and the
    // other must not go on to the third.
    for (const bool down : {true, false, true, false}) {
        game.send_key(rt::Key::enter, down);
        game.run_frames(down ? 10 : 5);
    }
    EXPECT_TRUE(app.scr_msg[0].ends_with("Two.")) << app.scr_msg[0];
}

TEST(Talk, CanBeginRightAfterALeaderChange) {
    Game game;
    GameLib& app = game.app;
    start_in_story(game.machine, app,
                   {.cell = {{2, 31, 15}}, .facing = "up", .quest = 12, .party = "3"},
                   assets_folder() + "/story/quests.txt");
    game.run_frames(200);
    game.press(rt::Key::b);
    // Without a leader change in progress, the loop below would end at once and the test would
    // prove nothing.
    ASSERT_NE(app.top_chg_flg, 0);
    while (app.top_chg_flg != 0) game.run_frames();
    game.press(rt::Key::enter);
    game.run_frames(12);
    EXPECT_TRUE(is_message_open(app));
}

constexpr int kRouteX = 568, kRouteY = 560;

TEST(InterruptedRoute, ContinuesAfterAMessageUnlessAKeyIsPressed) {
    // Each walk has its own village and the same click. meanwhile interrupts it after 10 frames,
    // and the result is where the party stands 200 frames after that.
    const auto walk = [](auto meanwhile) {
        VillageGame village;
        village.game.click(kRouteX, kRouteY);
        village.game.run_frames(10);
        meanwhile(village);
        village.game.run_frames(200);
        return village.party_position();
    };
    const auto show_two_pages = [](VillageGame& village) {
        start_message(village.app, "%N999%Look!\n\\K%N999%A star.\n\\E");
        village.game.run_frames(30);
    };
    // A walk without interruption shows where the route ends.
    const auto goal = walk([](VillageGame&) {});
    EXPECT_EQ(walk([&](VillageGame& village) {
                  show_two_pages(village);
                  village.read_to_end();
              }),
              goal);
    // The path leads to a floor plate, on which another character steps first.
    EXPECT_EQ(walk([&](VillageGame& village) {
                  constexpr int kPlate = 2, kLiesThere = 2;
                  GameLib& app = village.app;
                  app.gchr_char_type[kPlate] = kLiesThere;
                  app.gchr_move_type[kPlate] = 0;
                  set_character_position(app, kPlate, goal.first, goal.second);
                  app.ply_next_talk_id = kPlate;
                  set(app, saved::event_target, kPlate);
                  show_two_pages(village);
                  village.read_to_end();
              }),
              goal);
    EXPECT_NE(walk([&](VillageGame& village) {
                  // The key is pressed while the message is still open, and it must cancel the
                  // route all the same.
                  show_two_pages(village);
                  village.game.press(rt::Key::right);
                  village.read_to_end();
              }),
              goal);
}

TEST(InterruptedRoute, IsNotStartedByAClickThatClosesAMessage) {
    VillageGame village;
    auto& [game, app] = village;
    const auto start = village.party_position();
    start_message(app, "%N999%Look!\n\\E");
    game.run_frames(90);
    // The message closes while the button is still down, so neither the release nor the quick
    // click after it may send the party walking.
    game.send_mouse(true, kRouteX, kRouteY);
    game.run_frames(40);
    EXPECT_FALSE(is_message_open(app));
    game.send_mouse(false, kRouteX, kRouteY);
    game.run_frames(10);
    game.click(kRouteX, kRouteY);  // the message is already closed
    game.run_frames(60);
    EXPECT_EQ(village.party_position(), start);
}

// As a fixture, it is built anew for each TEST_F, so every test has its own game and question.
struct Question : testing::Test, VillageGame {
    Question() {
        start_message(app,
                      "%N999%Look!\n\\K%N999%Which?\n\\s%c(BRIGHT=1)%%c(SEL_MSG=1)%"
                      "\\PA\\P\n\\PB\\P\n\\PC\\P\n\\C1\\U\n"
                      "\\99000\n%N999%1\n\\E\n\\99001\n%N999%2\n\\E\n\\99002\n%N999%3\n\\E\n");
        game.run_frames(60);
        game.press(rt::Key::enter);
        // Goes frame by frame to stop as soon as all three answers are there, because the tests
        // check input from that moment on.
        for (int i = 0; i < 200 && answer_count(app) < 3; ++i) game.run_frames(1);
        EXPECT_EQ(answer_count(app), 3);
        game.run_frames(1);  // now the answers are drawn
        set(app, saved::choice_answer, kNone);
    }
    // Runs 30 frames first, so that the game can take in the last input.
    int answer() {
        game.run_frames(30);
        return get(app, saved::choice_answer);
    }
    // Lies outside the answers 0 to 2, so it can only mean that none was chosen.
    static constexpr int kNone = 7;
};

TEST_F(Question, AcceptsInputFromItsFirstFrame) {
    game.press(rt::Key::down);
    EXPECT_EQ(app.sel_idx, 1);
    EXPECT_EQ(answer(), kNone);
    const Point last = answer_position(app, 2);
    game.click(last.x + 20, last.y + 10);
    EXPECT_EQ(answer(), 2);
}

TEST_F(Question, AHeldKeyStopsAtTheLastAnswer) {
    // The first round holds the key for 50 frames, enough to run past the end if holding wrapped
    // around. The second is a short press of 2 frames.
    for (const int reached : {2, 0}) {  // from the last answer, a new press goes on to the first
        game.send_key(rt::Key::down, true);
        game.run_frames(reached == 2 ? 50 : 2);
        game.send_key(rt::Key::down, false);
        game.run_frames(2);
        EXPECT_EQ(app.sel_idx, reached);
    }
}

TEST_F(Question, CanBeAnsweredByAClickAtOnce) {
    const Point second = answer_position(app, 1);
    game.click(second.x + 20, second.y + 10);
    EXPECT_EQ(answer(), 1);
}

TEST_F(Question, IsNotAnsweredByRepeatedPageTurns) {
    // Six presses 2 frames apart, as from someone hurrying through the pages, must not choose
    // anything. After the 30 quiet frames in answer(), a single press does.
    for (int i = 0; i < 6; ++i) {
        game.press(rt::Key::enter);
        game.run_frames(2);
    }
    EXPECT_EQ(answer(), kNone);
    game.press(rt::Key::enter);
    EXPECT_EQ(answer(), 0);
}

}  // namespace
}  // namespace seirinki

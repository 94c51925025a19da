// Saving and loading as the player does it: slots, questions, and a game that is back again.

#include <gtest/gtest.h>

#include <filesystem>

#include "party/quest_lists.h"
#include "party/roster.h"
#include "platform/saves.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/item_phase.h"
#include "ui/screen_stage.h"
#include "ui/screens/screens.h"

namespace {

using namespace seirinki;
using namespace XdGUI;

// Starts a game with known values. The gold of 1234 is what the tests look for in saves, so they
// change it to 5 after saving to tell a loaded game from the running one.
struct SaveScreen : testing::Test {
    ScreenStage stage;
    GameLib& app = stage.app;

    SaveScreen() {
        add_game_screens(app);
        stage.game.start_game(5);
        // The values below come after the reset, which could otherwise overwrite them. The play
        // time of 5,025,000 ms is 1 hour, 23 minutes and 45 seconds, easy to recognise on a
        // screenshot.
        hen_player_reset(app);
        set(app, saved::quest_states[4], quest_state::under_way);
        set(app, saved::play_time_ms, 5'025'000);
        set(app, saved::location, 1);
        set(app, saved::gold, 1234);
    }

    void open_page(int page) {
        Bridge::XdGUIBegin(app, {.screen = EPrefab::MenuSystemTab, .layer = 4, .phase = page});
        stage.run_frames(40);
    }
    // Taps on the parts of the screen.
    void tap_slot(int slot) { tap(430, 521 - 83 * static_cast<float>(slot)); }
    void tap_load_tab() { tap(109, 471); }
    void press_yes() { tap(428, 260); }
    // Waits after each tap, so that a dialog has opened or closed before the test looks at it or
    // taps again.
    void tap(float x, float y) {
        stage.tap(x, y);
        stage.run_frames(20);
    }
    template <class Key>
    void press(Key key) {
        stage.press(key);
        stage.run_frames(20);
    }

    bool is_dialog_open() { return Bridge::IsDialogRunning(app); }
    // Reads the slot itself and not the running game. Slots that are empty or can't be read give
    // −1, which no test uses as an amount of gold.
    int saved_gold(int slot) {
        SavedGame game;
        return read_slot(app, slot, game) == SlotState::saved ? get(game, saved::gold) : -1;
    }
};

TEST_F(SaveScreen, SavesAndLoadsByTouch) {
    open_page(SystemTabPha::SaveMenu);
    // Slots are 83 units apart and y points up, so slot 2 is tapped at 521 − 2 × 83 = 355.
    tap_slot(2);
    EXPECT_FALSE(is_dialog_open()) << "the first tap should only select the slot";
    tap_slot(2);
    stage.write_screenshot("save_question");
    press_yes();
    EXPECT_TRUE(is_dialog_open()) << "a message should confirm that the game was saved";
    // The middle of the 1136 × 640 screen; the message has no buttons that would have to be hit.
    tap(568, 320);
    EXPECT_FALSE(is_dialog_open());
    EXPECT_EQ(saved_gold(2), 1234);
    stage.write_screenshot("save");

    set(app, saved::gold, 5);
    // One tap is enough to ask this time, because the slot is still selected from before.
    tap_slot(2);
    stage.write_screenshot("save_over");
    tap(708, 260);
    EXPECT_EQ(saved_gold(2), 1234) << "answering no should leave the save alone";

    tap_load_tab();
    stage.write_screenshot("load");
    // The selection survives the change of tabs, so a single tap asks here as well.
    tap_slot(2);
    press_yes();
    EXPECT_EQ(get(app, saved::gold), 1234);
    EXPECT_EQ(app.gamPha, kPhaseMapChange);
    EXPECT_FALSE(Bridge::IsActive(app)) << "the screens should close when a game is loaded";
}

TEST_F(SaveScreen, KeysContinueFromTheTappedSlot) {
    open_page(SystemTabPha::SaveMenu);
    tap_slot(2);
    // The first key after a touch moves on from slot 2 at once instead of only showing the cursor.
    press(rt::Key::down);
    EXPECT_EQ(app.sys->select_save_no, 3);
}

TEST_F(SaveScreen, SavesAndLoadsByKey) {
    press(rt::Key::up);  // switches to keys, so that the cursor is shown
    open_page(SystemTabPha::SaveMenu);
    press(rt::Key::right);  // from the tabs to the list
    // From slot 0 to slot 1, whose gold is checked below.
    press(rt::Key::down);
    stage.write_screenshot("save_by_key");
    press(rt::Key::enter);
    ASSERT_TRUE(is_dialog_open());
    press(rt::Key::enter);  // yes is selected first, since the slot is empty
    stage.run_frames(20);   // time to read the message that it is done
    press(rt::Key::enter);
    EXPECT_EQ(saved_gold(1), 1234);

    set(app, saved::gold, 5);
    press(rt::Key::left);
    press(rt::Key::down);  // to the tab for loading
    press(rt::Key::right);
    stage.write_screenshot("load_by_key");
    press(rt::Key::enter);
    // The question about loading starts on no, so the cursor has to go left to yes first.
    press(rt::Key::left);
    press(rt::Key::enter);
    EXPECT_EQ(get(app, saved::gold), 1234);
    EXPECT_FALSE(Bridge::IsActive(app));
}

TEST_F(SaveScreen, FailuresAreReported) {
    const std::string records = stage.game.sys.mem_path + "savedata";
    // A folder in place of the record: nothing can be written there.
    std::filesystem::create_directory(records + "2");
    save_manually(app, 1);
    std::filesystem::resize_file(records + "3", 1000);
    save_manually(app, 2);

    open_page(SystemTabPha::LoadOnly);
    // Nothing was saved in slot 4. The second tap would ask if the slot could be loaded.
    tap_slot(4);
    tap_slot(4);
    EXPECT_FALSE(is_dialog_open()) << "an empty slot shouldn't be loadable";
    tap_slot(1);
    tap_slot(1);
    stage.write_screenshot("load_damaged");
    EXPECT_TRUE(is_dialog_open());
    // Closes the message together with the page, so that the next page starts without a dialog.
    Bridge::XdGUIEnd(app);
    stage.run_frames(20);

    open_page(SystemTabPha::SaveMenu);
    tap_slot(0);
    tap_slot(0);
    press_yes();
    stage.write_screenshot("save_failed");
    EXPECT_EQ(saved_gold(0), -1);

    std::filesystem::remove(records + "2");  // as when a disk is back
    // This tap only closes the message about the failure. Slot 0 stays selected, so the next one
    // asks again, and saving works now that the folder is gone.
    tap_slot(0);
    EXPECT_FALSE(is_dialog_open());
    tap_slot(0);
    press_yes();
    EXPECT_EQ(saved_gold(0), 1234);
}

}  // namespace

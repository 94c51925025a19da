/*
 * Checks how the keyboard focus moves between a list, the tabs beside it, neighbouring widgets and
 * pages that open over a screen. The fixture opens a plain screen whose controller, `Listener`,
 * records the commands it receives, and registers two widgets as its list. Tests add tabs, press
 * keys and then look at the focus, at the recorded commands and at `cursor` and `confirmed`, which
 * the callbacks fill. Many steps wait some frames, since keys shortly after a change are ignored
 * on purpose.
 */
#include <gmock/gmock.h>

#include "input/keys.h"
#include "state/game_system.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/focus_auto.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/pages.h"
#include "ui/framework/screen_state.h"
#include "ui/screen_stage.h"

namespace {

using namespace seirinki::XdGUI;
using testing::ElementsAre;
using Dir = ESelectableDir;

// A widget without an object on the screen. The focus can be tested with it, but positions have to
// be set by hand.
struct Widget : ISelectable {
    rt::Object* Root() const override { return nullptr; }
};

/// Records the commands that lists and tabs send to each other.
struct Listener : ControllerBase {
    using ControllerBase::ControllerBase;
    // Static because the screen creates its controller itself and the tests have no instance at
    // hand. The values outlive a test, so the fixture clears the commands, and tests that set a
    // flag set it back.
    static inline std::vector<std::pair<ECommand, int>> commands;
    static inline bool handles_back = false, replaces_list = false;
    bool Back() override { return handles_back; }
    void RecieveCommand(ECommand command, int param) override {
        commands.emplace_back(command, param);
        // Acts like a screen that throws its list away while the tabs are being switched, so the
        // removal happens inside the command.
        if (command == ECommand::TabAdd && replaces_list) InputFocus::FocusRemove(app, 0);
    }
};

/// A list of two widgets on layer 0 with three tabs beside it.
struct TabMode : testing::Test {
    ScreenStage stage;
    seirinki::GameLib& app = stage.app;
    Widget first, second;
    std::vector<bool> cursor;
    int confirmed = 0;

    TabMode() {
        add_screen<ViewBase, Listener>(app, "Listener");
        Bridge::XdGUIBegin(app, {.screen = EPrefab::Game01_Yobi_14, .cname = "Listener"});
        Listener::commands.clear();
        stage.press(rt::Key::up);  // switches to keys, so that the cursor is shown
        stage.run_frames(10);
        // Links the two widgets for up and down, so left and right remain for going to the tabs
        // and back.
        InputFocus::ButtonKeyConnectUD({&first, &second});
        add_list();
    }
    void add_list() {
        for (Widget* widget : {&first, &second}) {
            InputFocus::SetFocusAdd(app, 0, *widget, [this] { ++confirmed; });
        }
        InputFocus::FocusSet(app, &first);
    }
    void add_tabs(bool empty_list = false) {
        InputFocus::SetTabChageData(
            app, 0, 3, [this](bool shown) { cursor.push_back(shown); }, empty_list);
    }
    bool is_tab_focused() { return InputFocus::GetIsTabMode(app, 0); }
    std::vector<std::pair<ECommand, int>> take_commands() {
        // Empties the record as well, so each check sees only the commands since the last one.
        return std::exchange(Listener::commands, {});
    }
};

TEST_F(TabMode, TheTabsTakeTheFocusAndGiveItBack) {
    add_tabs();
    // Adding the tabs moves the focus to them at once and tells the callback that the cursor isn't
    // shown.
    EXPECT_TRUE(is_tab_focused());
    EXPECT_THAT(cursor, ElementsAre(false));
    EXPECT_THAT(take_commands(), ElementsAre(std::pair(ECommand::TabSelectMode, 1)));

    stage.press(rt::Key::down);
    EXPECT_THAT(take_commands(), ElementsAre(std::pair(ECommand::TabAdd, 1)));
    EXPECT_EQ(InputFocus::Focused(app), &first) << "the list's selection shouldn't move";
    stage.press(rt::Key::right);
    EXPECT_TRUE(is_tab_focused())
        << "a key press right after the tabs were switched shouldn't move the focus to the list";
    // Enough frames for the pause after switching tabs to pass. The same key press now leads to
    // the list.
    stage.run_frames(7);
    stage.press(rt::PadButton::right);
    EXPECT_FALSE(is_tab_focused());
    EXPECT_THAT(cursor, ElementsAre(false, true));

    stage.press(rt::PadButton::down);
    EXPECT_EQ(InputFocus::Focused(app), &second);
    stage.run_frames(7);
    Driver::state(app).isTabLock = true;
    stage.press(rt::Key::left);
    EXPECT_FALSE(is_tab_focused()) << "locked tabs shouldn't take the focus";
    Driver::state(app).isTabLock = false;
    stage.press(rt::Key::left);
    EXPECT_TRUE(is_tab_focused());
    stage.press(rt::Key::enter);
    // On the tabs, enter only goes back to the list. It takes a second one to confirm the widget
    // there, as `confirmed` shows.
    EXPECT_FALSE(is_tab_focused());
    EXPECT_EQ(confirmed, 0);
    stage.press(rt::Key::enter);
    EXPECT_EQ(confirmed, 1);
    // Only the press is sent, without a release, so the key stays held for the rest of the test.
    stage.send_event({.kind = rt::DeviceEvent::Kind::key,
                      .code = static_cast<int>(rt::Key::right),
                      .down = true});
    EXPECT_TRUE(InputFocus::SetTryTabSelectMode(app, 0))
        << "the back key should lead to the tabs first";
    // The tabs already have the focus, so there is nothing left to do and the back key is free to
    // close the screen.
    EXPECT_FALSE(InputFocus::SetTryTabSelectMode(app, 0));
    // Long enough for a held key to repeat, which would lead from the tabs to the list if repeats
    // counted.
    stage.run_frames(40);
    EXPECT_TRUE(is_tab_focused())
        << "a key that is held shouldn't move the focus from the tabs to the list";
}

TEST_F(TabMode, AnEmptyListLeavesTheFocusToItsTabs) {
    add_tabs(true);
    stage.press(rt::Key::right);
    EXPECT_TRUE(is_tab_focused());
    stage.press(rt::Key::enter);
    EXPECT_TRUE(is_tab_focused());
    // With an empty list, enter isn't used up for leaving the tabs and reaches the action of the
    // selected widget.
    EXPECT_EQ(confirmed, 1);
}

TEST_F(TabMode, AListThatRunsEmptyHandsTheFocusToItsTabs) {
    add_tabs();
    stage.press(rt::Key::right);
    ASSERT_FALSE(is_tab_focused());
    // The list was set up with entries and becomes empty later, so the focus has to move without
    // any key.
    InputFocus::SetNonListDataMode(app, 0, true);
    EXPECT_TRUE(is_tab_focused());
}

TEST_F(TabMode, SwitchingTabsKeepsTheFocusInTheTabs) {
    add_tabs();
    Listener::replaces_list = true;
    stage.press(rt::Key::down);
    // Set back right away, so that the next switch leaves the list alone.
    Listener::replaces_list = false;
    EXPECT_TRUE(is_tab_focused());
    add_list();
    add_tabs();
    stage.press(rt::Key::down);
    // The same removal as before, but after the switch has finished. Only a removal during the
    // switch lets the tabs keep the focus.
    InputFocus::FocusRemove(app, 0);
    EXPECT_FALSE(is_tab_focused())
        << "the list wasn't removed by switching tabs, so the tabs shouldn't keep the focus";
}

TEST_F(TabMode, FailingWidgetDoesNotBlockOthers) {
    // `first` is registered once more, on layer 1, with a callback that throws. Moving the focus
    // must still reach `second`.
    InputFocus::FocusAdd(app, 1, first, [](bool) { throw std::runtime_error("broken"); }, {});
    InputFocus::FocusSet(app, &second);
    EXPECT_TRUE(second.IsSelected);
    EXPECT_EQ(InputFocus::Focused(app), &second);
}

TEST_F(TabMode, NeighboursAreFoundByPosition) {
    Widget row[3];
    for (int i = 0; i < 3; ++i) {
        InputFocus::FocusAdd(app, 2, row[i], {}, {});
        // The entry just added is the last one. The three widgets get x = 100, 200 and 300 at the
        // same height.
        seirinki::screen_state(app).focus.infos.back().Pos = {100.0f * static_cast<float>(i + 1),
                                                              50};
    }
    InputFocus::FocusAutoSetup(app, 2, true, false);
    EXPECT_EQ(row[1].Move.to(Dir::Left), &row[0]);
    EXPECT_EQ(row[1].Move.to(Dir::Right), &row[2]);
    // The row is closed to a ring: left from the first leads to the last, and right from the last
    // to the first. Nothing lies above, so up leads nowhere.
    EXPECT_EQ(row[0].Move.to(Dir::Left), &row[2]);
    EXPECT_EQ(row[2].Move.to(Dir::Right), &row[0]);
    EXPECT_EQ(row[1].Move.to(Dir::Up), nullptr);
}

/// Layer 0 is open; a page opens on layer 3 with its tabs on 4.
TEST_F(TabMode, BackClosesAPageAndWakesTheScreenBelow) {
    const ScreenRequest page{.screen = EPrefab::Game01_Yobi_14, .layer = 3, .cname = "Listener"};
    ScreenRequest beside = page;
    beside.layer = 4;
    const auto open = [&](LowerScreens below) {
        Bridge::open_page(app, page, {beside}, below);
        stage.run_frames(30);
    };
    // Hidden screens below are put to sleep, and going back must close both layers of the page and
    // wake layer 0.
    open(LowerScreens::hidden);
    EXPECT_TRUE(Bridge::IsSleepLayer(app, 0));
    EXPECT_TRUE(Bridge::IsLayerRunning(app, 4));
    Bridge::go_back(app);
    stage.run_frames(10);
    EXPECT_FALSE(Bridge::IsLayerRunning(app, 3) || Bridge::IsLayerRunning(app, 4));
    EXPECT_FALSE(Bridge::IsSleepLayer(app, 0));

    open(LowerScreens::visible);
    // A visible screen stays awake but must not accept input while the page is over it.
    EXPECT_FALSE(Bridge::IsSleepLayer(app, 0) || Driver::IsInteractable(app, 0));
    Listener::handles_back = true;
    Bridge::go_back(app);
    stage.run_frames(10);
    EXPECT_TRUE(Bridge::IsLayerRunning(app, 3))
        << "the screen has handled the back key itself, so the page should stay open";
    Listener::handles_back = false;
    // The press that the screen handled itself counts as well: ten frames after it is too early
    // for the next one, twenty are enough.
    Bridge::go_back(app);
    stage.run_frames(10);
    EXPECT_TRUE(Bridge::IsLayerRunning(app, 3)) << "a double press should go back only once";
    Bridge::go_back(app);
    stage.run_frames(10);
    EXPECT_FALSE(Bridge::IsLayerRunning(app, 3));
    EXPECT_TRUE(Driver::IsInteractable(app, 0));
    // With no page left, there is nothing to leave, and the call says so.
    EXPECT_FALSE(Bridge::leave_page(app));

    stage.run_frames(60);
    // The page opens from the callback of the message, so the back key that closes the message is
    // what opens the page.
    Bridge::DialogBeginTypeMessage(app, EDialog::Dialog_Text, {.text = "…"},
                                   [&] { Bridge::open_page(app, page); });
    stage.run_frames(60);
    Bridge::go_back(app);
    stage.run_frames(20);
    Bridge::go_back(app);
    stage.run_frames(10);
    EXPECT_TRUE(Bridge::IsLayerRunning(app, 3))
        << "a press right after the page has opened shouldn't close it";
    // The page has now been open long enough for the back key to close it.
    stage.run_frames(30);
    Bridge::go_back(app);
    stage.run_frames(10);
    EXPECT_FALSE(Bridge::IsLayerRunning(app, 3));

    add_tabs();
    stage.run_frames(7);
    // Moves the focus from the tabs to the list before the page opens. Closing the page has to
    // restore just that and not start again with the tabs.
    stage.press(rt::Key::enter);
    open(LowerScreens::visible);
    Bridge::go_back(app);
    stage.run_frames(10);
    EXPECT_FALSE(Bridge::IsLayerRunning(app, 3));
    EXPECT_FALSE(is_tab_focused()) << "the tabs under the page shouldn't take the focus";
}

}  // namespace

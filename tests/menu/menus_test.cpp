/*
 * Opens the item and equipment menus for a prepared party, operates them and checks the rows,
 * messages, open menus and equipment that result. Key presses are written straight into the input
 * fields and run one control step, while touches pass through device events and complete frames of
 * input, control and drawing. Both ways act on the same menu state, which the tests read back
 * through `menu_work`. Some steps also save a picture, which isn't compared with anything.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "input/frame.h"
#include "input/keys.h"
#include "menu/equip_menu.h"
#include "menu/item_menu.h"
#include "menu/menu_work.h"
#include "party/equip.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/stats.h"
#include "party/worn.h"
#include "render/images.h"
#include "render/shapes.h"
#include "runtime/devices.h"
#include "state/game_system.h"
#include "support/screen.h"

using namespace seirinki;

namespace {

/// A party with a full bag, whose menus are opened, played by keys and drawn.
struct Menus : testing::Test, Screen {
    Menus() {
        TestGame::begin(6);
        // Adds 40 weapons with different numbers, 66, 69 and so on up to 183.
        for (int i = 0; i < 40; ++i) add_new_gear(app, Gear::weapon, 66 + 3 * i, std::array{i});
        for (int item = 0; item < kItems; item += 5) AddItem(app, item, 1 + item % 7);
        char_font_set(app, kMainSheet | kSystemSheets);
    }

    void press(std::int64_t key) {
        // The key is visible for exactly one control step and then cleared, so that the next step
        // doesn't take it for another press.
        app.joyTrg = app.joyNowTrg = key;
        menu_exec(app, &Menu::control);
        app.joyTrg = app.joyNowTrg = 0;
    }
    /// Draws the menu and stores the picture as `build/screens/NAME.png`, for people to look at.
    void shot(const std::string& name) {
        fillRectGradationRGB(app, 0, 0, 1136, 640, 0x1b2350, 0x5a5fa0, 100, 100, 0);
        menu_exec(app, &Menu::draw);
        const std::filesystem::path folder = SEIRINKI_ASSETS "/../screens";
        std::filesystem::create_directories(folder);
        rt::write_png(folder / (name + ".png"), show());
    }
    /// Touches the screen for a moment, while the menu runs as it does in the game.
    void tap(int x, int y) {
        using rt::TouchPhase;
        for (const TouchPhase phase : {TouchPhase::began, TouchPhase::ended}) {
            // Callers give y from the top, but the event counts it from the other edge of the
            // 640-high screen: 90 becomes 550.
            const rt::Vec2 at{x, 640 - y};
            fingers.feed({rt::DeviceEvent::Kind::touch, 0, phase == TouchPhase::began, phase, at});
            frame(2);
        }
    }
    void frame(int count) {
        while (count-- > 0) {
            input_before_drawing(app, 1.0F / 60, false);
            input_drawing_starts(app);
            menu_exec(app, &Menu::control);
            menu_exec(app, &Menu::draw);
            input_after_drawing(app);
            // Comes last, so that the events `tap` feeds beforehand are still there for the first
            // pass.
            fingers.begin_frame();
        }
    }
    rt::Devices fingers;
    ListData& rows() { return menu_work(app).list.rows; }
    std::size_t open() { return menu_work(app).open.size(); }
};

}  // namespace

TEST_F(Menus, ThingsAreLookedAtAndThrownAway) {
    menu_item_init(app);
    shot("item_menu");
    press(kDown);
    press(kRight);
    shot("item_menu_weapons");
    const int before = get_have_gear_num(app, Gear::weapon);
    press(kSelect);  // worn by the first member
    EXPECT_FALSE(menu_work(app).dialog.str_tbl.empty());
    shot("item_menu_refusal");
    press(kSelect);
    EXPECT_TRUE(menu_work(app).dialog.str_tbl.empty());

    // The cursor is still on row 0, so six steps bring it to row 6.
    for (int i = 0; i < 6; ++i) press(kDown);
    const int unwanted = rows()[6].index;
    press(kSelect);
    EXPECT_TRUE(rows()[6].marked);
    shot("item_menu_marked");
    press(kSoft2);
    EXPECT_EQ(get_have_gear_num(app, Gear::weapon), before - 1);
    EXPECT_GE(unwanted, 0);
    press(kSoft1);
    EXPECT_EQ(open(), 0u);
}

TEST_F(Menus, FingersFindTheirWay) {
    // Connects the fixture's devices to the game, so that `tap` reaches the menus.
    sys.devices = &fingers;
    menu_item_init(app);
    frame(12);  // what was pressed before the first picture doesn't count
    tap(656, 90);
    ASSERT_EQ(app.selTab, 3);
    tap(288, 90);
    ASSERT_EQ(app.selTab, 1);
    frame(6);  // a new list takes no finger at once
    // Aims at row 4: rows are 84 high and start at 128, so y is 504, which is 40 below the row's
    // top edge.
    tap(300, 128 + 84 * 4 + 40);
    EXPECT_EQ(menu_work(app).list.idx, 4);
    EXPECT_TRUE(menu_work(app).dialog.str_tbl.empty());
    // The first tap only moved the cursor to the row; a second one on the same row brings up the
    // message.
    tap(300, 128 + 84 * 4 + 40);
    EXPECT_FALSE(menu_work(app).dialog.str_tbl.empty());
    tap(1000, 596);
    tap(1000, 596);
    EXPECT_EQ(open(), 0u);
}

TEST_F(Menus, AMemberPutsSomethingOn) {
    const int old = GetNowUseSoubiID(app, 0, 0);
    app.selTab = 0;
    menu_soubi_init(app);
    shot("equip_menu");
    press(kSelect);
    ASSERT_EQ(open(), 2u);
    ASSERT_TRUE(rows()[0].removeFlag);
    // Row 0 is the entry that takes the equipment off, so the test moves away from it before
    // choosing.
    press(kUp);  // around the end: the last one
    // Copied before the selection, because the list may change once the piece is put on.
    const int chosen = rows().back().itemID;
    shot("equip_menu_list");
    press(kSelect);
    EXPECT_EQ(GetNowUseSoubiID(app, 0, 0), chosen);
    EXPECT_NE(chosen, old);
    EXPECT_EQ(chr_para_get(app, 0, StatValue::hp), chr_para_get(app, 0, StatValue::max_hp));
    press(kSoft1);
    EXPECT_EQ(open(), 0u);
}

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <string>

#include "input/keys.h"
#include "menu/engine/engine_menus.h"
#include "menu/engine/key_layout.h"
#include "menu/notices.h"
#include "party/gear.h"
#include "party/inventory_lists.h"
#include "party/waiting_gear.h"
#include "state/save_layout.h"
#include "support/test_game.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

constexpr int kCommon = 66, kRare = 130;

/// How a player operates the item menu with one device. `press` chooses a row: keys move the cursor
/// down by `down` rows, and the mouse clicks on `row`.
struct InputMethod {
    const char* name;
    std::function<void(Game&)> open, discard, confirm;
    std::function<void(Game&, int down, int row)> press;
};

template <class Key>
InputMethod by_buttons(const char* name, Key west, Key down, Key right, Key confirm) {
    const auto press = [](Game& game, Key key) { game.press(key), game.run_frames(8); };
    const auto use_west = [=](Game& game) { press(game, west); };
    return {name, use_west, use_west, [=](Game& game) { press(game, right), press(game, confirm); },
            [=](Game& game, int steps, int) {
                while (steps-- > 0) press(game, down);
                press(game, confirm);
            }};
}

InputMethod by_mouse() {
    const auto click = [](int x, int y) {
        return [=](Game& game) { game.click(x, y), game.run_frames(8); };
    };
    return {"mouse", click(1086, 200), click(330, 520), click(678, 345),
            [=](Game& game, int, int row) { click(400, 110 + 56 * row)(game); }};
}

void set_all_locked(GameLib& app, int locked) {
    for (int i = 0; i < kBagSlots; ++i)
        set_gear_param(app, GearKind::weapon, gear_piece_at(app, GearKind::weapon, i).data_id,
                       gear_field::favourite_mark, locked);
}

// Players without room in the bag can throw a piece away, and the waiting item arrives. Worn or
// locked pieces stay, however often players try.
TEST(ItemMenu, DiscardingAnItemDeliversAWaitingOne) {
    using enum rt::PadButton;
    for (const InputMethod& method :
         {by_buttons("keys", rt::Key::x, rt::Key::down, rt::Key::right, rt::Key::enter),
          by_buttons("pad", west, down, right, south), by_mouse()}) {
        SCOPED_TRACE(method.name);
        Game game;
        game.go_to_village();
        GameLib& app = game.app;
        set(app, saved::field_menu_locked, 0);
        for (int i = 0; i < kBagSlots; ++i)
            add_new_gear(app, GearKind::weapon, kCommon, {}, WhenFull::exceed_limit);
        add_new_gear(app, GearKind::weapon, kRare, {}, WhenFull::defer);
        ASSERT_EQ(first_waiting_item(app), kRare);
        const int equipped_count =
            static_cast<int>(std::ranges::count_if(GetItemWepList(app), [](const HaveItem& one) {
                return one.SoubiIndex >= kFirstEquippedPosition;
            }));
        const auto common = [&] {
            return get_have_gear_num(app, GearKind::weapon, kCommon,
                                     CountedGear::in_bag_and_equipped);
        };
        const int before = common();
        game.run_frames(120);
        dismiss_notice(app);  // a player closes it by a key press

        method.open(game);
        game.run_frames(50);
        ASSERT_EQ(top_menu_name(app), "items");
        const auto expect_refusal = [&](int steps, int row) {
            method.press(game, steps, row);
            method.press(game, 0, 3);  // closes the message that says why the piece can't be chosen
        };
        expect_refusal(0, 0);
        set_all_locked(app, 1);
        expect_refusal(equipped_count, equipped_count);
        set_all_locked(app, 0);
        method.press(game, 0, equipped_count);
        method.discard(game);
        EXPECT_EQ(common(), before)
            << "the equipment shouldn't be thrown away before the player confirms";
        method.confirm(game);
        EXPECT_EQ(common(), before - 1);
        EXPECT_EQ(first_waiting_item(app), 0);
        EXPECT_EQ(get_have_gear_num(app, GearKind::weapon, kRare, CountedGear::in_bag), 1);
    }
}

// Key layouts have gaps, and cells that belong to the same large button are linked.
TEST(KeyLayout, SkipsGapsAndFollowsLinks) {
    struct Walk {
        int layout, column, row;
        std::int64_t key;
        int button;
    };
    TestGame game;
    for (const Walk& walk :
         {Walk{12, 0, 0, kUp, 8}, Walk{12, 0, 4, kDown, 4}, Walk{9, 0, 0, kDown, 9},
          Walk{15, 0, 0, kDown, 3}, Walk{13, 1, 2, kDown, 9}, Walk{13, 0, 2, kDown, 9},
          Walk{8, 0, 0, kRight, 6}, Walk{1, 0, 0, kLeft, 3}}) {
        SCOPED_TRACE(std::to_string(walk.layout) + ", from column " + std::to_string(walk.column));
        hard_key_init(game.app, walk.layout, walk.column, walk.row);
        game.app.joyCnt = walk.key;
        hard_key_ctrl(game.app);
        EXPECT_EQ(game.app.hard_key_now, walk.button);
    }
}

}  // namespace
}  // namespace seirinki

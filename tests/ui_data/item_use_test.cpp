/*
 * Checks what using an item from the menu does to the character, the saved state and the number of
 * items left. The tests set up a need or a place, use the item through the fixture and compare the
 * message or command with the remaining count. The common rule is that an item without an effect
 * isn't consumed.
 */
#include "ui/data/item_use.h"

#include <gtest/gtest.h>

#include "data/tables/items.h"
#include "field/actors/treasure_boxes.h"
#include "party/items.h"
#include "party/stats.h"
#include "state/cell_size.h"
#include "state/save_layout.h"
#include "support/test_game.h"

namespace {

using namespace seirinki;
using enum EItemUseCommand;

constexpr int kHerb = 1, kGroupHeal = 13, kSleepCure = 15, kRepellent = 37, kStrengthMachine = 41;

struct ItemUseTest : testing::Test {
    TestGame game;
    GameLib& app = game.start_game(2).app;

    int hp() const { return get(app, saved::hp[0]); }
    // Overwrites the owned count before each use, so earlier uses don't carry over. Tests that
    // depend on what is left must call itemUse directly.
    ItemUse use(int item, int owned, int count = 1) {
        item_set(app, item, owned);
        return itemUse(app, 0, item, count);
    }
};

TEST_F(ItemUseTest, OnlyUsefulItemsAreConsumed) {
    set(app, saved::hp[0], 1);
    const int max = chr_para_get(app, 0, StatValue::max_hp);
    const ItemUse healed = use(kHerb, 3, 3);
    EXPECT_EQ(healed.command, HealItem);
    EXPECT_EQ(hp(), max);
    // One herb heals 500 HP, and healing stops when HP is full, even if more were requested. The
    // division rounds up: with a maximum of 600, 599 HP are missing, (599 + 499) / 500 gives 2
    // herbs, and 1 is left.
    EXPECT_EQ(item_get(app, kHerb), 3 - (max - 1 + 499) / 500);
    EXPECT_TRUE(app.menuChrHealFlg[0]);
    EXPECT_EQ(use(kHerb, 3).command, ErrFull);
    EXPECT_EQ(item_get(app, kHerb), 3);
    EXPECT_EQ(use(kSleepCure, 3).command, ErrNonUse) << "this item should only work in a battle";

    set(app, saved::hp[0], 1);
    set(app, saved::hp[1], 1);
    const ItemUse last = use(kGroupHeal, 1);
    EXPECT_GT(get(app, saved::hp[1]), 1) << "the item should heal everybody";
    EXPECT_TRUE(last.used_up);
    EXPECT_NE(last.message.find("を使い切りました。"), std::string::npos);
}

TEST_F(ItemUseTest, StatsRiseUpToTheirLimit) {
    const int before = get(app, saved::base_strength[0]) + get(app, saved::bonus_strength[0]);
    EXPECT_EQ(use(kStrengthMachine, 5, kUseAll).message,
              "ＳＴＲが５アップしました。\n" + std::string(GetItemName(kStrengthMachine)) +
                  "を使い切りました。");
    EXPECT_EQ(get(app, saved::bonus_strength[0]) + get(app, saved::base_strength[0]), before + 5);
    set(app, saved::bonus_strength[0], 9'998 - get(app, saved::base_strength[0]));
    // Base and bonus add up to 9,998, one below the limit. Just one of the five items can work, so
    // four stay and the message doesn't say that they are used up.
    EXPECT_EQ(use(kStrengthMachine, 5, kUseAll).message, "ＳＴＲが１アップしました。");
    EXPECT_EQ(item_get(app, kStrengthMachine), 4);
    EXPECT_EQ(use(kStrengthMachine, 5).command, ErrFull);
}

TEST_F(ItemUseTest, TheRepellentWorksOnceAtATime) {
    app.sys->cel_move_cnt = 10;
    const ItemUse first = use(kRepellent, 2);
    EXPECT_EQ(first.message, "魔物の気配がしなくなった");
    EXPECT_EQ(get(app, saved::repel_steps), 100 * 10)
        << "the item should last for 100 cells, with ten frames each";
    // Calls itemUse directly because use would set the count back to 2 and hide whether the
    // refused item was consumed.
    EXPECT_EQ(itemUse(app, 0, kRepellent).message, "現在使用できません！");
    EXPECT_EQ(item_get(app, kRepellent), 1);

    constexpr int kForestOfLevel144 = 13;
    set(app, saved::repel_steps, 0);
    app.map_emy_data_x_ed = app.map_emy_data_y_ed = 1;
    app.map_emy_data[0][0] = kForestOfLevel144;
    // The map is one cell wide: x = 0 is inside the forest, and x = kCellSize is already beyond
    // the edge. Neither place may cost an item.
    for (const int x : {0, kCellSize}) {
        app.gchr_x[app.plyIdx] = static_cast<std::int16_t>(x);
        use(kRepellent, 2);
        EXPECT_EQ(item_get(app, kRepellent), 2)
            << "the item shouldn't be used up where it has no effect";
    }
}

/// Each item that the menu can use has an effect on a character who needs it, and then there is one
/// less.
TEST_F(ItemUseTest, EveryUsableItemHasAnEffect) {
    // One of the items counts the treasure boxes of the map, and has no effect if there are none.
    map_item_max_add(app, get(app, saved::location), 0);
    for (int item = 0; item < kFirstWeapon; ++item) {
        if (!IsUseItem(item) || GDAT::item_dat_tbl[item].effect == 0) continue;
        set(app, saved::hp[0], 1);
        set(app, saved::ep[0], 0);
        set(app, saved::repel_steps, 0);
        const ItemUse result = use(item, 2);
        EXPECT_EQ(item_get(app, item), 1) << GetItemName(item) << result.message;
    }
}

TEST_F(ItemUseTest, TheRadarCountsTheBoxesOfThisPlace) {
    constexpr int kRadar = 38, kMap = 1, kHere = 4;
    ASSERT_GT(get_map_item_cnt(kMap), 1);
    set(app, saved::map, kMap);
    set(app, saved::location, kHere);
    EXPECT_EQ(use(kRadar, 3).message, "ここには､宝箱はありません･･");
    EXPECT_EQ(item_get(app, kRadar), 3)
        << "this place has no treasure boxes, so the radar shouldn't be used up";
    for (int box = 0; box < 2; ++box) map_item_max_add(app, kHere, box);
    // Boxes 0 and 1 were both assigned to this place, so opening one leaves exactly one to report.
    tbox_open(app, kMap, 0);
    EXPECT_EQ(use(kRadar, 3).message, "ここには､開けていない宝箱が1個あります！");
    EXPECT_EQ(get(app, saved::radar_result), 30);
    tbox_open(app, kMap, 1);
    EXPECT_EQ(use(kRadar, 3).message, "ここの宝箱は全て収集済みです！");
}

TEST_F(ItemUseTest, TreasureSightIsNotConsumedWithoutBoxes) {
    constexpr int kSight = 39, kMap = 1;
    set(app, saved::map, kMap);
    // Starts at 1 so that box 0 stays closed.
    for (int box = 1; box < get_map_item_cnt(kMap); ++box) tbox_open(app, kMap, box);
    use(kSight, 3);
    EXPECT_EQ(item_get(app, kSight), 2)
        << "one treasure box is still closed, so the item should be used up";
    tbox_open(app, kMap, 0);
    set(app, saved::treasure_sight_steps, 0);
    use(kSight, 3);
    EXPECT_EQ(item_get(app, kSight), 3);
    EXPECT_EQ(get(app, saved::treasure_sight_steps), 0);
}

TEST_F(ItemUseTest, RadarCountsOnlyTheCurrentLocation) {
    constexpr int kCave = 38, kLaboratory = 39, kFirstOfCave = 7, kAreas = 10;
    app.scr_stop_cnt = kAreas;
    for (int area = 0; area < kAreas; ++area) {
        // Clearing the list leaves one area that covers the point (0, 0), so the result depends on
        // this area alone.
        app.scr_stop = {};
        app.scr_stop[area] = {0, 0, kCellSize, kCellSize};
        for (const int here : {kCave, kLaboratory}) {
            set(app, saved::location, here);
            // Areas 7 to 9 belong to the cave and 0 to 6 to the laboratory. Area 8 gives 39 in the
            // cave (38 + 1) but -1 in the laboratory; area 3 gives -1 in the cave and 40 in the
            // laboratory.
            const bool counts = (area >= kFirstOfCave) == (here == kCave);
            EXPECT_EQ(GetTboxPosMapId(app, {0, 0}), counts ? here + 1 : -1) << here << ' ' << area;
        }
    }
}

}  // namespace

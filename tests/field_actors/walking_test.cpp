#include <gtest/gtest.h>

#include <random>

#include "field/actors/character_table.h"
#include "field/actors/hits.h"
#include "field/actors/kept_objects.h"
#include "field/actors/land.h"
#include "field/actors/popups.h"
#include "field/actors/script_links.h"
#include "field/actors/steps.h"
#include "input/keys.h"
#include "state/save_map.h"
#include "support/small_map.h"

using namespace seirinki;

TEST(Walking, HeldKeyWalksToTheWallAndNoFurther) {
    SmallMap map({"######", "#@...#", "######"});
    map.frames(100, kRight);
    EXPECT_EQ(map.x(), 4 * kCell);
    map.frames(100, kLeft);
    EXPECT_EQ(map.x(), 1 * kCell);
}

TEST(Walking, ACellTakesTenFrames) {
    SmallMap map({"######", "#@...#", "######"});
    map.frame(kRight);  // only turns
    EXPECT_EQ(map.x(), kCell);
    map.frames(10, kRight);
    EXPECT_EQ(map.x(), 2 * kCell);
}

TEST(Walking, SlidesAroundACorner) {
    // The way to the right is free half a cell further down.
    SmallMap map({"#####", "#@#.#", "#...#", "#####"});
    map.app.gchr_y[0] = map.app.gchr_object_y[0] = 90;
    map.app.ply_fmov_y[0] = 90 * 65536;
    map.frames(60, kRight);
    EXPECT_EQ(map.x(), 3 * kCell);
    EXPECT_EQ(map.y(), 2 * kCell);
}

TEST(Walking, NobodyWalksThroughPeople) {
    SmallMap map({"######", "#@.o.#", "######"});
    map.frames(100, kRight);
    EXPECT_EQ(map.x(), 2 * kCell);
}

TEST(Walking, PushesABlockByWholeCells) {
    SmallMap map({"#######", "#@B...#", "#######"});
    map.frames(30, kRight);
    map.frames(20);
    EXPECT_GT(map.app.gchr_x[1], 2 * kCell);
    EXPECT_EQ(map.app.gchr_x[1] % kCell, 0);
    EXPECT_EQ(map.x(), map.app.gchr_x[1] - kCell);
    map.frames(200, kRight);
    EXPECT_EQ(map.app.gchr_x[1], 5 * kCell) << "the wall stops it";
}

TEST(Walking, LevelsPartTheLandUnlessThereAreStairs) {
    SmallMap ledge({"#####", "#@22#", "#####"});
    ledge.frames(60, kRight);
    EXPECT_EQ(ledge.x(), 1 * kCell);
    SmallMap stairs({"#####", "#@=2#", "#####"});
    stairs.frames(60, kRight);
    EXPECT_EQ(stairs.x(), 3 * kCell);
}

TEST(Walking, RandomKeysNeverLeadIntoAWall) {
    SmallMap map({"##########", "#@..#....#", "#.#.#.##.#", "#...^....#", "#.#...<..#",
                  "#.##.#.o.#", "#...._...#", "##########"});
    std::mt19937 random(7);
    constexpr std::int64_t keys[] = {
        kUp, kDown, kLeft, kRight, kUp | kLeft, kDown | kLeft, kUp | kRight, kDown | kRight, 0};
    int cells = 0;
    Dot last{};
    for (int i = 0; i < 500; ++i) {
        const std::int64_t key = keys[random() % 9];
        for (int f = static_cast<int>(random() % 25); f >= 0; --f) {
            map.frame(key);
            const Body party =
                body_at(map.app, 0, map.app.gchr_object_x[0], map.app.gchr_object_y[0]);
            for (int c = 0; c < 4; ++c) {
                const Dot at = party.corner(c);
                const int rank = map.app.map_data[at.x / kCell][at.y / kCell];
                ASSERT_NE(rank, 3) << "at " << at.x << ", " << at.y << " in round " << i;
            }
            const Dot cell = {map.x() / kCell, map.y() / kCell};
            cells += cell != last;
            last = cell;
        }
    }
    EXPECT_GT(cells, 300) << "the party got stuck";
}

TEST(Walking, TapsFindTheWayAroundWalls) {
    SmallMap map({"#######", "#@#...#", "#.#.#.#", "#...#.#", "#######"});
    map.tap(5 * kCell + 20, 3 * kCell + 20);
    map.frames(200);
    EXPECT_EQ(map.x(), 5 * kCell);
    EXPECT_EQ(map.y(), 3 * kCell);
}

TEST(Walking, AKeyEndsTheWayToATappedPlace) {
    SmallMap map({"########", "#@.....#", "########"});
    map.tap(6 * kCell + 20, kCell + 20);
    map.frames(15);
    ASSERT_GT(map.x(), kCell);
    map.frames(2, kLeft);
    const int x = map.x();
    map.frames(50);
    EXPECT_LT(std::abs(map.x() - x), 30) << "only the step is finished";
}

TEST(Warps, LeadToAnotherPlaceOnceForEveryArrival) {
    SmallMap map({"#########", "#@..#...#", "#########"});
    map.add_warp(3, 1, 5, 1);
    map.frames(60, kRight);
    EXPECT_GE(map.x(), 5 * kCell) << "through the wall by the warp alone";
    map.add_warp(6, 1, 1, 1);
    map.frames(60, kLeft);
    EXPECT_LT(map.x(), 4 * kCell);
}

TEST(Warps, TakeWhoeverArrivedOnThemAgainAfterAStepAside) {
    SmallMap map({"#########", "#@..#...#", "#########"});
    map.add_warp(3, 1, 5, 1);
    map.app.now_hit_worp_idx = 0;
    map.frames(60, kRight);
    EXPECT_GE(map.x(), 5 * kCell);
}

TEST(Jumps, LeadDownFromALedgeAndNotUp) {
    SmallMap map({"###", "#@#", "#2#", "#1#", "#1#", "###"});
    map.app.map_dat_height[1][1] = 2;
    map.app.gchr_height[0].fill(2);
    map.frames(90, kDown);
    EXPECT_EQ(map.y(), 4 * kCell);
    map.frames(90, kUp);
    EXPECT_EQ(map.y(), 3 * kCell);
}

TEST(Scripts, BringPeopleAndTakeThemAway) {
    SmallMap map({"#####", "#@..#", "#...#", "#####"});
    GameLib& app = map.app;
    constexpr int kHero = 100, kWarps = 120, kGuest = 140;
    app.scr_data[kHero + 1] = 1;
    app.scr_data[kWarps + 3] = static_cast<std::int8_t>(13 << 4);
    app.scr_data[kGuest + 1] = 25;
    app.scr_data[kGuest + 3] = 3 << 4 | 1;
    app.scr_data[kGuest + 4] = 3;
    app.scr_data[kGuest + 6] = 1;
    for (const int record : {kHero, kWarps, kGuest}) {
        app.scr_data[record + 9] = app.scr_data[record + 10] = 1;
    }
    app.makFlgIdx = {kHero, kWarps, kGuest};
    app.makFlgCnt = 3;
    map.frames(11, kDown);
    char_make_ctrl(app);
    app.scr_x = app.scr_y = 0;
    EXPECT_EQ(map.x(), kCell) << "the party stays where it was";
    EXPECT_EQ(map.y(), 2 * kCell);
    EXPECT_EQ(app.worp_chr_idx, 1);
    ASSERT_TRUE(gchr_chk_life(app, 2));
    EXPECT_EQ(app.gchr_x[2], 3 * kCell);
    app.makFlgIdx[2] = 0;
    char_make_ctrl(app);
    EXPECT_FALSE(gchr_chk_life(app, 2));
}

TEST(KeptObjects, StandWhereTheyWerePushedAfterALoad) {
    SmallMap map({"######", "#@B..#", "######"});
    GameLib& app = map.app;
    map.frames(40, kRight);
    const int x = app.gchr_x[1];
    ASSERT_GT(x, 2 * kCell);
    place_character(app, 1, 2 * kCell, kCell);
    sp_chr_req(app, 1);
    EXPECT_EQ(app.gchr_x[1], x);
    sp_chr_init(app);
    place_character(app, 1, 2 * kCell, kCell);
    sp_chr_req(app, 1);
    EXPECT_EQ(app.gchr_x[1], 2 * kCell) << "a new visit puts them back";
}

TEST(News, TellOfAnItemThatHasWornOff) {
    SmallMap map({"#####", "#@..#", "#####"});
    GameLib& app = map.app;
    map.game.sys.worn_off = {39, place::treasure_sight_steps, 5};
    EXPECT_TRUE(PopUpMessageSet(app));
    EXPECT_EQ(get(app, place::event_kind), 39);
    EXPECT_FALSE(app.code_put_work_str[0].empty());
    set(app, place::event_kind, 0);
    EXPECT_FALSE(PopUpMessageSet(app));
}

/*
 * Draws small corridors as text, puts special floor patterns into the map data, and lets frames
 * run with or without keys and taps. The tests then compare the final cells of the party or a
 * person, or the party's HP, with what the floor should have done. The last test calls the cover
 * rule directly, without running frames.
 */
#include "field/map/ground.h"

#include <gtest/gtest.h>

#include "field/map/map_drawing.h"
#include "input/keys.h"
#include "state/save_layout.h"
#include "support/small_map.h"

using namespace seirinki;

namespace {

/// The ground patterns of conveyor belts, by the direction in which they move.
constexpr int kBeltRight = 28, kBeltLeft = 30, kBeltDown = 31;

/// A corridor with the special floors of laboratories and temples.
struct Ground : testing::Test {
    // The same pattern number means different ground under another map_png_idx: 30 is a belt to
    // the left under 4 but hurts the party under 7. A test that builds its own map must therefore
    // set the index again.
    Ground() { app.map_png_idx = 4; }
    void run_frames(int count, std::int64_t keys = 0) { map.run_frames(count, keys); }
    // The map must be declared before the reference below, because members are initialised in this
    // order.
    SmallMap map{{"#########", "#@......#", "#.......#", "#########"}};
    GameLib& app = map.app;
};

TEST_F(Ground, ConveyorBeltsCarryToTheirEnd) {
    // The party starts at column 1. Columns 2 to 5 move it right and column 6 moves it down, so it
    // comes to rest on plain floor at column 6, row 2.
    for (int mx = 2; mx < 6; ++mx) app.map_data_put[mx][1] = kBeltRight;
    app.map_data_put[6][1] = kBeltDown;
    run_frames(12, kRight);
    EXPECT_TRUE(mov_yuka_chk(app, 0));
    // No key is held from here on, so what still moves the party is the belt.
    run_frames(80);
    EXPECT_EQ(map.x(), 6 * kCellSize);
    EXPECT_EQ(map.y(), 2 * kCellSize) << "the last conveyor belt should carry the party down";
    EXPECT_FALSE(mov_yuka_chk(app, 0));
}

TEST_F(Ground, ConveyorBeltsCarryPeopleUpToAnObstacle) {
    // The party stands at column 1 and the person at column 5. With belts to the left below both,
    // the person must stop at column 2, beside the party.
    SmallMap other({"#######", "#@...o#", "#######"});
    other.app.map_png_idx = 4;
    for (int mx = 1; mx < 6; ++mx) other.app.map_data_put[mx][1] = kBeltLeft;
    set_ground_movement(other.app, 1, false);
    other.run_frames(100);
    EXPECT_EQ(other.app.gchr_x[1], 5 * kCellSize)
        << "the conveyor belt shouldn't move a person whom a scene holds in place";
    set_ground_movement(other.app, 1, true);
    other.run_frames(100);
    EXPECT_EQ(other.app.gchr_x[1], 2 * kCellSize)
        << "the conveyor belt should carry the person up to the party";
    // The party stands on a belt too, but the wall at column 0 blocks it, so it doesn't count as
    // being moved.
    EXPECT_FALSE(mov_yuka_chk(other.app, 0));
}

TEST_F(Ground, PartyCanLeaveABlockedConveyorBelt) {
    // This belt runs up to the wall at column 8. The party stops at column 7 with the belt still
    // pushing, and must be free to step down from there.
    for (int mx = 2; mx < 8; ++mx) app.map_data_put[mx][1] = kBeltRight;
    run_frames(12, kRight);
    run_frames(120);
    ASSERT_EQ(map.x(), 7 * kCellSize);
    run_frames(40, kDown);
    EXPECT_EQ(map.y(), 2 * kCellSize);
}

TEST_F(Ground, TapRoutesCanEnterConveyorBeltsFromTheSide) {
    // The one way from the party to the tapped cell leads down onto the belt at column 5, along it
    // to column 1, and down again. The party enters the belt at a right angle to its movement.
    SmallMap other({"#######", "#####@#", "#.....#", "#.#####", "#######"});
    other.app.map_png_idx = 4;
    for (int mx = 2; mx < 6; ++mx) other.app.map_data_put[mx][2] = kBeltLeft;
    other.tap(kCellSize + 30, 3 * kCellSize + 30);
    other.run_frames(150);
    EXPECT_EQ(other.x(), kCellSize);
    EXPECT_EQ(other.y(), 3 * kCellSize);
}

TEST_F(Ground, TappingANearbyConveyorBeltStepsOntoIt) {
    for (int mx = 2; mx < 6; ++mx) app.map_data_put[mx][1] = kBeltRight;
    // The tapped cell is the first belt cell, right beside the party. Arriving there isn't the
    // end: the belt carries on to column 6, the first cell without one.
    map.tap(2 * kCellSize + 30, kCellSize + 30);
    run_frames(100);
    EXPECT_EQ(map.x(), 6 * kCellSize);
}

TEST_F(Ground, TappingADistantConveyorBeltLeadsOntoIt) {
    constexpr int kEnd = 10;
    SmallMap other(
        {"############", "#@.........#", "#..........#", "#..........#", "############"});
    other.app.map_png_idx = 4;
    for (int mx = 4; mx < kEnd; ++mx) other.app.map_data_put[mx][3] = kBeltRight;
    // Column 6 lies in the middle of the belt, which covers columns 4 to 9. The party passes the
    // tapped cell and stops at column 10.
    other.tap(6 * kCellSize + 30, 3 * kCellSize + 30);
    other.run_frames(250);
    EXPECT_EQ(other.x(), kEnd * kCellSize) << "the conveyor belt should carry the party to its end";
    EXPECT_EQ(other.y(), 3 * kCellSize);
    // If the tap's goal were kept after the ride, the party would walk back towards column 6 in
    // these frames.
    other.run_frames(100);
    EXPECT_EQ(other.x(), kEnd * kCellSize) << "the party shouldn't go back to the conveyor belt";
}

TEST_F(Ground, TapRoutesEnterConveyorBeltsWhereTheyCanBeReached) {
    SmallMap other({"############", "#@##########", "#..........#", "############"});
    other.app.map_png_idx = 4;
    for (int mx = 1; mx < 10; ++mx) other.app.map_data_put[mx][2] = kBeltRight;
    // Column 3 has a wall above it, and the party can get down at column 1 alone. The route must
    // therefore join the belt two cells before the tapped one.
    other.tap(3 * kCellSize + 30, 2 * kCellSize + 30);
    other.run_frames(250);
    EXPECT_EQ(other.x(), 10 * kCellSize)
        << "the party shouldn't stop at the wall beside the conveyor belt";
}

TEST_F(Ground, PartySlidesOnIceUntilBlocked) {
    constexpr int kIce = 20;
    app.map_png_idx = 2;
    for (int mx = 3; mx < 8; ++mx) {
        for (int my = 1; my < 3; ++my) app.map_data_put[mx][my] = kIce;
    }
    run_frames(20, kRight);
    run_frames(60);
    EXPECT_EQ(map.x(), 7 * kCellSize);
    // Three frames of the key are enough to start the slide. The rest of the way to row 2 happens
    // without a key.
    run_frames(3, kDown);
    run_frames(30);
    EXPECT_EQ(map.y(), 2 * kCellSize);
}

TEST_F(Ground, DamagingGroundHurtsOncePerCell) {
    app.map_png_idx = 7;
    app.map_data_put[3][1] = app.map_data_put[4][1] = 30;
    const int full = get(app, saved::hp[0]), fifth = full / 5;
    while (map.x() < 3 * kCellSize) run_frames(1, kRight);
    run_frames(5);
    // The next cell hurts as well, so the HP check below makes sense only while the party is still
    // in column 3.
    ASSERT_EQ(map.x() / kCellSize, 3);
    EXPECT_EQ(get(app, saved::hp[0]), full - fifth);
    run_frames(30);
    EXPECT_EQ(get(app, saved::hp[0]), full - fifth) << "standing still shouldn't hurt the party";
    party_dmg(app, -1, 100);
    EXPECT_EQ(get(app, saved::hp[0]), 1) << "nobody should fall below 1 HP";
}

TEST(Cover, DependsOnWhetherACharacterIsInFront) {
    SmallMap map({"...", "...", "@.."});
    GameLib& app = map.app;
    app.map_convert_flg = true;
    app.map_dat_put_k_parts = app.map_dat_put_k2_parts = {{1, 1, 1, 1}};
    // Fills the two cells of column 1 that a picture two cells high would take. The parameter is
    // generic, so one helper serves both layers.
    const auto set_tiles = [](auto& cells, int upper, int lower) {
        cells[1][0] = static_cast<std::int16_t>(upper);
        cells[1][1] = static_cast<std::int16_t>(lower);
    };
    constexpr int kNothing = -1, kBefore = 2 * kCellSize, kBehind = kCellSize;
    set_tiles(app.map_ex2_data, 0, kNothing);
    set_tiles(app.map_ex_data, kNothing, 0);
    // The picture has its upper half in one layer and its lower half in the other. Someone at row
    // 2 stands before it, so it is behind them; someone at row 1 is covered by it.
    EXPECT_EQ(cover_at(app, kCellSize, 0, kBefore), Cover::behind);
    EXPECT_EQ(cover_at(app, kCellSize, 0, kBehind), Cover::in_front);
    set_tiles(app.map_ex2_data, 0, 0);
    set_tiles(app.map_ex_data, 0, 0);
    EXPECT_EQ(cover_at(app, kCellSize, 0, kBefore), Cover::in_front)
        << "a picture in both layers, such as a cage, should cover the character";
}

}  // namespace

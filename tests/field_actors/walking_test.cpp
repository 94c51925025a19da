#include <gtest/gtest.h>

#include <random>

#include "field/actors/animation.h"
#include "field/actors/carrying.h"
#include "field/actors/character_records.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/floors.h"
#include "field/actors/followers.h"
#include "field/actors/frame.h"
#include "field/actors/jumps.h"
#include "field/actors/map_change.h"
#include "field/actors/pending_events.h"
#include "field/actors/rails.h"
#include "field/actors/saved_objects.h"
#include "field/actors/script_interface.h"
#include "field/actors/steps.h"
#include "field/actors/terrain.h"
#include "field/actors/warps.h"
#include "input/keys.h"
#include "runtime/devices.h"
#include "script/scene_flags.h"
#include "state/save_layout.h"
#include "support/small_map.h"

using namespace seirinki;

TEST(Walking, HeldKeyWalksToTheWallAndNoFurther) {
    SmallMap map({"######", "#@...#", "######"});
    map.run_frames(100, kRight);
    EXPECT_EQ(map.x(), 4 * kCellSize);
    map.run_frames(100, kLeft);
    EXPECT_EQ(map.x(), 1 * kCellSize);
}

TEST(Walking, LaddersOnWallsAreRecognised) {
    constexpr int kPasses = 3, kLadder = 14;
    SmallMap map({"###", "#@#", "###"});
    map.app.map_png_idx = kPasses;
    map.app.map_convert_flg = true;
    map.app.map_dat_put_k_parts = {{1, 1, 1, 1}};
    map.app.map_dat_put_k3_parts = {{kLadder, -1, -1, -1}};
    map.app.map_ex_data[1][1] = 0;
    EXPECT_FALSE(IsOnLadder(map.app, kCellSize, kCellSize));
    map.app.map_ex_data2[1][1] = 0;
    EXPECT_TRUE(IsOnLadder(map.app, kCellSize, kCellSize));
}

TEST(Walking, WalkingOneCellTakesTenFrames) {
    SmallMap map({"######", "#@...#", "######"});
    map.run_frame(kRight);  // the party only turns
    EXPECT_EQ(map.x(), kCellSize);
    map.run_frames(10, kRight);
    EXPECT_EQ(map.x(), 2 * kCellSize);
}

TEST(Walking, CountsOneStepPerFrame) {
    SmallMap map({"##########", "#@.......#", "#........#", "#........#", "#........#",
                  "#........#", "#........#", "##########"});
    int longest = 0;
    const auto steps = [&] {
        return 10 * get(map.app, saved::steps_walked) +
               get(map.app, saved::frames_since_counted_step);
    };
    for (const std::int64_t keys : {kRight | kDown, kRight, kRight | kUp}) {
        map.run_frame(keys);  // the party only turns
        const int before = steps();
        for (int i = 0; i < 20; ++i) {
            map.run_frame(keys);
            longest = std::max(longest, std::abs(map.x() - map.app.ply_old_x));
        }
        EXPECT_EQ(steps() - before, 20);
    }
    EXPECT_EQ(longest, kCellSize / 10)
        << "the party should cover exactly a tenth of a cell in its fastest frame";
}

TEST(Walking, StraightWalkersReactToObstaclesByMovementType) {
    const struct {
        int movement, first, last;  ///< cells
        bool lives = true;
        int later = movement;
    } cases[] = {
        {movement::turns_around, 2, 6},  // turns back at the wall and before the party
        {movement::restarts_at_edge, 0, 6},
        {movement::vanishes, 4, 6, false},
        {movement::stops, 4, 6, true, movement::stationary},
    };
    for (const auto& way : cases) {
        SmallMap map({"########", "#@.....#", "########"});
        const int num = map.app.eveChrCnt++;
        gchr_Chara(map.app, num,
                   {.x = 4, .y = 1, .image = 2, .facing = 0, .movement = way.movement});
        int first = map.app.gchr_x[num], last = first;
        for (int i = 0; i < 300; ++i) {
            map.run_frame();
            first = std::min<int>(first, map.app.gchr_x[num]);
            last = std::max<int>(last, map.app.gchr_x[num]);
        }
        EXPECT_EQ(first, way.first * kCellSize) << way.movement;
        EXPECT_EQ(last, way.last * kCellSize) << way.movement;
        EXPECT_EQ(gchr_chk_life(map.app, num), way.lives) << way.movement;
        EXPECT_EQ(map.app.gchr_move_type[num], way.later) << way.movement;
    }
}

TEST(Walking, MovementTypeDecidesOnWallsAndSteppingAside) {
    for (const int way :
         {movement::stationary, movement::ignores_land, movement::never_steps_aside}) {
        SmallMap map({"#####", "#@o##", "#...#", "#####"});
        map.app.gchr_char_type[1] = character_type::townsperson;
        map.app.gchr_move_type[1] = static_cast<std::int8_t>(way);
        map.app.gchr_hp[1] = 1;
        gctrl_gchr_move(map.app, 1, 0, kCellSize, kWalkSpeed);
        EXPECT_EQ(map.app.gchr_x[1] > 2 * kCellSize, way == movement::ignores_land) << way;
        if (way == movement::ignores_land) continue;
        map.app.gchr_act_cnt[0] = 1;  // the party is busy and doesn't start a talk
        gctrl_gchr_move(map.app, 0, 0, kCellSize, kWalkSpeed);
        EXPECT_EQ(has_flags(map.app, 1, character_flag::knocked_back), way == movement::stationary)
            << way;
    }
}

TEST(Walking, SlidesAroundACorner) {
    // The way to the right is free half a cell further down.
    SmallMap map({"#####", "#@#.#", "#...#", "#####"});
    map.app.gchr_y[0] = map.app.gchr_object_y[0] = 90;
    map.app.ply_fmov_y[0] = 90 * 65536;
    map.run_frames(60, kRight);
    EXPECT_EQ(map.x(), 3 * kCellSize);
    EXPECT_EQ(map.y(), 2 * kCellSize);
}

TEST(Walking, CompanionsDontBlockThePartyAtCorners) {
    SmallMap map({"#####", "#@#.#", "#.o.#", "#####"});
    map.app.gchr_flg2[1] |= character_flag2::no_collision;
    map.app.gchr_y[0] = map.app.gchr_object_y[0] = 90;
    map.app.ply_fmov_y[0] = 90 * 65536;
    map.run_frames(60, kRight);
    EXPECT_EQ(map.x(), 3 * kCellSize);
}

TEST(Walking, NobodyWalksThroughPeople) {
    SmallMap map({"######", "#@.o.#", "######"});
    map.run_frames(100, kRight);
    EXPECT_EQ(map.x(), 2 * kCellSize);
}

TEST(Walking, PushesABlockByWholeCells) {
    SmallMap map({"#######", "#@B...#", "#######"});
    map.run_frames(30, kRight);
    map.run_frames(20);
    EXPECT_GT(map.app.gchr_x[1], 2 * kCellSize);
    EXPECT_EQ(map.app.gchr_x[1] % kCellSize, 0);
    EXPECT_EQ(map.x(), map.app.gchr_x[1] - kCellSize);
    map.run_frames(200, kRight);
    EXPECT_EQ(map.app.gchr_x[1], 5 * kCellSize) << "the block should stop at the wall";
}

TEST(Walking, HeightChangesNeedStairs) {
    SmallMap ledge({"#####", "#@22#", "#####"});
    ledge.run_frames(60, kRight);
    EXPECT_EQ(ledge.x(), 1 * kCellSize);
    SmallMap stairs({"#####", "#@=2#", "#####"});
    stairs.run_frames(60, kRight);
    EXPECT_EQ(stairs.x(), 3 * kCellSize);
}

TEST(Walking, RandomKeysNeverLeadIntoAWall) {
    SmallMap map({"##########", "#@..#....#", "#.#.#.##.#", "#...^....#", "#.#...<..#",
                  "#.##.#.o.#", "#...._...#", "##########"});
    std::mt19937 random(7);
    constexpr std::int64_t keys[] = {
        kUp, kDown, kLeft, kRight, kUp | kLeft, kDown | kLeft, kUp | kRight, kDown | kRight, 0};
    int cells = 0;
    PixelPosition last{};
    for (int i = 0; i < 500; ++i) {
        const std::int64_t key = keys[random() % 9];
        for (int f = static_cast<int>(random() % 25); f >= 0; --f) {
            map.run_frame(key);
            const PixelRect party =
                body_at(map.app, 0, map.app.gchr_object_x[0], map.app.gchr_object_y[0]);
            for (int c = 0; c < 4; ++c) {
                const PixelPosition at = party.corner(c);
                const int rank = map.app.map_data[at.x / kCellSize][at.y / kCellSize];
                ASSERT_NE(rank, 3)
                    << "the party is in a wall at " << at.x << ", " << at.y << " in round " << i;
            }
            const PixelPosition cell = {map.x() / kCellSize, map.y() / kCellSize};
            cells += cell != last;
            last = cell;
        }
    }
    EXPECT_GT(cells, 300) << "the party should reach more cells; it got stuck";
}

TEST(Walking, TapsFindTheWayAroundWalls) {
    SmallMap map({"#######", "#@#...#", "#.#.#.#", "#...#.#", "#######"});
    map.tap(5 * kCellSize + 20, 3 * kCellSize + 20);
    map.run_frames(200);
    EXPECT_EQ(map.x(), 5 * kCellSize);
    EXPECT_EQ(map.y(), 3 * kCellSize);
}

TEST(Walking, ShortClicksChangeTheRouteAtAnyTime) {
    constexpr int kTwoSteps = 10, kThere = kCellSize + 20, kBelow = 2 * kCellSize + 20;
    for (const int held : {1, 2, 3}) {
        for (int wait = 0; wait < kTwoSteps; ++wait) {
            SmallMap map({"############", "#@.........#", "#..........#", "############"});
            map.tap(10 * kCellSize + 20, kThere);
            map.run_frames(20 + wait);
            ASSERT_GT(map.x(), kCellSize);
            map.tap(kThere, kBelow);
            for (int i = 1; i < held; ++i) {
                map.game.sys.touch_pos_x[0] = kThere;
                map.run_frame();
            }
            map.run_frames(100);
            EXPECT_EQ(map.x(), kCellSize) << "after a touch of " << held << " frames, " << 20 + wait
                                          << " frames after the first tap";
            EXPECT_EQ(map.y(), 2 * kCellSize);
        }
    }
}

namespace {
/// Keeps a finger on the same place of the screen for some frames, while the map scrolls along with
/// the party.
void hold_finger(SmallMap& map, int x, int frames) {
    map.game.sys.tracked_position[0] = {x, kCellSize + 30};
    map.game.sys.last_tap_x = x;
    for (int i = 0; i < frames; ++i) {
        map.app.v2_scr_x[0] = map.x() - kCellSize;
        map.game.sys.touch_pos_x[0] = x;
        map.run_frame();
    }
}

void lift_finger(SmallMap& map) {
    int& lifted = map.game.sys.last_touch_pos_x[0];
    lifted = map.game.sys.tracked_position[0].x;
    map.game.sys.tracked_position[0] = {};
    map.run_frame();
    lifted = -1;
}
}  // namespace

TEST(Walking, TapLeadsOneCellAndHeldFingerFurther) {
    constexpr int kThere = 2 * kCellSize + 30;
    for (const int mode : {0, 1}) {
        for (const std::string_view row : {"#@.........#", "#@B........#"}) {
            for (const auto& [frames, leads_on] : {std::pair{8, false}, {15, false}, {60, true}}) {
                SmallMap map({"############", row, "############"});
                set(map.app, saved::option_move_mode, mode);
                map.tap(kThere, kCellSize + 30);
                hold_finger(map, kThere, frames);
                lift_finger(map);
                map.run_frames(60);
                EXPECT_EQ(map.x() > 2 * kCellSize, leads_on)
                    << "after a touch of " << frames << " frames in movement mode " << mode << ": "
                    << row;
            }
        }
    }
}

TEST(Walking, TouchKeepsItsTargetWhileTheMapScrolls) {
    constexpr int kTalk = 4, kThere = 7 * kCellSize + 30, kBehindParty = 30;
    for (const int mode : {0, 1}) {
        for (const int frames : {4, 8, 15, 36}) {
            SmallMap map({"############", "#@.....o...#", "############"});
            set(map.app, saved::option_move_mode, mode);
            map.give_everybody_event(kTalk);
            map.tap(kThere, kCellSize + 30);
            hold_finger(map, kThere, frames);
            hold_finger(map, kBehindParty, 60);
            EXPECT_EQ(map.x(), kCellSize)
                << "a finger that is drawn to the other side of the party after " << frames
                << " frames should lead the party back to its first cell; movement mode " << mode;
            map.run_frames(10);
            map.tap(kThere, kCellSize + 30);
            hold_finger(map, kThere, frames);
            if (frames < 20) map.tap(kThere, kCellSize + 30);  // a double click
            map.run_frames(100);
            EXPECT_EQ(get(map.app, saved::event_kind), kTalk)
                << "after a touch of " << frames << " frames in movement mode " << mode;
        }
    }
}

TEST(Walking, ThumbRestingOnTheScreenDoesNotSteer) {
    constexpr int kThumb = 20;
    rt::Devices hands;
    hands.handle_event({.kind = rt::DeviceEvent::Kind::touch, .phase = rt::TouchPhase::began});
    for (const bool holds : {false, true}) {
        SmallMap map({"############", "#.........@#", "############"});
        if (holds) map.game.sys.devices = &hands;
        map.app.v2_scr_x[0] = 9 * kCellSize;
        map.tap(kThumb, kCellSize + 30);
        hold_finger(map, kThumb, 60);
        EXPECT_EQ(map.x() == 9 * kCellSize, holds) << map.x();
        lift_finger(map);
        map.tap(kThumb, kCellSize + 30);
        map.run_frames(30);
        EXPECT_LT(map.x(), 9 * kCellSize)
            << "a tap at the same place should still make the party walk";
    }
}

TEST(Walking, TappedBlockIsPushedOneCell) {
    SmallMap map({"########", "#......#", "#@.B...#", "#......#", "########"});
    for (const int cell : {4, 5, 6, 6}) {
        map.tap(map.app.gchr_x[1] + 30, map.app.gchr_y[1] + 30);
        map.run_frames(80);
        EXPECT_EQ(map.app.gchr_x[1], cell * kCellSize)
            << "the block should move by one cell, up to the wall";
        EXPECT_EQ(map.x(), (cell - 1) * kCellSize);
    }
    map.tap(6 * kCellSize + 30, kCellSize + 40);
    map.run_frames(80);
    EXPECT_EQ(map.y(), kCellSize) << "the party should reach the ground above the block";
    map.tap(6 * kCellSize + 30, 2 * kCellSize + 30);
    map.run_frames(80);
    EXPECT_EQ(map.app.gchr_y[1], 3 * kCellSize);
    EXPECT_EQ(map.app.gchr_x[1], 6 * kCellSize);
}

TEST(Walking, TappedPersonIsSpokenToInEveryMovementMode) {
    constexpr std::string_view kNext = "#@...o.#", kBehindCounter = "#@..#o.#";
    for (const auto& [mode, row] :
         {std::pair{0, kNext}, {0, kBehindCounter}, {1, kNext}, {1, kBehindCounter}}) {
        SmallMap map({"########", row, "########"});
        if (row == kBehindCounter) map.app.map_ex_data[4][1] = 7;
        constexpr int kTalk = 4;
        set(map.app, saved::option_move_mode, mode);
        map.give_everybody_event(kTalk);
        map.tap(5 * kCellSize + 30, kCellSize + 30);
        map.run_frames(100);
        EXPECT_EQ(get(map.app, saved::event_kind), kTalk) << "mode " << mode << row;
    }
}

TEST(Walking, KeyPressCancelsTheRouteToATap) {
    SmallMap map({"########", "#@.....#", "########"});
    map.tap(6 * kCellSize + 20, kCellSize + 20);
    map.run_frames(15);
    ASSERT_GT(map.x(), kCellSize);
    map.run_frames(2, kLeft);
    const int x = map.x();
    map.run_frames(50);
    EXPECT_LT(std::abs(map.x() - x), 30) << "the party should finish its step and then stop";
}

TEST(Walking, TapRoutesAreDiagonalAndEndAtTheNearestPosition) {
    SmallMap map({"########", "#@.....#", "#......#", "#......#", "##.....#", "########"});
    map.tap(4 * kCellSize + 30, 4 * kCellSize + 30);
    map.run_frames(48);
    EXPECT_EQ(map.x(), 4 * kCellSize)
        << "three cells diagonally should take no longer than four cells straight ahead";
    EXPECT_EQ(map.y(), 4 * kCellSize);
    map.tap(20, 4 * kCellSize + 30);
    map.run_frames(200);
    EXPECT_EQ(map.x(), 1 * kCellSize) << "the party should stop as near to the wall as possible";
    EXPECT_EQ(map.y(), 3 * kCellSize);
}

TEST(Walking, UnreachableTapShowsAMarker) {
    SmallMap map({"###########", "#@.#......#", "####......#", "###########"});
    map.tap(8 * kCellSize, kCellSize + 30);
    EXPECT_GT(map.game.sys.route.unreachable_marker_frames, 0);
    map.run_frames(60);
    EXPECT_EQ(map.x(), kCellSize);
    EXPECT_EQ(map.game.sys.route.unreachable_marker_frames, 0);
}

struct Talking : testing::Test {
    /// Returns the character that the party talks to from a position in pixels when it faces a
    /// direction, or 0 for none.
    int talk_from(SmallMap& map, int x, int y, int facing) {
        constexpr int kTalk = 4;
        map.give_everybody_event(kTalk);
        set_position_and_home(map.app, 0, x, y);
        set_facing(map.app, 0, facing);
        map.run_frames(3);
        set(map.app, saved::event_target, 0);
        map.run_frame(kSelect);
        return get(map.app, saved::event_running) ? get(map.app, saved::event_target) : 0;
    }
};

TEST_F(Talking, PersonRoughlyAheadAnswers) {
    const struct {
        int x, y, facing;
        bool answers;
    } cases[] = {
        {120, 120, 0, true},  {90, 120, 0, true},   {120, 90, 0, true},  {120, 156, 0, true},
        {120, 120, 2, false}, {120, 120, 1, false}, {60, 120, 0, false}, {180, 60, 3, true},
        {150, 60, 3, true},   {120, 60, 7, false},
    };
    for (const auto& [x, y, facing, answers] : cases) {
        SmallMap map({"######", "#....#", "#@.o.#", "#....#", "######"});
        EXPECT_EQ(talk_from(map, x, y, facing), answers ? 1 : 0) << x << ", " << y << ' ' << facing;
    }
}

TEST_F(Talking, PersonHalfAsideAnswersIfNobodyIsAhead) {
    // The character stands at 180, 120. In cases with a `friend_at`, a second character stands at
    // `friend_at`.
    constexpr PixelPosition kNobody = {0, 0};
    const struct {
        int x, y, facing;
        PixelPosition friend_at;
        int answers;
    } cases[] = {
        // The party stands above, below or beside the character, shifted by a third of a cell or
        // more. It faces past the character, part of which is still ahead: the character answers.
        {140, 60, 0, kNobody, 1},
        {220, 60, 2, kNobody, 1},
        {126, 180, 0, kNobody, 1},
        {200, 190, 2, kNobody, 1},
        {120, 90, 3, kNobody, 1},
        {240, 150, 1, kNobody, 1},
        {140, 60, 3, kNobody, 1},
        {130, 180, 1, kNobody, 1},
        {230, 60, 3, kNobody, 1},
        // The character is behind or beside the party, at a corner or too far away: nobody answers.
        {200, 60, 0, kNobody, 0},
        {180, 180, 2, kNobody, 0},
        {120, 60, 0, kNobody, 0},
        {120, 180, 1, kNobody, 0},
        {90, 60, 0, kNobody, 0},
        {140, 210, 0, kNobody, 0},
        // Of two characters, the one straight ahead answers.
        {140, 60, 0, {200, 60}, 2},
        {220, 60, 2, {160, 60}, 2},
        {140, 60, 0, {80, 60}, 1},
    };
    for (const auto& [x, y, facing, friend_at, answers] : cases) {
        SmallMap map({"######", "#....#", "#@.o.#", "#....#", "#....#", "######"});
        if (friend_at != kNobody) {
            const int num = map.app.eveChrCnt++;
            gchr_Chara(map.app, num, {.x = 4, .y = 3, .image = 1, .type = 0});
            set_position_and_home(map.app, num, friend_at.x, friend_at.y);
        }
        EXPECT_EQ(talk_from(map, x, y, facing), answers) << x << ", " << y << ' ' << facing;
    }
}

TEST_F(Talking, BoxAnswersEvenIfThePartyLooksPastIt) {
    for (const bool box : {false, true}) {
        SmallMap map({"######", "#....#", "#@.o.#", "#....#", "######"});
        if (box) map.app.gchr_char_type[1] = character_type::box;
        EXPECT_EQ(talk_from(map, 180, 180, 2), box ? 1 : 0);
    }
}

TEST_F(Talking, HedgeBlocksTalkingToAPersonHalfAside) {
    for (const bool hedge : {false, true}) {
        SmallMap map({"#####", hedge ? "#@_.#" : "#@..#", "#..o#", "#####"});
        EXPECT_EQ(talk_from(map, 140, 60, 0), hedge ? 0 : 1);
    }
}

TEST_F(Talking, WorksAcrossCountersButNotWalls) {
    for (const bool counter : {true, false}) {
        SmallMap map({"######", "#@#o.#", "######"});
        if (counter) map.app.map_ex_data[2][1] = 7;
        EXPECT_EQ(talk_from(map, kCellSize, kCellSize, 0), counter ? 1 : 0);
    }
}

TEST_F(Talking, KeyPressedWhileWalkingIsRemembered) {
    SmallMap map({"######", "#@.o.#", "######"});
    map.give_everybody_event(4);
    map.run_frames(8, kRight);
    map.run_frame(kRight | kSelect);
    map.run_frames(6);
    EXPECT_TRUE(get(map.app, saved::event_running));
}

TEST_F(Talking, TappedPersonIsApproachedAndSpokenTo) {
    SmallMap map({"########", "#@#....#", "#.#.o..#", "#......#", "########"});
    map.give_everybody_event(4);
    map.tap(4 * kCellSize + 30, 2 * kCellSize - 10);
    map.run_frames(150);
    EXPECT_TRUE(get(map.app, saved::event_running));
    EXPECT_EQ(get(map.app, saved::event_target), 1);
}

TEST_F(Talking, TallObjectsCanBeTappedAnywhereOnTheirImage) {
    constexpr int kRoof = 7, kBehind = 2 * kCellSize - 10;
    for (const bool tall : {false, true}) {
        SmallMap map({"########", "#@.....#", "#......#", "#......#", "########"});
        gchr_Chara(map.app, map.app.eveChrCnt++, {.x = 4, .y = 2, .image = 0, .type = 3});
        map.give_everybody_event(4);
        if (tall) map.app.map_ex2_data[4][1] = kRoof;
        map.tap(4 * kCellSize + 30, kBehind);
        map.run_frames(150);
        EXPECT_EQ(get(map.app, saved::event_running) != 0, tall);
        EXPECT_EQ(map.y() == kCellSize, !tall)
            << "only a tall thing should be approached from below";
    }
}

TEST(Holes, LeadBackToTheEntranceOrToTheRoomBelow) {
    SmallMap map({"#########", "#@.%%.#.#", "#########"});
    GameLib& app = map.app;
    set_position_and_home(app, 0, kCellSize, kCellSize);
    set(app, saved::pair_entry_x[0], kCellSize);
    set(app, saved::pair_entry_y[0], kCellSize);
    const int hp = get(app, saved::hp[0]);
    map.run_frames(40, kRight);
    map.run_frames(60);
    EXPECT_EQ(map.x(), kCellSize)
        << "after the fall, the party should be back where it entered the room";
    EXPECT_LT(get(app, saved::hp[0]), hp);
    app.pits = {{3, 1, 2, 1, 7, 1}};
    map.run_frames(40, kRight);
    map.run_frames(60);
    EXPECT_EQ(map.x(), 7 * kCellSize);
    EXPECT_FLOAT_EQ(app.gchr_scaleW[0], 1)
        << "the party should have its normal size after the fall";
}

TEST(Holes, PartyFallsOnlyAfterPushingOnAtTheEdge) {
    SmallMap map({"#######", "#@.%%.#", "#######"});
    map.run_frames(24, kRight);
    const int brink = map.x();
    EXPECT_NEAR(brink, 2 * kCellSize + kCellSize / 2, 12);
    map.run_frames(30);
    EXPECT_EQ(map.x(), brink) << "the party should stay at the edge when the key is released";
    map.run_frames(10, kLeft);
    EXPECT_LT(map.x(), brink);
    map.run_frames(40, kRight);
    EXPECT_GT(map.app.fall_frame[0], 0);
}

TEST(Holes, TappingThemFromTheEdgeMakesThePartyFall) {
    SmallMap map({"#########", "#@..%%%.#", "#########"});
    map.tap(5 * kCellSize + 30, kCellSize + 30);
    map.run_frames(80);
    EXPECT_EQ(map.x(), 3 * kCellSize) << "the first tap should only lead to the edge";
    EXPECT_EQ(map.app.fall_frame[0], 0);
    map.tap(5 * kCellSize + 30, kCellSize + 30);
    map.run_frames(30);
    EXPECT_GT(map.app.fall_frame[0], 0);
    map.run_frames(150);
    EXPECT_EQ(map.app.fall_frame[0], 0);
    EXPECT_EQ(map.app.ply_next_pos_x, -1) << "the party should fall only once";
}

TEST(Holes, BlockFillsAHoleAndStaysAfterLoading) {
    SmallMap map({"########", "#@B%..##", "########"});
    GameLib& app = map.app;
    map.run_frames(25, kRight);
    map.run_frames(10);
    map.run_frames(60, kRight);
    EXPECT_EQ(map.x(), 5 * kCellSize) << "the party should walk over the block in the hole";
    gchr_Chara(app, 1, {.x = 2, .y = 1, .image = 57, .type = character_type::push_block});
    EXPECT_EQ(app.gchr_x[1], 3 * kCellSize);
    EXPECT_TRUE(kotei_flo_chk(app, 3, 1));
}

TEST(Blocks, MoveByOneCellForAShortPress) {
    for (const int runs : {0, 1}) {
        SmallMap map({"########", "#@B....#", "########"});
        GameLib& app = map.app;
        for (int chapter = 0; chapter < saved::story_progress.count; ++chapter)
            set(app, saved::story_progress[chapter], 150);
        set(app, saved::dash_on, runs);
        map.run_frames(10, kRight);
        map.run_frames(20);
        EXPECT_EQ(app.gchr_x[1], 3 * kCellSize) << runs;
        map.run_frames(60, kRight);
        map.run_frames(20);
        EXPECT_EQ(app.gchr_x[1], 6 * kCellSize) << runs;
        EXPECT_EQ(map.x(), 5 * kCellSize) << runs;
    }
}

TEST(Blocks, CannotEnterPartlyBlockedCells) {
    SmallMap map({"#####", "#@B>#", "#####"});
    map.run_frames(30, kRight);
    map.run_frames(20);
    EXPECT_EQ(map.app.gchr_x[1], 2 * kCellSize);
    EXPECT_EQ(map.x(), kCellSize);
}

TEST(MovingFloors, CarryTheParty) {
    SmallMap map({"##########", "#@.%%%%..#", "##########"});
    GameLib& app = map.app;
    app.flo_thk_tbl = {{3, 1, 6, 1, 3, 30, 0}};
    const CharacterRecord record{
        .x = 3, .y = 1, .image = 78, .type = character_type::intangible, .movement = 5};
    const int floor = app.eveChrCnt++;
    gchr_Chara(app, floor, record);
    map.run_frames(21, kRight);
    EXPECT_EQ(map.x(), 3 * kCellSize);
    map.run_frames(60);
    ASSERT_GT(map.x(), 3 * kCellSize);
    ASSERT_LT(map.x(), 6 * kCellSize);
    sp_chr_save(app);
    const int x = app.gchr_x[floor];
    kotei_flo_free(app, floor);
    gchr_Chara(app, floor, record);
    EXPECT_EQ(app.gchr_x[floor], x)
        << "the moving floor should continue from the same place after loading";
    for (int i = 0; i < 200 && app.gchr_x[floor] < 6 * kCellSize; ++i) map.run_frame();
    EXPECT_EQ(map.x(), 6 * kCellSize);
    map.run_frames(25, kRight);
    EXPECT_EQ(map.x(), 8 * kCellSize);
}

TEST(MovingFloors, CanBeBoardedByATapWithoutFalling) {
    int rides = 0;
    for (int pause = 15; pause < 40; ++pause) {
        SmallMap map({"##########", "#@.%%%%..#", "##########"});
        GameLib& app = map.app;
        app.flo_thk_tbl = {{3, 1, 6, 1, 3, pause, 0}};
        const int floor = app.eveChrCnt++;
        gchr_Chara(
            app, floor,
            {.x = 3, .y = 1, .image = 78, .type = character_type::intangible, .movement = 5});
        map.tap(3 * kCellSize + 30, kCellSize + 30);
        for (int i = 0; i < 200 && app.gchr_x[floor] < 6 * kCellSize; ++i) {
            map.run_frame();
            ASSERT_EQ(app.fall_frame[0], 0) << "pause " << pause;
        }
        rides += map.x() == 6 * kCellSize;
    }
    EXPECT_GT(rides, 0);
}

TEST(MovingFloors, CanArriveUnderTheParty) {
    SmallMap map({"##########", "#.%%%%@..#", "##########"});
    GameLib& app = map.app;
    app.flo_thk_tbl = {{2, 1, 6, 1, 3, 0, 0}};
    const int floor = app.eveChrCnt++;
    gchr_Chara(app, floor,
               {.x = 2, .y = 1, .image = 78, .type = character_type::intangible, .movement = 5});
    for (int i = 0; i < 200 && app.gchr_x[floor] < 6 * kCellSize; ++i) map.run_frame();
    EXPECT_EQ(app.gchr_x[floor], 6 * kCellSize);
    EXPECT_EQ(map.x(), 6 * kCellSize);
    map.run_frames(30);
    EXPECT_LT(map.x(), 6 * kCellSize) << "the moving floor should carry the party";
}

TEST(Carrying, ObjectsArePutDownOnlyWhereThereIsRoom) {
    SmallMap map({"#######", "#@.#..#", "#.....#", "#######"});
    GameLib& app = map.app;
    const int lamp = app.eveChrCnt++;
    const CharacterRecord record{.x = 2, .y = 2, .image = 61, .special = kCarriableType};
    gchr_Chara(app, lamp, record);
    const auto confirm = [&](std::int64_t facing) {
        map.run_frames(2, facing);
        map.run_frames(4);
        map.run_frame(kSelect);
        map.run_frames(6);
    };
    map.run_frames(12, kDown);
    confirm(kRight);
    ASSERT_TRUE(is_carrying(app));
    map.run_frames(20, kRight);
    EXPECT_EQ(app.gchr_x[lamp], map.x()) << "the lamp should move together with the party";
    confirm(kUp);
    EXPECT_TRUE(is_carrying(app)) << "the lamp shouldn't be put down into a wall";
    confirm(kLeft);
    EXPECT_FALSE(is_carrying(app));
    EXPECT_EQ(app.gchr_x[lamp], 2 * kCellSize);
    gchr_Chara(app, lamp, record);
    EXPECT_EQ(app.gchr_x[lamp], 2 * kCellSize) << "the lamp should stay where it was put down";
    confirm(kLeft);
    ASSERT_TRUE(is_carrying(app));
    app.gchr_flg[lamp] = 0;  // a scene removes the lamp …
    map.run_frames(2);
    gchr_Chara(app, lamp, record);  // … and brings it back
    EXPECT_FALSE(is_carrying(app));
    EXPECT_EQ(app.gchr_ofy[lamp], 0) << "the lamp should be on the ground";
    confirm(kLeft);
    ASSERT_TRUE(is_carrying(app));
    prepare_map_change(app);
    EXPECT_FALSE(is_carrying(app))
        << "the party should no longer carry the lamp after leaving the map";
}

TEST(Carrying, TapRoutesWorkWhileCarrying) {
    SmallMap map({"####", "#@.#", "#.##", "#.##", "####"});
    const int lamp = map.app.eveChrCnt++;
    gchr_Chara(map.app, lamp, {.x = 2, .y = 1, .image = 61, .special = kCarriableType});
    map.run_frames(2, kRight);
    map.run_frames(4);
    map.run_frame(kSelect);
    map.run_frames(6);
    ASSERT_TRUE(is_carrying(map.app));
    map.tap(kCellSize + 20, 3 * kCellSize + 20);
    map.run_frames(60);
    EXPECT_EQ(map.y(), 3 * kCellSize);
}

TEST(Rails, CarryThePartyBothWaysAndEndAtBothSides) {
    SmallMap map({"##########", "#@.%%%%..#", "##########"});
    GameLib& app = map.app;
    map.game.sys.RailMoveDataTbl = {{0, 2, 1, 7, 1}, {1, 7, 1, 2, 1}};
    map.run_frames(20, kRight);
    EXPECT_EQ(app.rail, 0);
    map.run_frames(30);
    const int x = map.x();
    EXPECT_GT(x, 2 * kCellSize) << "the party should be on the rail above the gap";
    app.rail = -1;
    LoadRailMode(app);
    EXPECT_NEAR(map.x(), x, 1) << "the party should be at the same place after loading";
    map.run_frames(10, kLeft);
    EXPECT_LT(map.x(), x);
    map.run_frames(80, kRight);
    EXPECT_EQ(map.x(), 8 * kCellSize);
    map.tap(kCellSize + 30, kCellSize + 30);
    map.run_frames(150);
    EXPECT_EQ(map.x(), kCellSize)
        << "a tap on the other side of the gap should bring the party back";
    map.run_frames(30, kRight);
    ASSERT_EQ(app.rail, 0);
    set_position_and_home(app, 0, kCellSize,
                          kCellSize);  // moves the party off the rail, as a warp does
    LoadRailMode(app);
    map.run_frames(10);
    EXPECT_EQ(map.x(), kCellSize) << "loading shouldn't put the party back on the rail";
}

TEST(Companions, FollowThePartyWithoutBlockingIt) {
    SmallMap map({"##########", "#@.......#", "########.#", "##########"});
    GameLib& app = map.app;
    map.game.sys.fairy_move_ofs = 10;
    for (int i = 0; i < 2; ++i) {
        gchr_Chara(app, app.eveChrCnt++, {.x = 1, .y = 1, .image = 25, .movement = 18});
    }
    fairy_init(app);
    map.run_frames(71, kRight);
    EXPECT_EQ(map.x(), 8 * kCellSize);
    EXPECT_NEAR(app.gchr_x[1], 7 * kCellSize, 12);
    EXPECT_NEAR(app.gchr_x[2], 6 * kCellSize, 12);
    map.run_frames(60, kLeft);
    EXPECT_LT(map.x(), 3 * kCellSize);

    // Stairs move the party elsewhere on the map.
    set_character_position(app, 0, 8 * kCellSize, 2 * kCellSize);
    map.run_frames(1);
    EXPECT_EQ(app.gchr_x[1], 8 * kCellSize);
    EXPECT_EQ(app.gchr_y[1], kCellSize)
        << "the companion should appear beside the party, where it is visible";
    map.run_frames(60);
    EXPECT_EQ(app.gchr_x[2], 7 * kCellSize)
        << "the second companion should stand around the corner, because the nearer cell is taken";
    EXPECT_EQ(app.gchr_y[2], kCellSize);
}

TEST(Companions, LeaderIsDrawnAsTheHeroInScenes) {
    SmallMap map({"#####", "#@..#", "#####"}, 2);
    set_leader(map.app, 1);
    const auto seen = map.app.image_ptn[1];
    set(map.app, scene_cast_id, 3);
    map.run_frame();
    EXPECT_EQ(map.app.image_ptn[1], seen - 1);
    set(map.app, scene_cast_id, 0);
    map.run_frame();
    EXPECT_EQ(map.app.image_ptn[1], seen);

    constexpr int kFriend = 100, kTraits = 13;
    gchr_Chara(map.app, map.app.eveChrCnt++, {.x = 3, .y = 1, .image = 3});
    map.app.scr_data[kFriend + kTraits] = 1;
    map.app.sys->script_entry_offset[1] = kFriend;
    map.run_frame();
    EXPECT_EQ(map.app.image_ptn[1], seen - 1)
        << "a party member also stands on the map, so the party should be drawn as the hero, not "
           "as its leader";
}

TEST(Companions, LeaderChangeEndsDuringAConversation) {
    SmallMap map({"#####", "#@..#", "#####"}, 2);
    map.tap(kCellSize + 30, kCellSize + 30);
    lift_finger(map);
    map.run_frames(6);
    map.tap(kCellSize + 30, kCellSize + 30);
    lift_finger(map);
    map.run_frames(8);
    ASSERT_GT(map.app.gchr_z[0], 0);
    for (int i = 0; i < 40; ++i) update_characters(map.app, true);
    EXPECT_EQ(map.app.gchr_z[0], 0);
}

TEST(Companions, StandOnAMovingFloorWithTheParty) {
    SmallMap map({"##########", "#@.%%%%..#", "##########"});
    GameLib& app = map.app;
    app.flo_thk_tbl = {{3, 1, 6, 1, 3, 30, 0}};
    gchr_Chara(app, app.eveChrCnt++, {.x = 1, .y = 1, .image = 25, .movement = 18});
    const int floor = app.eveChrCnt++;
    gchr_Chara(app, floor,
               {.x = 3, .y = 1, .image = 78, .type = character_type::intangible, .movement = 5});
    fairy_init(app);
    map.run_frames(21, kRight);
    map.run_frames(60);
    ASSERT_LT(map.x(), 6 * kCellSize);
    EXPECT_NEAR(app.gchr_x[1], app.gchr_x[floor], kCellSize / 2);
}

TEST(Companions, AvoidHolesBesideTheParty) {
    SmallMap map({"#####", "#%@%#", "##.##", "#####"});
    gchr_Chara(map.app, map.app.eveChrCnt++, {.x = 2, .y = 1, .image = 25, .movement = 18});
    fairy_init(map.app);
    map.run_frames(60);
    EXPECT_EQ(map.app.gchr_x[1], 2 * kCellSize);
    EXPECT_EQ(map.app.gchr_y[1], 2 * kCellSize);
}

TEST(FloorPlates, StartEventsWhenSteppedOnAndWhenEmpty) {
    SmallMap map({"########", "#@...o.#", "########"});
    GameLib& app = map.app;
    int events = 0;
    map.give_everybody_event(4);
    constexpr int kPlate = 17;
    for (const int mx : {2, 5}) {
        gchr_Chara(app, app.eveChrCnt++,
                   {.x = mx,
                    .y = 1,
                    .image = 78,
                    .type = character_type::floor_object,
                    .movement = kPlate});
    }
    const auto walk = [&](int frames, std::int64_t key) {
        map.run_frames(frames, key);
        map.run_frames(6);
        events += get(app, saved::event_running);
        set(app, saved::event_running, 0);
        set(app, saved::event_kind, 0);
    };
    walk(1, 0);
    EXPECT_EQ(events, 0) << "somebody stands on the second floor plate from the start, so it "
                            "shouldn't start an event";
    walk(11, kRight);
    EXPECT_EQ(events, 1);
    EXPECT_TRUE(get(app, saved::switch_pressed[1]));
    walk(10, kRight);
    EXPECT_EQ(events, 2);
    EXPECT_FALSE(get(app, saved::switch_pressed[1]));
}

TEST(FloorPlates, EventsOfTwoPlatesRunInSequence) {
    SmallMap map({"######", "#@...#", "######"});
    GameLib& app = map.app;
    map.give_everybody_event(4);
    constexpr int kPlate = 17;
    for (int i = 0; i < 2; ++i) {
        gchr_Chara(app, app.eveChrCnt++,
                   {.x = 2,
                    .y = 1,
                    .image = 78,
                    .type = character_type::floor_object,
                    .movement = kPlate});
    }
    map.run_frame();
    map.run_frames(11, kRight);
    int events = 0;
    for (int i = 0; i < 3; ++i) {
        map.run_frames(6);
        events += get(app, saved::event_running);
        set(app, saved::event_running, 0);
        set(app, saved::event_kind, 0);
    }
    EXPECT_EQ(events, 2);
}

TEST(Warps, TakeThePartyOncePerArrival) {
    SmallMap map({"#########", "#@..#...#", "#########"});
    map.add_warp(3, 1, 5, 1);
    map.run_frames(60, kRight);
    EXPECT_GE(map.x(), 5 * kCellSize) << "the warp should take the party through the wall";
    map.add_warp(6, 1, 1, 1);
    map.run_frames(60, kLeft);
    EXPECT_LT(map.x(), 4 * kCellSize);
}

TEST(Warps, WorkOnTheBorderOfTwoWarps) {
    SmallMap map({"#####", "#@..#", "#...#", "#...#", "#####"});
    map.add_warp(1, 3, 3, 1);
    map.add_warp(2, 3, 3, 1);
    set_position_and_home(map.app, 0, kCellSize + kCellSize / 2, kCellSize);
    map.run_frames(60, kDown);
    EXPECT_EQ(map.x(), 3 * kCellSize);
}

TEST(Warps, WorkAgainAfterSteppingOff) {
    SmallMap map({"#########", "#@..#...#", "#########"});
    map.add_warp(3, 1, 5, 1);
    map.app.now_hit_worp_idx = 0;
    map.run_frames(60, kRight);
    EXPECT_GE(map.x(), 5 * kCellSize);
}

TEST(Warps, CanBeUsedByTappingWhileStandingOnThem) {
    SmallMap map({"#########", "#@..#...#", "#########"});
    map.add_warp(1, 1, 6, 1);
    map.app.now_hit_worp_idx = 0;
    map.tap(kCellSize + 30, kCellSize + 30);
    map.run_frames(60);
    EXPECT_GE(map.x(), 5 * kCellSize);
}

TEST(Warps, CanBeOneWayForRiders) {
    SmallMap map({"#######", "#@.o.o#", "#######"});
    GameLib& app = map.app;
    map.add_warp(3, 1, 1, 1);
    set_position_and_home(app, 0, 3 * kCellSize, kCellSize);
    constexpr int kGate = 2;
    set_position_and_home(app, kGate, 3 * kCellSize, kCellSize);
    app.gchr_spc[kGate] = 2;
    set_facing(app, kGate, 0);
    set(app, saved::vehicle_state, 4);
    set(app, saved::slide_fast, 1);
    for (const auto& [way, passes] : {std::pair{0, true}, {1, true}, {2, false}, {5, false}}) {
        app.gchr_move_muki[0] = way;
        EXPECT_EQ(gctrl_worp_hit_chk(app, 0, 3 * kCellSize, kCellSize) >= 0, passes) << way;
    }
}

TEST(Walking, RunningCanStartInACorner) {
    SmallMap map({"#####", "#^^.#", "#<@.#", "#<..#", "#####"});
    for (int chapter = 0; chapter < saved::story_progress.count; ++chapter)
        set(map.app, saved::story_progress[chapter], 150);
    map.run_frames(60, kUp);
    map.run_frames(60, kLeft);
    map.run_frames(5);
    const int x = map.x(), y = map.y();
    set(map.app, saved::dash_on, 1);
    map.run_frames(30, kRight);
    EXPECT_GT(map.x(), x + kCellSize / 2);
    map.run_frames(30, kDown);
    EXPECT_GT(map.y(), y + kCellSize / 2);
}

TEST(Walking, RunningCanStartBetweenAHedgeAndAPerson) {
    SmallMap map({"######", "#....#", "#.<@.#", "#.<.o#", "#....#", "######"});
    for (int chapter = 0; chapter < saved::story_progress.count; ++chapter)
        set(map.app, saved::story_progress[chapter], 150);
    // A position that the party can reach by walking, but not by running.
    set_position_and_home(map.app, 0, 132, 162);
    set_position_and_home(map.app, 1, 180, 162);
    set(map.app, saved::dash_on, 1);
    for (const std::int64_t way : {kUp, kDown, kLeft, kRight}) map.run_frames(12, way);
    EXPECT_GT(std::abs(map.x() - 132) + std::abs(map.y() - 162), kCellSize / 2);
}

/// Holds a direction key before and after the end of a conversation. At its end, the game moves the
/// party to the corner of a cell, because paths to tapped places start there.
void walk_through_talk_end(SmallMap& map, int x, int y, std::int64_t way) {
    set_position_and_home(map.app, 0, x, y);
    map.run_frames(6, way);
    map.app.event_after_chk_time = 1;
    map.run_frames(20, way);
}

TEST(Walking, EndOfATalkDoesNotMoveThePartyIntoAHedge) {
    SmallMap map({"#####", "#.^.#", "#@..#", "#####"});
    walk_through_talk_end(map, 140, 80, kLeft);
    EXPECT_GE(map.y(), 78);
}

TEST(Walking, PartyWalksStraightOnAfterATalk) {
    for (int off = 0; off < kCellSize; off += 10) {
        SmallMap map({"##########", "#........#", "#........#", "#@.......#", "##########"});
        walk_through_talk_end(map, 120 + off, 130, kRight);
        EXPECT_EQ(map.y(), 120) << off;
        EXPECT_GT(map.x(), 230 + off) << off;
    }
}

TEST(Walking, ChangingPaceDoesNotMoveTheParty) {
    SmallMap map({"#####", "#...#", "#@..#", "#####"});
    for (int chapter = 0; chapter < saved::story_progress.count; ++chapter)
        set(map.app, saved::story_progress[chapter], 150);
    rt::Devices hands;
    map.game.sys.devices = &hands;
    set_position_and_home(map.app, 0, 84, 102);
    hands.handle_event({.code = static_cast<int>(rt::Key::r), .down = true});
    map.run_frame();
    hands.begin_frame();
    map.run_frames(20);
    EXPECT_TRUE(get(map.app, saved::dash_on));
    EXPECT_EQ(map.x(), 84);
    EXPECT_EQ(map.y(), 102);
}

TEST(Walking, PushingAWallBesideAHoleDoesNotCauseAFall) {
    SmallMap map({"#####", "#.%##", "#.@##", "#####"});
    map.app.atrWlk[kWater] = map.app.atrWlk[kSea];
    // A position off the grid, as it remains after a change between walking and running.
    set_position_and_home(map.app, 0, 2 * kCellSize, 2 * kCellSize - 45);
    map.run_frames(60, kRight);
    EXPECT_EQ(map.x(), 2 * kCellSize);
    EXPECT_FALSE(map.app.fall_frame[0]);
}

TEST(Jumps, OnlyLeadDownFromALedge) {
    SmallMap map({"###", "#@#", "#2#", "#1#", "#1#", "###"});
    map.app.map_dat_height[1][1] = 2;
    map.app.gchr_height[0].fill(2);
    set(map.app, saved::option_keep_walking, 1);
    map.run_frames(2, kDown);
    map.run_frames(90);
    EXPECT_EQ(map.y(), 2 * kCellSize) << "the party should only jump down while a key is held";
    map.run_frames(90, kDown);
    EXPECT_EQ(map.y(), 4 * kCellSize);
    map.run_frames(90, kUp);
    EXPECT_EQ(map.y(), 3 * kCellSize);
}

TEST(Jumps, CrossTheWallBelowALedge) {
    for (const int off_the_grid : {0, 6, 24}) {
        SmallMap map({"###", "#@#", "#2#", "###", "#1#", "#1#", "###"});
        map.app.map_dat_height[1][1] = 2;
        map.app.gchr_height[0].fill(2);
        set_position_and_home(map.app, 0, kCellSize, kCellSize + off_the_grid);
        map.run_frames(28, kDown);
        map.run_frames(40);
        EXPECT_EQ(map.y() / kCellSize, 4) << "from " << off_the_grid;
    }
}

TEST(Scripts, AddAndRemoveCharacters) {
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
    map.run_frames(11, kDown);
    char_make_ctrl(app);
    app.scr_x = app.scr_y = 0;
    EXPECT_EQ(map.x(), kCellSize) << "the script shouldn't move the party";
    EXPECT_EQ(map.y(), 2 * kCellSize);
    EXPECT_EQ(app.worp_chr_idx, 1);
    ASSERT_TRUE(gchr_chk_life(app, 2));
    EXPECT_EQ(app.gchr_x[2], 3 * kCellSize);
    app.makFlgIdx[2] = 0;
    char_make_ctrl(app);
    EXPECT_FALSE(gchr_chk_life(app, 2));
}

TEST(SavedObjects, KeepTheirPushedPositionAfterLoading) {
    SmallMap map({"######", "#@B..#", "######"});
    GameLib& app = map.app;
    map.run_frames(40, kRight);
    const int x = app.gchr_x[1];
    ASSERT_GT(x, 2 * kCellSize);
    constexpr int kMillstone = 758;  // numbers of images can be larger than a byte
    app.gchr_image_num[1] = kMillstone;
    sp_chr_keep(app, 1);
    set_position_and_home(app, 1, 2 * kCellSize, kCellSize);
    sp_chr_req(app, 1);
    EXPECT_EQ(app.gchr_x[1], x);
    EXPECT_EQ(app.gchr_image_num[1], kMillstone);
    sp_chr_init(app);
    set_position_and_home(app, 1, 2 * kCellSize, kCellSize);
    sp_chr_req(app, 1);
    EXPECT_EQ(app.gchr_x[1], 2 * kCellSize)
        << "when the party enters the map again, the block should be back in its place";
}

TEST(Events, ReportAnExpiredItemEffect) {
    SmallMap map({"#####", "#@..#", "#####"});
    GameLib& app = map.app;
    map.game.sys.expired_effect = {39, saved::treasure_sight_steps, 5};
    EXPECT_TRUE(PopUpMessageSet(app));
    EXPECT_EQ(get(app, saved::event_kind), 39);
    EXPECT_FALSE(app.code_put_work_str[0].empty());
    set(app, saved::event_kind, 0);
    EXPECT_FALSE(PopUpMessageSet(app));
}

TEST(Events, StartAfterAJumpHasEnded) {
    SmallMap map({"###", "#@#", "#2#", "#1#", "#1#", "###"});
    GameLib& app = map.app;
    app.map_dat_height[1][1] = 2;
    app.gchr_height[0].fill(2);
    for (int i = 0; i < 90 && !is_jumping(app); ++i) map.run_frame(kDown);
    map.game.sys.expired_effect = {39, saved::treasure_sight_steps, 5};
    for (int i = 0; i < 90 && get(app, saved::event_kind) == 0; ++i) map.run_frame();
    EXPECT_EQ(get(app, saved::event_kind), 39);
    EXPECT_EQ(map.y(), 3 * kCellSize);
    EXPECT_FALSE(is_jumping(app));
}

TEST(Walking, InvalidSavedPositionIsReplacedByTheEntrance) {
    const std::vector<std::string_view> rows(9, "#%........");
    for (const auto [saved, x, y] :
         {std::array{2, 2, 3}, std::array{0, 8, 7}, std::array{1, 8, 7}, std::array{5, 8, 7}}) {
        SmallMap map(rows);
        map.app.map_dat_height[5][3] = kNoFloor;  // the party can never stand here
        set(map.app, saved::player_x, saved * kCellSize);
        set(map.app, saved::player_y, 3 * kCellSize);
        map.app.continue_flg = 1;
        gchr_Chara(map.app, 0, {.x = 1, .y = 1, .image = 1, .type = character_type::person});
        map.run_frames(60);  // enough frames to fall into a hole first
        EXPECT_EQ(map.x(), x * kCellSize);
        EXPECT_EQ(map.y(), y * kCellSize);
    }
}

TEST(Holes, LoadingAboveAHoleLeadsBackToTheEntrance) {
    SmallMap map(std::vector<std::string_view>(9, "#.%......."));
    set(map.app, saved::player_x, 2 * kCellSize);
    set(map.app, saved::player_y, 3 * kCellSize);
    set(map.app, saved::pair_entry_x[0], 5 * kCellSize);
    set(map.app, saved::pair_entry_y[0], 2 * kCellSize);
    map.app.continue_flg = 1;
    gchr_Chara(map.app, 0, {.x = 1, .y = 1, .image = 1, .type = character_type::person});
    map.run_frames(60);
    EXPECT_EQ(map.x(), 5 * kCellSize)
        << "the party should be where it entered the room, not at the map's entrance";
    EXPECT_EQ(map.y(), 2 * kCellSize);
}

TEST(Props, StayWithTheSamePerson) {
    SmallMap map({"#####", "#@.o#", "#####"});
    GameLib& app = map.app;
    constexpr int kUncle = 27, kBowl = 189, kBranches = 1178;
    const CharacterRecord record{.x = 3, .y = 1, .image = app.gchr_image_num[1], .type = 3};
    app.gchr_carried[1] = kBowl;
    app.gchr_worn[1] = kBranches;
    gchr_Chara(app, 1, record);
    EXPECT_EQ(app.gchr_carried[1], kBowl)
        << "the same person should still hold the bowl in the next scene";
    gchr_Chara(app, 1, {.x = 3, .y = 1, .image = kUncle, .type = 3});
    EXPECT_EQ(app.gchr_carried[1], 0);
    EXPECT_EQ(app.gchr_worn[1], 0);
}

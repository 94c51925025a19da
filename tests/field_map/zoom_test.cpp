/*
 * Sends touches, keys and clicks to a whole game and checks whether they zoom the map or move the
 * party. `Pinch` plays a complete gesture and returns the zoom that remains after it. The tests
 * then compare that zoom and the party's x position before and after further input.
 */
#include <gtest/gtest.h>

#include "field/map/views.h"
#include "state/cell_size.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

/// Pinches with two fingers, on the village's road.
struct Pinch {
    Pinch() {
        game.go_to_village();
        game.run_frames(60);
    }

    /// Moves the fingers from one distance to another, lifts them and returns the zoom. The second
    /// finger may come and go `delay` frames after the first.
    float move_fingers(int start_distance, int end_distance, int delay = 0) {
        // The fingers lie evenly on both sides of x = 568: a distance of 200 puts them at 468 and
        // 668.
        constexpr int kFrames = 20, kMiddle = 568, kY = 320;
        const auto both = [&](rt::TouchPhase phase, int apart) {
            game.send_touch(0, phase, kMiddle - apart / 2, kY);
            // The delay applies only when fingers come and go, which leaves one finger alone on
            // the screen for that time.
            if (phase != rt::TouchPhase::moved) game.run_frames(delay);
            game.send_touch(1, phase, kMiddle + apart / 2, kY);
            game.run_frames(1);
        };
        both(rt::TouchPhase::began, start_distance);
        // From 200 to 700, each of the 20 steps adds 25 pixels. Multiplying before dividing keeps
        // the integer steps even.
        for (int i = 1; i <= kFrames; ++i)
            both(rt::TouchPhase::moved,
                 start_distance + (end_distance - start_distance) * i / kFrames);
        both(rt::TouchPhase::ended, end_distance);
        game.run_frames(10);
        return game.app.sys->layer_zoom[1];
    }

    Game game;
};

}  // namespace

TEST(Zoom, PinchingZoomsUntilThePartyMoves) {
    Pinch pinch;
    GameLib& app = pinch.game.app;
    const int x = app.gchr_x[0];
    EXPECT_GT(pinch.move_fingers(200, 700), 1.2F);
    EXPECT_EQ(app.gchr_x[0], x)
        << "zooming with two fingers shouldn't make the party walk to one of them";
    for (const int later : {4, 10}) {
        pinch.move_fingers(200, 700, later);
        pinch.game.run_frames(60);
        EXPECT_NEAR(app.gchr_x[0], x, kCellSize)
            << "the party shouldn't walk far before the second finger touches the screen";
    }
    // Walking by key must set the zoom back to exactly 1. The click further down checks the same
    // for walking by pointer, after the map was made smaller.
    pinch.game.send_key(rt::Key::right, true);
    pinch.game.run_frames(40);
    pinch.game.send_key(rt::Key::right, false);
    EXPECT_EQ(app.sys->layer_zoom[1], 1);
    EXPECT_GT(app.gchr_x[0], x);
    EXPECT_LT(pinch.move_fingers(700, 200), 0.9F);
    pinch.game.click(300, 320);
    pinch.game.run_frames(20);
    EXPECT_EQ(app.sys->layer_zoom[1], 1);
}

TEST(Fingers, SteerThePartyWhileAHandRestsOnTheScreen) {
    constexpr int kHand = 300, kMiddle = 568, kY = 320, kTap = 8, kRests = 60;
    Game game;
    game.go_to_village();
    game.run_frames(60);
    game.send_touch(0, rt::TouchPhase::began, kHand, kY);
    game.run_frames(kRests);
    game.press(rt::Key::right);
    game.run_frames(kTap);
    const int here = game.app.gchr_x[0];
    game.run_frames(kRests);
    EXPECT_EQ(game.app.gchr_x[0], here)
        << "after a key press, the party shouldn't walk back to a finger that rests on the screen";
    // A tap two cells beside the middle should move the party about two cells, although the first
    // finger still rests at x = 300.
    for (const int way : {-2 * kCellSize, 2 * kCellSize}) {
        const int x = game.app.gchr_x[0];
        game.send_touch(1, rt::TouchPhase::began, kMiddle + way, kY);
        game.run_frames(kTap);
        game.send_touch(1, rt::TouchPhase::ended, kMiddle + way, kY);
        game.run_frames(kRests);
        EXPECT_NEAR(game.app.gchr_x[0], x + way, kCellSize);
    }
    game.send_touch(1, rt::TouchPhase::began, kMiddle, kY);
    // The distance to the resting finger grows from 268 to 828 pixels, which would be a clear
    // pinch if that finger still counted.
    for (int way = 0; way < kMiddle; way += kTap) {
        game.send_touch(1, rt::TouchPhase::moved, kMiddle + way, kY);
        game.run_frames();
    }
    EXPECT_FALSE(game.app.sys->pinch_flg)
        << "the second finger should steer the party and not zoom the map";
}

#include <gtest/gtest.h>

#include "field/map/views.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

/// Two fingers on the village's road.
struct Pinch {
    Pinch() {
        game.go_to_village();
        game.frames(60);
    }

    /// They move from one distance to another, and leave.
    float from(int narrow, int wide) {
        constexpr int kFrames = 20, kMiddle = 568, kY = 320;
        const auto both = [&](rt::TouchPhase phase, int apart) {
            game.finger(0, phase, kMiddle - apart / 2, kY);
            game.finger(1, phase, kMiddle + apart / 2, kY);
            game.frames(1);
        };
        both(rt::TouchPhase::began, narrow);
        for (int i = 1; i <= kFrames; ++i)
            both(rt::TouchPhase::moved, narrow + (wide - narrow) * i / kFrames);
        both(rt::TouchPhase::ended, wide);
        game.frames(10);
        return game.app.sys->layer_zoom[1];
    }

    Game game;
};

}  // namespace

TEST(Zoom, TwoFingersBringTheMapNearerUntilOneGoesOn) {
    Pinch pinch;
    GameLib& app = pinch.game.app;
    const int x = app.gchr_x[0];
    EXPECT_GT(pinch.from(200, 700), 1.2F);
    EXPECT_EQ(app.gchr_x[0], x) << "nobody walks to where a finger was";
    pinch.game.key(rt::Key::right, true);
    pinch.game.frames(40);
    pinch.game.key(rt::Key::right, false);
    EXPECT_EQ(app.sys->layer_zoom[1], 1);
    EXPECT_GT(app.gchr_x[0], x);
    EXPECT_LT(pinch.from(700, 200), 0.9F);
    pinch.game.click(300, 320);
    pinch.game.frames(20);
    EXPECT_EQ(app.sys->layer_zoom[1], 1);
}

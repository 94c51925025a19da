/*
 * Checks the easing curves, which take a time, a duration, a start value and an end value, first
 * at both ends and then at points in between.
 */
#include "common/easing.h"

#include <gtest/gtest.h>

using namespace seirinki;

TEST(Easing, EveryCurveReachesBothEnds) {
    using namespace Easing;
    for (const Curve& curve :
         {Linear,       QuadIn, QuadOut,  QuadInOut, QuintOut,  SineIn,    SineInOut,
          ExpIn,        ExpOut, ExpInOut, CircIn,    CircInOut, ElasticIn, ElasticOut,
          ElasticInOut, BackIn, BackOut,  BackInOut, BounceIn,  BounceOut, BounceInOut}) {
        EXPECT_NEAR(curve(0, 2, 3, 7), 3, 1e-5);
        // The end must be exact, while the start may be off by a rounding error.
        EXPECT_EQ(curve(2, 2, 3, 7), 7);
        EXPECT_EQ(curve(2, 2, Vec2{3, 0}, Vec2{7, 1}), (Vec2{7, 1}));
    }
}

TEST(Easing, CurvesPassKnownPoints) {
    using namespace Easing;
    // The first half follows 2 * t * t, here 2 * 0.0625 = 0.125.
    EXPECT_FLOAT_EQ(QuadInOut(0.25f, 1, 0, 1), 0.125f);
    EXPECT_FLOAT_EQ(CubicOut(0.5f, 1, 0, 1), 0.875f);
    EXPECT_FLOAT_EQ(SineIn(0.5f, 1, 0, 1), 0.29289323f);
    EXPECT_FLOAT_EQ(ExpOut(0.1f, 1, 0, 1), 0.5f);
    EXPECT_FLOAT_EQ(BounceOut(0.5f, 1, 0, 1), 0.765625f);
    EXPECT_FLOAT_EQ(ElasticOut(0.15f, 1, 0, 1), 1.3535534f);
    // This curve overshoots its end value before it settles.
    EXPECT_GT(BackOut(0.5f, 1, 0, 100, 2), 100);
    // The time 9 is past the duration 3, so the result stays at the end value.
    EXPECT_EQ(EaseInOut({}, {4, 0, 0}, 9, 3), (Vec3{4, 0, 0}));
}

/*
 * Feeds made-up drawing times to the frame skipper and to the detector of slow drawing, without a
 * real clock. A picture stands for one frame plus the skipped ones, and the game should reach 600
 * frames in ten seconds.
 */
#include "runtime/frame_pacing.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

/// Returns how many frames run in ten seconds, if drawing the pictures takes these times in turn,
/// in ms.
int frames_in_ten_seconds(const std::vector<float>& pictures) {
    rt::FrameSkipper pace;
    int frames = 0;
    float passed = 0;
    for (std::size_t n = 0; passed < 10'000; ++n) {
        // The times repeat in turn, so {16, 50} alternates between quick and slow pictures.
        const float took = pictures[n % pictures.size()];
        frames += 1 + pace.frames_to_skip(took / 1000);
        passed += took;
    }
    return frames;
}

TEST(Pace, GameSpeedIsIndependentOfTheFrameRate) {
    // At 99 ms, about 101 pictures fit into ten seconds, so each has to stand for about six
    // frames.
    for (const std::vector<float>& pictures : std::vector<std::vector<float>>{
             {16.7f}, {15, 17, 18}, {20}, {25}, {33.3f}, {16, 50}, {66}, {99}}) {
        EXPECT_NEAR(frames_in_ten_seconds(pictures), 600, 15) << pictures.front() << " ms";
    }
}

TEST(Pace, SkipsNothingAfterASingleSlowFrame) {
    rt::FrameSkipper pace;
    // The picture of 0.1 s lasts six frames, but a lone one must not cause a jump.
    for (const float took : {0.017f, 0.016f, 0.1f, 0.017f, 0.016f, 0.017f}) {
        EXPECT_EQ(pace.frames_to_skip(took), 0);
    }
}

TEST(SlowDrawingDetector, ReportsAfterTenSeconds) {
    const auto seconds_to_report = [](float picture) {
        rt::SlowDrawingDetector pictures;
        float passed = 0;
        // The limit of 60 s ends the loop if nothing is reported, as expected at 30 pictures per
        // second.
        while (passed < 60) {
            passed += picture;
            if (pictures.add_frame(picture)) break;
        }
        return passed;
    };
    EXPECT_NEAR(seconds_to_report(1 / 20.0f), 10, 0.1);
    EXPECT_GT(seconds_to_report(1 / 30.0f), 59);
}

}  // namespace

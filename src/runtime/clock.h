#pragma once

#include <cstdint>

namespace rt {

/// The time of the current frame. It doesn't change within a frame.
struct Clock {
    double now = 0;        ///< scaled seconds since the start
    double real_now = 0;   ///< unscaled seconds since the start
    float delta = 0;       ///< scaled seconds since the previous frame
    float real_delta = 0;  ///< unscaled seconds since the previous frame
    float scale = 1;       ///< speed of the game's time; 1 = normal
    long frame = 0;        ///< number of frames so far, whether drawn or not
    std::int64_t utc = 0;  ///< real time (UTC) in milliseconds since 1970

    /// Advances the clock by one frame.
    void advance(float seconds) {
        real_delta = seconds;
        delta = seconds * scale;
        real_now += real_delta;
        now += delta;
        ++frame;
    }
};

}  // namespace rt

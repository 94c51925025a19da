#pragma once

#include <cstdint>

namespace rt {

/// Time as the running frame sees it. It stands still within a frame.
struct Clock {
    double now = 0;        ///< scaled seconds since the start
    double real_now = 0;   ///< the same, untouched by `scale`
    float delta = 0;       ///< scaled seconds since the frame before
    float real_delta = 0;  ///< the same, untouched by `scale`
    float scale = 1;       ///< how fast the game's time goes
    long frame = 0;        ///< frames so far, seen or not
    std::int64_t utc = 0;  ///< the world's time in milliseconds since 1970

    /// Moves on by one frame.
    void advance(float seconds) {
        real_delta = seconds;
        delta = seconds * scale;
        real_now += real_delta;
        now += delta;
        ++frame;
    }
};

}  // namespace rt

#pragma once

#include <algorithm>
#include <array>

namespace rt {

/// Keeps the game at normal speed when the frame rate is low. The game logic runs at 60 frames per
/// second. If the machine or the display can't show that many, some frames run without being drawn.
class FrameSkipper {
  public:
    /// Returns how many frames to run without drawing before the next drawn frame. `seconds` is the
    /// duration of the last drawn frame.
    int frames_to_skip(float seconds) {
        constexpr int kMaxSkipped = 5;  // with more, a slow machine would draw even fewer frames
        constexpr float kFramesPerSecond = 60, kMaxLead = 1, kMaxRemainingDelay = 1;
        std::rotate(recent_seconds_.begin(), recent_seconds_.begin() + 1, recent_seconds_.end());
        recent_seconds_.back() = seconds;
        // Uses the median of the last three durations. After a single long frame, the game
        // therefore continues where it was, instead of skipping frames to catch up.
        std::array<float, 3> sorted = recent_seconds_;
        std::ranges::sort(sorted);
        const float elapsed_frames = sorted[1] * kFramesPerSecond;
        // The delay decays over time, so frames that are only slightly late never add up to a
        // skipped frame.
        constexpr float kDecay = 0.95f;
        delay_frames_ = std::max(delay_frames_ * kDecay + elapsed_frames - 1, -kMaxLead);
        const int skipped = std::clamp(static_cast<int>(delay_frames_), 0, kMaxSkipped);
        delay_frames_ = std::min(delay_frames_ - static_cast<float>(skipped), kMaxRemainingDelay);
        return skipped;
    }

  private:
    std::array<float, 3> recent_seconds_{};
    float delay_frames_ = 0;  ///< below 0 if frames were early
};

/// Detects whether a machine is too slow to draw the game.
class SlowDrawingDetector {
  public:
    /// Counts a drawn frame that took `seconds`. Returns true after ten seconds with fewer than 25
    /// drawn frames per second.
    bool add_frame(float seconds) {
        ++frames_;
        seconds_ += seconds;
        if (seconds_ < 10) return false;
        const bool slow = frames_ < 250;
        *this = {};
        return slow;
    }

  private:
    int frames_ = 0;
    float seconds_ = 0;
};

}  // namespace rt

#pragma once

#include <algorithm>
#include <array>

namespace rt {

/// Keeps the game at normal speed when the frame rate is low. The game logic runs at 60 frames per
/// second. If the machine or the display can't show that many, some frames run without being drawn.
class Pace {
  public:
    /// Returns how many frames to run without drawing before the next drawn frame. `seconds` is the
    /// duration of the last drawn frame.
    int unseen_frames(float seconds) {
        constexpr int kMost = 5;  // with more, a slow machine would draw even fewer frames
        std::rotate(lately_.begin(), lately_.begin() + 1, lately_.end());
        lately_.back() = seconds;
        // Uses the median of the last three durations. After a single long frame, the game
        // therefore continues where it was, instead of skipping frames to catch up.
        std::array<float, 3> sorted = lately_;
        std::ranges::sort(sorted);
        // The delay decays over time, so frames that are only slightly late never add up to a
        // skipped frame.
        behind_ = std::max(behind_ * 0.95f + sorted[1] * 60 - 1, -1.0f);
        const int unseen = std::clamp(static_cast<int>(behind_), 0, kMost);
        behind_ = std::min(behind_ - static_cast<float>(unseen), 1.0f);
        return unseen;
    }

  private:
    std::array<float, 3> lately_{};
    float behind_ = 0;  ///< delay in frames; below 0 if frames were early
};

/// Detects whether a machine is too slow to draw the game.
class SlowPictures {
  public:
    /// Counts a drawn frame that took `seconds`. Returns true after ten seconds with fewer than 25
    /// drawn frames per second.
    bool count(float seconds) {
        ++pictures_;
        passed_ += seconds;
        if (passed_ < 10) return false;
        const bool slow = pictures_ < 250;
        *this = {};
        return slow;
    }

  private:
    int pictures_ = 0;
    float passed_ = 0;
};

}  // namespace rt

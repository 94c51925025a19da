#pragma once

#include <algorithm>
#include <array>

namespace rt {

/// Keeps the game's speed where few pictures are shown. The game counts its time in frames, 60 a
/// second. If the machine draws or the display shows fewer pictures, some frames run without being
/// drawn, so that nothing in the game slows down.
class Pace {
  public:
    /// How many frames to run without drawing before the next picture. `seconds` is how long the
    /// last picture took.
    int unseen_frames(float seconds) {
        constexpr int kMost = 5;  // more would leave a slow machine even fewer pictures
        std::rotate(lately_.begin(), lately_.begin() + 1, lately_.end());
        lately_.back() = seconds;
        // The median of the last three: after a single hitch the game waits instead of jumping.
        std::array<float, 3> sorted = lately_;
        std::ranges::sort(sorted);
        // The delay fades with time, so pictures that are only slightly late never add up to a
        // frame.
        behind_ = std::max(behind_ * 0.95f + sorted[1] * 60 - 1, -1.0f);
        const int unseen = std::clamp(static_cast<int>(behind_), 0, kMost);
        behind_ = std::min(behind_ - static_cast<float>(unseen), 1.0f);
        return unseen;
    }

  private:
    std::array<float, 3> lately_{};
    float behind_ = 0;  ///< in frames; below 0 when pictures came early
};

/// Finds out whether a machine is too weak for what it has to draw.
class SlowPictures {
  public:
    /// Counts a picture that took `seconds`. Returns true after ten seconds with fewer than 25
    /// pictures a second.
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

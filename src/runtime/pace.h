#pragma once

#include <algorithm>
#include <array>

namespace rt {

/// The game counts its time in frames of 1/60 s. Where a machine draws fewer pictures, or a display
/// shows fewer, the frames between them stay unseen, and nobody walks or talks more slowly.
class Pace {
  public:
    /// The frames that go by before the next picture's own, after the last one took `seconds`.
    int unseen_frames(float seconds) {
        constexpr int kMost = 5;  // more would cost a slow machine the pictures that it can draw
        std::rotate(lately_.begin(), lately_.begin() + 1, lately_.end());
        lately_.back() = seconds;
        // Of three the middle one: a single hitch makes the game wait, not jump.
        std::array<float, 3> sorted = lately_;
        std::ranges::sort(sorted);
        // Pictures that come nearly in time owe nothing: what they lack fades away.
        behind_ = std::max(behind_ * 0.95f + sorted[1] * 60 - 1, -1.0f);
        const int unseen = std::clamp(static_cast<int>(behind_), 0, kMost);
        behind_ = std::min(behind_ - static_cast<float>(unseen), 1.0f);
        return unseen;
    }

  private:
    std::array<float, 3> lately_{};
    float behind_ = 0;  ///< in frames; less than none when pictures came early
};

/// Finds out whether a machine is too weak for what it has to draw.
class SlowPictures {
  public:
    /// True when ten seconds have had fewer than 25 pictures a second.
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

#pragma once

#include <functional>
#include <vector>

#include "runtime/scene.h"

namespace rt {

/// An easing curve. Gets the share of its time that a change has taken, and returns how far it has
/// come; both run from 0 to 1. None: evenly.
using Ease = std::function<float(float)>;

/// Changes an object gradually, over some time. This happens after all updates of a frame.
class Tweens : public Component {
  public:
    Tweens() = default;
    Tweens(const Tweens& other) : Component(other) {}  // running changes stay with the original

    /// Calls `step` in each frame with how far the change has come, last with the curve's end; then
    /// calls `end`.
    void run(float seconds, std::function<void(float)> step, Ease ease = {},
             std::function<void()> end = {});
    void move(const Vec3& to, float seconds, Ease ease = {}, std::function<void()> end = {});

    void set_paused(bool paused) { paused_ = paused; }
    /// Ends all changes and leaves the object as it is; no `end` is called.
    void stop() { running_.clear(), ++stops_; }
    bool moving() const { return !running_.empty(); }

  protected:
    void animate() override;

  private:
    struct Change {
        float seconds;
        float passed;
        std::function<void(float)> step;
        Ease ease;
        std::function<void()> end;
    };

    std::vector<Change> running_;
    bool paused_ = false;
    unsigned stops_ = 0;  ///< calls of `stop`, so that `animate` notices one in its middle
};

/// The object's `Tweens` component, which is added when there is none.
Tweens& tweens(Object& object);

}  // namespace rt

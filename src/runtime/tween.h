#pragma once

#include <functional>
#include <vector>

#include "runtime/scene.h"

namespace rt {

/// An easing curve. Receives the elapsed fraction of the duration and returns the progress of the
/// change, both from 0 to 1. An empty function means linear progress.
using Ease = std::function<float(float)>;

/// Changes properties of an object gradually. The changes are applied after all updates of a frame.
class Tweens : public Component {
  public:
    Tweens() = default;
    Tweens(const Tweens& other) : Component(other) {}  // running changes are not copied

    /// Calls `on_step` in each frame with the progress of the change, and finally with the end
    /// value of the curve. Then calls `on_end`.
    void run(float seconds, std::function<void(float)> on_step, Ease ease = {},
             std::function<void()> on_end = {});
    void move(const Vec3& to, float seconds, Ease ease = {}, std::function<void()> on_end = {});

    void set_paused(bool paused) { paused_ = paused; }
    /// Stops all changes and leaves the object as it is. Their `on_end` functions are not called.
    void stop() { running_.clear(), ++stop_count_; }
    bool is_moving() const { return !running_.empty(); }

  protected:
    void animate() override;

  private:
    struct Tween {
        float seconds;
        float elapsed;
        std::function<void(float)> on_step;
        Ease ease;
        std::function<void()> on_end;
    };

    std::vector<Tween> running_;
    bool paused_ = false;
    /// Number of calls of `stop`, so that `animate` notices a call while it runs.
    unsigned stop_count_ = 0;
};

/// Returns the object's `Tweens` component, adding one if there is none.
Tweens& tweens(Object& object);

}  // namespace rt

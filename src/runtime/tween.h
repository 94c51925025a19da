#pragma once

#include <functional>
#include <vector>

#include "runtime/scene.h"

namespace rt {

/// How far a change has come, from 0 to 1, after a share of its time. None: evenly.
using Ease = std::function<float(float)>;

/// Changes of one object that take some time. They happen after all updates of a frame.
class Tweens : public Component {
  public:
    Tweens() = default;
    Tweens(const Tweens& other) : Component(other) {}  // what is under way stays with the original

    /// Calls `step` each frame with how far the change has come, at last with the curve's end; then
    /// `end`.
    void run(float seconds, std::function<void(float)> step, Ease ease = {},
             std::function<void()> end = {});
    void move(const Vec3& to, float seconds, Ease ease = {}, std::function<void()> end = {});

    void set_paused(bool paused) { paused_ = paused; }
    /// Leaves everything where it is; no `end` is called.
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
    unsigned stops_ = 0;  ///< so that a stop in the middle of `animate` is noticed
};

/// The object's tweens; it gets them when it has none.
Tweens& tweens(Object& object);

}  // namespace rt

/*
 * Advances timed changes frame by frame. A queued change gains the frame's time, has its step
 * function called with the eased fraction, and returns to the queue until that fraction reaches 1.
 * A finished change is already out of the queue when its end function runs, so that function can
 * queue a successor.
 */
#include "runtime/tween.h"

#include <algorithm>

namespace rt {

void Tweens::run(float seconds, std::function<void(float)> on_step, Ease ease,
                 std::function<void()> on_end) {
    running_.push_back({seconds, 0, std::move(on_step), std::move(ease), std::move(on_end)});
}

void Tweens::move(const Vec3& to, float seconds, Ease ease, std::function<void()> on_end) {
    // The start position is read now, not at the first step.
    run(
        seconds,
        [this, from = object().position(), to](float t) {
            object().set_position(glm::mix(from, to, t));
        },
        std::move(ease), std::move(on_end));
}

void Tweens::animate() {
    if (paused_) return;
    // Loops over a separate list, because `on_step` and `on_end` may start or stop changes.
    std::vector<Tween> active_tweens = std::exchange(running_, {});
    // `stop` can't reach the changes in the local list, so a different count has to end the loop.
    const unsigned stop_count = stop_count_;
    for (Tween& tween : active_tweens) {
        tween.elapsed += scene().clock.delta;
        const float fraction =
            tween.seconds > 0 ? std::min(tween.elapsed / tween.seconds, 1.0f) : 1;
        tween.on_step(tween.ease ? tween.ease(fraction) : fraction);
        if (stop_count_ != stop_count) return;  // `on_step` has stopped all changes
        if (fraction < 1) {
            running_.push_back(std::move(tween));
        } else if (tween.on_end) {
            tween.on_end();
            if (stop_count_ != stop_count) return;
        }
    }
}

Tweens& tweens(Object& object) {
    Tweens* existing = object.get<Tweens>();
    return existing ? *existing : object.add<Tweens>();
}

}  // namespace rt

#include "runtime/tween.h"

#include <algorithm>

namespace rt {

void Tweens::run(float seconds, std::function<void(float)> on_step, Ease ease,
                 std::function<void()> on_end) {
    running_.push_back({seconds, 0, std::move(on_step), std::move(ease), std::move(on_end)});
}

void Tweens::move(const Vec3& to, float seconds, Ease ease, std::function<void()> on_end) {
    run(
        seconds,
        [this, from = object().position(), to](float t) {
            object().set_position(glm::mix(from, to, t));
        },
        std::move(ease), std::move(on_end));
}

void Tweens::animate() {
    if (paused_) return;
    // Loops over a separate list, because `step` and `on_end` may start or stop changes.
    std::vector<Change> now = std::exchange(running_, {});
    const unsigned stop_count = stop_count_;
    for (Change& change : now) {
        change.elapsed += scene().clock.delta;
        const float fraction =
            change.seconds > 0 ? std::min(change.elapsed / change.seconds, 1.0f) : 1;
        change.step(change.ease ? change.ease(fraction) : fraction);
        if (stop_count_ != stop_count) return;
        if (fraction < 1) {
            running_.push_back(std::move(change));
        } else if (change.end) {
            change.end();
            if (stop_count_ != stop_count) return;
        }
    }
}

Tweens& tweens(Object& object) {
    Tweens* existing = object.get<Tweens>();
    return existing ? *existing : object.add<Tweens>();
}

}  // namespace rt

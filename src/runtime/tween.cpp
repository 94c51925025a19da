#include "runtime/tween.h"

#include <algorithm>

namespace rt {

void Tweens::run(float seconds, std::function<void(float)> step, Ease ease,
                 std::function<void()> end) {
    running_.push_back({seconds, 0, std::move(step), std::move(ease), std::move(end)});
}

void Tweens::move(const Vec3& to, float seconds, Ease ease, std::function<void()> end) {
    run(
        seconds,
        [this, from = object().position(), to](float t) {
            object().set_position(glm::mix(from, to, t));
        },
        std::move(ease), std::move(end));
}

void Tweens::animate() {
    if (paused_) return;
    // Loops over a separate list, because `step` and `end` may start or stop changes.
    std::vector<Change> now = std::exchange(running_, {});
    const unsigned stops = stops_;
    for (Change& change : now) {
        change.passed += scene().clock.delta;
        const float share = change.seconds > 0 ? std::min(change.passed / change.seconds, 1.0f) : 1;
        change.step(change.ease ? change.ease(share) : share);
        if (stops_ != stops) return;
        if (share < 1) {
            running_.push_back(std::move(change));
        } else if (change.end) {
            change.end();
            if (stops_ != stops) return;
        }
    }
}

Tweens& tweens(Object& object) {
    Tweens* known = object.get<Tweens>();
    return known ? *known : object.add<Tweens>();
}

}  // namespace rt

#include "runtime/ui/group.h"

#include <algorithm>

namespace rt::ui {

void Mask::affect(Sight& sight) const {
    const Rect own = box().rect();
    const Mat4& to_world = object().to_world();
    const Vec2 one(to_world * Vec4(own.x + inset.x, own.y + inset.y, 0, 1));
    const Vec2 other(to_world * Vec4(own.x + own.w - inset.z, own.y + own.h - inset.w, 0, 1));
    const Rect& window = sight.window;
    const Vec2 low = glm::max(glm::min(one, other), Vec2(window.x, window.y));
    const Vec2 high =
        glm::min(glm::max(one, other), Vec2(window.x + window.w, window.y + window.h));
    sight.window = {low.x, low.y, std::max(0.0f, high.x - low.x), std::max(0.0f, high.y - low.y)};
}

}  // namespace rt::ui

/*
 * Narrows the clip area that objects below a mask inherit to its overlap with the mask's inset
 * box.
 */
#include "runtime/ui/group.h"

#include <algorithm>

namespace rt::ui {

void Mask::modify_inherited(InheritedState& state) const {
    const Rect own = box().rect();
    const Mat4& to_world = object().to_world();
    const float left = inset.x, bottom = inset.y, right = inset.z, top = inset.w;
    const Vec2 corner(to_world * Vec4(own.x + left, own.y + bottom, 0, 1));
    const Vec2 opposite(to_world * Vec4(own.x + own.w - right, own.y + own.h - top, 0, 1));
    const Rect& window = state.clip_area;
    const Vec2 low = glm::max(glm::min(corner, opposite), Vec2(window.x, window.y));
    const Vec2 high =
        glm::min(glm::max(corner, opposite), Vec2(window.x + window.w, window.y + window.h));
    // Without an overlap, `high` falls below `low`: a window that ends at 100 and a box that
    // starts at 120 give width 0, not -20.
    state.clip_area = {low.x, low.y, std::max(0.0f, high.x - low.x),
                       std::max(0.0f, high.y - low.y)};
}

}  // namespace rt::ui

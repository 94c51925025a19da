/*
 * Keeps the clip rectangle in `gameSystem`, with its left, right and top edges limited to the
 * screen and side margins. The `Area` overload and `setClipPop` both end in the integer `setClip`,
 * so a popped rectangle is limited again with the screen offsets of that moment.
 */
#include "render/clip.h"

#include "render/render_state.h"

namespace seirinki {
namespace {
constexpr std::size_t kMaxClips = 10;
}

void setClip(GameLib& app, int x, int y, int sx, int sy) {
    gameSystem& sys = *app.sys;
    const int left = -sys.screen_ofx - kSideMargin, top = -sys.screen_ofy,
              right = sys.screen_width + 2 * kSideMargin;
    sys.clip_x = std::max(x, left);
    sys.clip_y = std::max(y, top);
    sys.clip_w = std::min(x + sx, right) - sys.clip_x;
    // Measured from the limited top, so the bottom edge stays put: with `screen_ofy` 0, y = -10
    // and sy = 100 give a height of 90.
    sys.clip_h = y + sy - sys.clip_y;
}

void setClip(GameLib& app, const Area& area) {
    setClip(app, static_cast<int>(area.x), static_cast<int>(area.y), static_cast<int>(area.w),
            static_cast<int>(area.h));
}

void setClipPush(GameLib& app) {
    RenderState* render_state = app.sys->draw.get();
    if (render_state && render_state->clip_stack.size() < kMaxClips)
        render_state->clip_stack.push_back(clip_area(*app.sys));
}

void setClipPop(GameLib& app) {
    RenderState* render_state = app.sys->draw.get();
    if (!render_state || render_state->clip_stack.empty()) return;
    const Area previous = render_state->clip_stack.back();
    render_state->clip_stack.pop_back();
    setClip(app, previous);
}

}  // namespace seirinki

/*
 * Turns rectangles, gradients, free quads, outlines and lines into untextured coloured quads. They
 * all end in `queue_shape`, which adds the draw offset and queues one quad. Clipping comes before
 * that, in coordinates without the offset, and only for shapes parallel to the axes; slanted lines
 * and the quads of `fill_quad` are queued whole.
 */
#include "render/shapes.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "render/colours.h"
#include "render/render_state.h"

namespace seirinki {
namespace {

/// Values of `alpha_mode`.
constexpr int kAdditiveMode = 1, kHorizontalGradientMode = 3;

// `add_quad` takes a single colour, so the quad is queued with that of the first corner, and the
// other three are overwritten in the vertex list afterwards.
void queue_shape(gameSystem& sys, const Quad& quad, const CornerColours& colours, bool additive) {
    add_quad(sys, {BatchKey::plain, additive, 0}, translated(quad, draw_offset(sys)), {},
             to_rt_colour(colours[0]));
    if (!sys.draw) return;                                  // `add_quad` has done nothing
    rt::Vertex* vertices = &sys.draw->vertices.back() - 3;  // the four corners of the new quad
    for (std::size_t i = 1; i < 4; ++i) vertices[i].colour = to_rt_colour(colours[i]);
}

CornerColours uniform_colours(const Colour& colour) { return {colour, colour, colour, colour}; }

/// Returns the given area. If it is the whole picture of 1136 × 640, returns the area of the actual
/// screen instead, which may be wider or higher.
Area expanded_to_screen(const gameSystem& sys, int x, int y, int w, int h) {
    // Only an exact match is expanded. With `screen_ofy` 64 and `screen_height` 768, the area runs
    // from y = -64 to 704, which is 64 beyond the canvas on both sides.
    Area area(x, y, w, h);
    if (x != 0 || y != 0 || w != kCanvasWidth || h != kCanvasHeight) return area;
    if (sys.screen_ofx != 0) {
        area.x = static_cast<float>(-sys.screen_ofx - kSideMargin);
        area.w = static_cast<float>(sys.screen_width + 2 * kSideMargin);
    }
    if (sys.screen_ofy != 0) {
        area.y = static_cast<float>(-sys.screen_ofy);
        area.h = static_cast<float>(sys.screen_height);
    }
    return area;
}

}  // namespace

void fillRect(GameLib& app, float x, float y, float w, float h, const CornerColours& colours,
              bool additive) {
    gameSystem& sys = *app.sys;
    Area area{x, y, w, h};
    // The colours belong to the corners of the clipped area, so a clipped gradient still runs from
    // its first to its last colour within the visible part.
    if (sys.clip_enable_flg) area = intersection(area, clip_area(sys));
    if (!area.empty()) queue_shape(sys, corners(area), colours, additive);
}

void fillRect(GameLib& app, float x, float y, float w, float h) {
    fillRect(app, x, y, w, h, uniform_colours(app.sys->req_col2));
}

void _fillRect(GameLib& app, int x, int y, int sx, int sy) {
    const Area area = expanded_to_screen(*app.sys, x, y, sx, sy);
    fillRect(app, area.x, area.y, area.w, area.h);
}

void fillRectRGB(GameLib& app, int x, int y, int sx, int sy, std::uint32_t argb) {
    const Area area = expanded_to_screen(*app.sys, x, y, sx, sy);
    // The shift needs the unsigned type: 0x80FF0000 gives 128, an opacity of about 0.5, whereas a
    // negative `int` would stay negative.
    const float alpha = static_cast<float>(argb >> 24) / 255;
    fillRect(app, area.x, area.y, area.w, area.h,
             uniform_colours(colour_of(static_cast<int>(argb), alpha)),
             app.sys->shared_data.alpha_mode == kAdditiveMode);
}

void fillRect_halfRGB(GameLib& app, int x, int y, int w, int h, int rgb, int alpha, int blend) {
    constexpr int kAdditiveBlend = 2;
    fillRect(app, x, y, w, h, uniform_colours(colour_of(rgb, static_cast<float>(alpha) / 255)),
             blend == kAdditiveBlend);
}

void fillRectGradationRGB(GameLib& app, int x, int y, int sx, int sy, int rgb0, int rgb1,
                          int alpha0, int alpha1, int vec) {
    const int mode = app.sys->shared_data.alpha_mode;
    const Colour a = colour_of(rgb0, static_cast<float>(alpha0) / 100);
    const Colour b = colour_of(rgb1, static_cast<float>(alpha1) / 100);
    constexpr int kVertical = 0;  // value of `vec`
    const bool is_vertical = vec == kVertical && mode != kHorizontalGradientMode;
    // Corners start at the top left and go clockwise, so {a, a, b, b} has `a` along the top and
    // {a, b, b, a} has it along the left.
    fillRect(app, x, y, sx, sy, is_vertical ? CornerColours{a, a, b, b} : CornerColours{a, b, b, a},
             mode == kAdditiveMode);
}

void fill_quad(GameLib& app, const std::array<Vec2, 4>& at, const CornerColours& colours,
               bool additive) {
    queue_shape(*app.sys, at, colours, additive);
}

void _drawRect(GameLib& app, int x, int y, int sx, int sy) {
    drawRect(app, x, y, sx, sy, app.sys->req_col2);
}

void drawRect(GameLib& app, float x, float y, float w, float h, const Colour& col) {
    constexpr float kThickness = 1;
    drawLine(app, x, y, x + w, y, col, kThickness);
    drawLine(app, x, y + h, x + w, y + h, col, kThickness);
    drawLine(app, x, y, x, y + h, col, kThickness);
    drawLine(app, x + w, y, x + w, y + h, col, kThickness);
}

void drawLine(GameLib& app, float x0, float y0, float x1, float y1, const Colour& col, float h) {
    constexpr float kOverlap = 1.4f;  // makes connected lines overlap at their ends
    gameSystem& sys = *app.sys;
    const Vec2 start(x0, y0), offset(x1 - x0, y1 - y0);
    // With a `view_scale` of 0.5, a line of thickness 1 becomes 2 units thick.
    h = std::max(h, 1 / sys.view_scale);  // at least one physical pixel, even on small screens
    // The line is first laid out horizontally from its start, then turned around that point. A
    // length of 10 gives a width of 11.4: 0.5 before the start and 0.9 past the end.
    const Area unrotated{x0 - 0.5f, y0 - h / 2, std::hypot(offset.x, offset.y) + kOverlap, h};
    const double angle = std::atan2(offset.y, offset.x) * 180 / std::numbers::pi;
    const Quad line = rotated(corners(unrotated), static_cast<float>(angle), start);
    const bool is_axis_aligned = offset.x == 0 || offset.y == 0;
    if (!is_axis_aligned || !sys.clip_enable_flg)
        return queue_shape(sys, line, uniform_colours(col), kBlendNormally);
    // An upright or level line fills its bounding box, so the box can be clipped in its place. For
    // a slanted line this would fill the whole box.
    const Area visible = intersection(bounds(line), clip_area(sys));
    if (!visible.empty()) queue_shape(sys, corners(visible), uniform_colours(col), kBlendNormally);
}

}  // namespace seirinki

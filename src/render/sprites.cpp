#include "render/sprites.h"

#include "render/colours.h"
#include "render/picture_quad.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr float kDarkness = 0.3f;  ///< brightness of darkened sprites

Colour grey(float brightness, int alpha) {
    return {brightness, brightness, brightness, static_cast<float>(alpha) / 100};
}

/// What all forms have in common; colour and light are still to be told.
PictureQuad sprite(const gameSystem& sys, int no, float x, float y, Cut cut, Vec2 zoom, int turn) {
    PictureQuad quad;
    quad.texture = no;
    quad.at = {x, y};
    quad.cut = {static_cast<float>(cut.x), static_cast<float>(cut.y), static_cast<float>(cut.w),
                static_cast<float>(cut.h)};
    if (cut.x == -1 && no >= 0 && no < static_cast<int>(sys.tex_width.size())) {
        quad.cut = {0, 0, static_cast<float>(sys.tex_width[no]),
                    static_cast<float>(sys.tex_height[no])};
    }
    quad.scale = zoom;
    quad.turn = static_cast<float>(turn);
    quad.centre = {static_cast<int>(quad.cut.w) / 2, static_cast<int>(quad.cut.h) / 2};
    quad.hanten = sys.shared_data.sprite_hanten_flg;
    return quad;
}

}  // namespace

void SprReqSub(GameLib& app, int no, float x, float y, Cut cut, float zoomx, float zoomy, int turn,
               int flg, int alpha, int rgb_alpha, const Colour& color) {
    PictureQuad quad = sprite(*app.sys, no, x, y, cut, Vec2(zoomx, zoomy) / 100.0f, turn);
    quad.additive = flg == kAddLight;
    if (flg == kDarkened) {
        quad.colour = grey(kDarkness, alpha);
    } else if (rgb_alpha != 100) {
        quad.colour = grey(static_cast<float>(rgb_alpha) / 100, alpha);
    } else {
        quad.colour = {color.r, color.g, color.b, static_cast<float>(alpha) / 100};
    }
    draw_picture(*app.sys, quad);
}

void SprReqSubZoomF(GameLib& app, int no, float x, float y, Cut cut, float zoomx, float zoomy,
                    int turn, int flg, int alpha, int rgb_alpha) {
    PictureQuad quad = sprite(*app.sys, no, x, y, cut, {zoomx, zoomy}, turn);
    const bool opaque = alpha == 100;
    quad.additive = opaque && flg == kAddLight;
    quad.colour =
        grey(opaque && flg == kDarkened ? kDarkness : static_cast<float>(rgb_alpha) / 100, alpha);
    draw_picture(*app.sys, quad);
}

void SprReqSubRGB(GameLib& app, int no, float x, float y, Cut cut, float zoomx, float zoomy,
                  int turn, int flg, int alpha, int rgb) {
    PictureQuad quad = sprite(*app.sys, no, x, y, cut, {zoomx, zoomy}, turn);
    quad.additive = alpha == 100 && flg == kAddLight;
    quad.colour = colour_of(rgb, static_cast<float>(alpha) / 100);
    draw_picture(*app.sys, quad);
}

void SprReq(GameLib& app, int no, float x, float y, Cut cut, int zoomx, int zoomy, float roll,
            bool isMapDraw, int ofsx, int ofsy) {
    PictureQuad quad = sprite(*app.sys, no, x, y, cut, Vec2(zoomx, zoomy) / 100.0f, 0);
    quad.turn = roll;
    quad.colour = app.sys->mapwritecol;
    if (isMapDraw) {
        draw_cell(*app.sys, quad, {ofsx, ofsy});
    } else {
        draw_picture(*app.sys, quad);
    }
}

}  // namespace seirinki

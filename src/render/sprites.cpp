#include "render/sprites.h"

#include "render/colours.h"
#include "render/picture_quad.h"
#include "render/textures.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr float kDarkness = 0.3f;  ///< brightness of darkened sprites

constexpr float share(auto percent) { return static_cast<float>(percent) * 0.01f; }

Colour grey(float brightness, int alpha) {
    return {brightness, brightness, brightness, share(alpha)};
}

/// What all forms have in common; colour and light are still to be told.
PictureQuad sprite(const GameLib& app, int no, float x, float y, Cut cut, Vec2 zoom, int turn) {
    PictureQuad quad;
    quad.texture = no;
    quad.at = {x, y};
    if (cut.x == kWhole.x) cut = {0, 0, tex_getWidth(app, no), tex_getHeight(app, no)};
    quad.cut = {static_cast<float>(cut.x), static_cast<float>(cut.y), static_cast<float>(cut.w),
                static_cast<float>(cut.h)};
    quad.scale = zoom;
    quad.turn = static_cast<float>(turn);
    quad.centre = Vec2(cut.w / 2, cut.h / 2);
    quad.hanten = app.sys->shared_data.sprite_hanten_flg;
    return quad;
}

}  // namespace

void SprReqSub(GameLib& app, int no, float x, float y, Cut cut, float zoomx, float zoomy, int turn,
               int flg, int alpha, int rgb_alpha, const Colour& color) {
    PictureQuad quad = sprite(app, no, x, y, cut, {share(zoomx), share(zoomy)}, turn);
    quad.additive = flg == kAddLight;
    if (flg == kDarkened) {
        quad.colour = grey(kDarkness, alpha);
    } else if (rgb_alpha != 100) {
        quad.colour = grey(share(rgb_alpha), alpha);
    } else {
        quad.colour = {color.r, color.g, color.b, share(alpha)};
    }
    drawImage(*app.sys, quad);
}

void SprReqSubZoomF(GameLib& app, int no, float x, float y, Cut cut, float zoomx, float zoomy,
                    int turn, int flg, int alpha, int rgb_alpha) {
    PictureQuad quad = sprite(app, no, x, y, cut, {zoomx, zoomy}, turn);
    const bool opaque = alpha == 100;
    quad.additive = opaque && flg == kAddLight;
    quad.colour = grey(opaque && flg == kDarkened ? kDarkness : share(rgb_alpha), alpha);
    drawImage(*app.sys, quad);
}

void SprReqSubRGB(GameLib& app, int no, float x, float y, Cut cut, float zoomx, float zoomy,
                  int turn, int flg, int alpha, int rgb) {
    PictureQuad quad = sprite(app, no, x, y, cut, {zoomx, zoomy}, turn);
    quad.additive = alpha == 100 && flg == kAddLight;
    quad.colour = colour_of(rgb, share(alpha));
    drawImage(*app.sys, quad);
}

void SprReq(GameLib& app, int no, float x, float y, Cut cut, int zoomx, int zoomy, float roll,
            bool isMapDraw, int ofsx, int ofsy) {
    PictureQuad quad = sprite(app, no, x, y, cut, {share(zoomx), share(zoomy)}, 0);
    quad.turn = roll;
    quad.colour = app.sys->mapwritecol;
    if (isMapDraw) {
        draw_cell(*app.sys, quad, {ofsx, ofsy});
    } else {
        drawImage(*app.sys, quad);
    }
}

}  // namespace seirinki

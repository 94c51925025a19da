#pragma once

#include "render/picture_quad.h"
#include "render/sprites.h"
#include "render/textures.h"

namespace seirinki {

constexpr float share(auto percent) { return static_cast<float>(percent) * 0.01f; }

constexpr Colour grey(float brightness, int alpha) {
    return {brightness, brightness, brightness, share(alpha)};
}

inline constexpr float kDarkness = 0.3f;  ///< brightness of darkened sprites

/// Returns the area of a cut in its picture.
inline Area area_of(const GameLib& app, int no, const Cut& cut) {
    if (cut.x == kWhole.x) return Area(0, 0, tex_getWidth(app, no), tex_getHeight(app, no));
    return Area(cut.x, cut.y, cut.w, cut.h);
}

/// Returns the `PictureQuad` for the functions in sprites.h. The caller sets its colour and
/// blending.
inline PictureQuad sprite(const GameLib& app, int no, float x, float y, const Cut& cut, Vec2 zoom,
                          int turn) {
    PictureQuad quad;
    quad.texture = no;
    quad.at = {x, y};
    quad.cut = area_of(app, no, cut);
    quad.scale = zoom;
    quad.turn = static_cast<float>(turn);
    quad.hanten = app.sys->shared_data.sprite_hanten_flg;
    return quad;
}

/// Like `SprReqSub`, but inline, for code that draws thousands of sprites.
inline void draw_sprite(GameLib& app, int no, float x, float y, const Cut& cut,
                        const SpriteLook& look) {
    PictureQuad quad = sprite(app, no, x, y, cut, look.zoom * 0.01f, look.turn);
    quad.additive = look.flags == kAddLight;
    if (look.flags == kDarkened) {
        quad.colour = grey(kDarkness, look.alpha);
    } else if (look.light != 100) {
        quad.colour = grey(share(look.light), look.alpha);
    } else {
        quad.colour = {look.colour.r, look.colour.g, look.colour.b, share(look.alpha)};
    }
    drawImage(*app.sys, quad);
}

}  // namespace seirinki

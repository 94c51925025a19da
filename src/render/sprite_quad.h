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

/// What all forms of sprites have in common; colour and light are still to be told.
inline PictureQuad sprite(const GameLib& app, int no, float x, float y, const Cut& cut, Vec2 zoom,
                          int turn) {
    PictureQuad quad;
    quad.texture = no;
    quad.at = {x, y};
    quad.cut = cut.x == kWhole.x ? Area(0, 0, tex_getWidth(app, no), tex_getHeight(app, no))
                                 : Area(cut.x, cut.y, cut.w, cut.h);
    quad.scale = zoom;
    quad.turn = static_cast<float>(turn);
    quad.hanten = app.sys->shared_data.sprite_hanten_flg;
    return quad;
}

/// What `SprReqSub` does, for those who draw by the thousand.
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

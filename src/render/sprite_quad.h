#pragma once

#include "render/picture_quad.h"
#include "render/sprites.h"
#include "render/textures.h"

namespace seirinki {

constexpr float percent_to_fraction(auto percent) { return static_cast<float>(percent) * 0.01f; }

constexpr Colour grey(float brightness, int alpha) {
    return {brightness, brightness, brightness, percent_to_fraction(alpha)};
}

inline constexpr float kDarkenedBrightness = 0.3f;  ///< brightness of darkened sprites

/// Returns the area of a cut in its picture.
inline Area cut_area(const GameLib& app, int no, const Cut& cut) {
    if (cut.x == kWholePicture.x) return Area(0, 0, tex_getWidth(app, no), tex_getHeight(app, no));
    return Area(cut.x, cut.y, cut.w, cut.h);
}

/// Returns the `PictureQuad` for the functions in sprites.h. The caller sets its colour and
/// blending.
inline PictureQuad make_sprite_quad(const GameLib& app, int no, float x, float y, const Cut& cut,
                                    Vec2 zoom, int turn) {
    PictureQuad quad;
    quad.texture = no;
    quad.position = {x, y};
    quad.cut = cut_area(app, no, cut);
    quad.scale = zoom;
    quad.turn = static_cast<float>(turn);
    quad.hanten = app.sys->shared_data.sprite_hanten_flg;
    return quad;
}

/// Like `SprReqSub`, but inline, for code that draws thousands of sprites.
inline void draw_sprite(GameLib& app, int no, float x, float y, const Cut& cut,
                        const SpriteStyle& style) {
    PictureQuad quad = make_sprite_quad(app, no, x, y, cut, style.zoom * 0.01f, style.turn);
    quad.additive = style.flags == kAdditive;
    if (style.flags == kDarkened) {
        quad.colour = grey(kDarkenedBrightness, style.alpha);
    } else if (style.brightness != 100) {
        quad.colour = grey(percent_to_fraction(style.brightness), style.alpha);
    } else {
        quad.colour = {style.colour.r, style.colour.g, style.colour.b,
                       percent_to_fraction(style.alpha)};
    }
    drawImage(*app.sys, quad);
}

}  // namespace seirinki

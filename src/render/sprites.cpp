/*
 * Draws a cut of the picture in a texture slot. Apart from the variant that hands its style
 * straight to `draw_sprite`, each function has `make_sprite_quad` work out the geometry, then sets
 * blending and colour on the quad and passes it to `drawImage`, or to `draw_cell` for a map cell.
 */
#include "render/sprites.h"

#include "render/colours.h"
#include "render/sprite_quad.h"
#include "state/game_system.h"

namespace seirinki {

void SprReqSub(GameLib& app, int no, float x, float y, const Cut& cut, const SpriteStyle& style) {
    draw_sprite(app, no, x, y, cut, style);
}

void SprReqSubZoomF(GameLib& app, int no, float x, float y, const Cut& cut, float zoomx,
                    float zoomy, int turn, int flg, int alpha, int rgb_alpha) {
    PictureQuad quad = make_sprite_quad(app, no, x, y, cut, {zoomx, zoomy}, turn);
    const bool opaque = alpha == 100;
    // The flags are compared as whole values, so `kAdditive | kDarkened` selects neither effect.
    // At `alpha` 99 both are ignored.
    quad.additive = opaque && flg == kAdditive;
    // `kDarkened` replaces `rgb_alpha` and isn't multiplied with it.
    quad.colour = grey(
        opaque && flg == kDarkened ? kDarkenedBrightness : percent_to_fraction(rgb_alpha), alpha);
    drawImage(*app.sys, quad);
}

void SprReqSubRGB(GameLib& app, int no, float x, float y, const Cut& cut, float zoomx, float zoomy,
                  int turn, int flg, int alpha, int rgb) {
    PictureQuad quad = make_sprite_quad(app, no, x, y, cut, {zoomx, zoomy}, turn);
    quad.additive = alpha == 100 && flg == kAdditive;
    quad.colour = colour_of(rgb, percent_to_fraction(alpha));
    drawImage(*app.sys, quad);
}

void SprReq(GameLib& app, int no, float x, float y, const Cut& cut, int zoomx, int zoomy,
            float roll, bool isMapDraw, int ofsx, int ofsy) {
    PictureQuad quad = make_sprite_quad(
        app, no, x, y, cut, {percent_to_fraction(zoomx), percent_to_fraction(zoomy)}, 0);
    quad.turn = roll;
    quad.colour = app.sys->mapwritecol;
    if (isMapDraw) {
        draw_cell(*app.sys, quad, {ofsx, ofsy});
    } else {
        drawImage(*app.sys, quad);
    }
}

}  // namespace seirinki

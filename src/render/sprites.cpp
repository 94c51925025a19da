#include "render/sprites.h"

#include "render/colours.h"
#include "render/sprite_quad.h"
#include "state/game_system.h"

namespace seirinki {

void SprReqSub(GameLib& app, int no, float x, float y, const Cut& cut, const SpriteLook& look) {
    draw_sprite(app, no, x, y, cut, look);
}

void SprReqSubZoomF(GameLib& app, int no, float x, float y, const Cut& cut, float zoomx,
                    float zoomy, int turn, int flg, int alpha, int rgb_alpha) {
    PictureQuad quad = sprite(app, no, x, y, cut, {zoomx, zoomy}, turn);
    const bool opaque = alpha == 100;
    quad.additive = opaque && flg == kAddLight;
    quad.colour = grey(opaque && flg == kDarkened ? kDarkness : share(rgb_alpha), alpha);
    drawImage(*app.sys, quad);
}

void SprReqSubRGB(GameLib& app, int no, float x, float y, const Cut& cut, float zoomx, float zoomy,
                  int turn, int flg, int alpha, int rgb) {
    PictureQuad quad = sprite(app, no, x, y, cut, {zoomx, zoomy}, turn);
    quad.additive = alpha == 100 && flg == kAddLight;
    quad.colour = colour_of(rgb, share(alpha));
    drawImage(*app.sys, quad);
}

void SprReq(GameLib& app, int no, float x, float y, const Cut& cut, int zoomx, int zoomy,
            float roll, bool isMapDraw, int ofsx, int ofsy) {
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

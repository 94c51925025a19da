#pragma once

#include "render/draw_work.h"
#include "state/cell.h"

// These functions are inline, so that the compiler can merge all steps from a pattern to its four
// vertices into `draw_ptn_sub2`. Passing a picture from function to function through memory takes
// twice as long. Code for the few pictures that are mirrored, turned or clipped would make it a
// third slower, so it is in `draw_special` instead.

namespace seirinki {

/// The form to which all picture functions reduce what they draw: a cut of a texture, placed,
/// scaled and turned.
struct PictureQuad {
    int texture = -1;
    Vec2 at{0};  ///< top left corner before it is turned
    Area cut;    ///< in the texture's own dots
    Vec2 scale{1};
    float turn = 0;  ///< degrees, clockwise about the middle
    Colour colour{1, 1, 1, 1};
    bool additive = false;
    int hanten = 0;  ///< as `cut_corners` takes it
};

/// Queues a picture that lies on one of several pages or is mirrored, turned or clipped.
void draw_special(gameSystem& sys, const PictureQuad& picture, Area area);

/// Queues a picture. Pictures that aren't turned are cut to the clip rectangle.
inline void drawImage(gameSystem& sys, const PictureQuad& picture) {
    const int slot = picture.texture;
    if (!sys.draw || slot < 0 || slot >= kTextureSlots || !sys.isTexLoadSuccess[slot]) return;
    const Area area{picture.at.x, picture.at.y, picture.cut.w * picture.scale.x,
                    picture.cut.h * picture.scale.y};
    if (area.empty()) return;
    const bool plain = picture.turn == 0 && picture.hanten == 0 && sys.draw->pages[slot].empty() &&
                       (!sys.clip_enable_flg || inside(area, clip_area(sys)));
    if (!plain) return draw_special(sys, picture, area);
    add_quad(sys, {RunKey::picture, picture.additive, page_of_slot(slot, 0)},
             moved(corners(area), draw_offset(sys)),
             cut_corners(sys.draw->dots[slot], picture.cut, sys.pofs), shade(picture.colour));
}

/// The same for a part of a map cell of 60 × 60. A turned or mirrored cell is drawn whole;
/// `in_cell` is where the cut lies in the cell.
inline void draw_cell(gameSystem& sys, PictureQuad picture, Vec2 in_cell) {
    if (picture.turn != 0 || picture.hanten != 0) {
        picture.at -= in_cell;
        picture.cut = {picture.cut.x - in_cell.x, picture.cut.y - in_cell.y, kCell, kCell};
    }
    drawImage(sys, picture);
}

}  // namespace seirinki

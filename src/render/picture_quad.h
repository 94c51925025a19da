#pragma once

#include "render/render_state.h"
#include "state/cell_size.h"

// These functions are inline for speed: the compiler can merge all steps from a pattern to its four
// vertices into `draw_ptn_sub2`. Passing a `PictureQuad` between functions through memory would
// take twice as long. The code for mirrored, rotated or clipped pictures is in `draw_transformed`,
// because those are rare and the code would make the common case a third slower.

namespace seirinki {

/// A cut of a texture with its position, scale and rotation. All functions that draw pictures
/// convert their arguments to this struct.
struct PictureQuad {
    int texture = -1;
    Vec2 position{0};  ///< top left corner before rotation
    Area cut;          ///< in the units of `tex_getWidth`
    Vec2 scale{1};
    float turn = 0;  ///< degrees, clockwise around the centre
    Colour colour{1, 1, 1, 1};
    bool additive = false;
    int hanten = 0;  ///< see `cut_uv`
};

/// Queues a picture that is mirrored, rotated or clipped, or whose sheet has several pages.
void draw_transformed(gameSystem& sys, const PictureQuad& picture, Area area);

/// Queues a picture. It is clipped to the clip rectangle unless it is rotated.
inline void drawImage(gameSystem& sys, const PictureQuad& picture) {
    const int slot = picture.texture;
    if (!sys.draw || slot < 0 || slot >= kTextureSlots || !sys.isTexLoadSuccess[slot]) return;
    const Area area{picture.position.x, picture.position.y, picture.cut.w * picture.scale.x,
                    picture.cut.h * picture.scale.y};
    if (area.empty()) return;
    const bool is_plain = picture.turn == 0 && picture.hanten == 0 &&
                          sys.draw->pages[slot].empty() &&
                          (!sys.clip_enable_flg || is_inside(area, clip_area(sys)));
    if (!is_plain) return draw_transformed(sys, picture, area);
    add_quad(sys, {BatchKey::picture, picture.additive, picture_id(slot, 0)},
             translated(corners(area), draw_offset(sys)),
             cut_uv(sys.draw->texel_sizes[slot], picture.cut, sys.pofs),
             to_rt_colour(picture.colour));
}

/// Like `drawImage`, but for a part of a map cell of 60 × 60 pixels. If the part is rotated or
/// mirrored, draws the whole cell. `offset_in_cell` is the position of the part in the cell.
inline void draw_cell(gameSystem& sys, PictureQuad picture, Vec2 offset_in_cell) {
    if (picture.turn != 0 || picture.hanten != 0) {
        picture.position -= offset_in_cell;
        picture.cut = {picture.cut.x - offset_in_cell.x, picture.cut.y - offset_in_cell.y,
                       kCellSize, kCellSize};
    }
    drawImage(sys, picture);
}

}  // namespace seirinki

#pragma once

#include "render/geometry.h"

namespace seirinki {
struct gameSystem;

/// What every drawn picture comes down to: a cut of a texture, placed, scaled and turned.
struct PictureQuad {
    int texture = -1;
    Vec2 at{0};  ///< top left corner before it is turned
    Area cut;    ///< in the texture's own dots
    Vec2 scale{1};
    float turn = 0;  ///< degrees, clockwise
    Vec2 centre{0};  ///< what it is turned about, in dots from the cut's corner
    Colour colour{1, 1, 1, 1};
    bool additive = false;
    int hanten = 0;  ///< as `cut_corners` takes it
};

/// Queues it. Unturned pictures are cut to the clip rectangle.
void drawImage(gameSystem& sys, const PictureQuad& picture);

/// The same for part of a map cell of 60 × 60. A turned or mirrored cell is drawn whole; `in_cell`
/// is where the cut lies in it.
void draw_cell(gameSystem& sys, PictureQuad picture, Vec2 in_cell);

}  // namespace seirinki

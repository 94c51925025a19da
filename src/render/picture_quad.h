#pragma once

#include <algorithm>
#include <glm/common.hpp>

#include "render/draw_work.h"
#include "runtime/texture.h"
#include "state/cell.h"

// Inline, so that `draw_ptn_sub2` becomes one piece with all that lies between a pattern and its
// four vertices. Handing it on from function to function, in memory, takes twice as long.

namespace seirinki {

/// What every drawn picture comes down to: a cut of a texture, placed, scaled and turned.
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

/// Queues it. Unturned pictures are cut to the clip rectangle.
inline void drawImage(gameSystem& sys, const PictureQuad& picture) {
    const int slot = picture.texture;
    if (!sys.draw || slot < 0 || slot >= kTextureSlots || !sys.isTexLoadSuccess[slot]) return;
    Area area{picture.at.x, picture.at.y, picture.cut.w * picture.scale.x,
              picture.cut.h * picture.scale.y};
    if (area.empty()) return;
    const Vec2 dot = sys.draw->dots[slot];
    Area cut = picture.cut;
    int page = 0;
    if (const auto& pages = sys.draw->pages[slot]; !pages.empty()) {
        const auto height = static_cast<float>(sys.tex_height[slot]);
        page = std::clamp(static_cast<int>(cut.y / height), 0, static_cast<int>(pages.size()));
        cut.y -= static_cast<float>(page) * height;
        const auto& sheet = picture_of(*sys.draw, page_of_slot(slot, page));
        if (!sheet) return;
        sheet->read_ahead();  // several that are new to a frame are read at once
    }
    Quad uv = picture.hanten == 0 ? cut_corners(dot, cut, sys.pofs)
                                  : cut_corners(dot, cut, sys.pofs, picture.hanten);
    if (picture.turn == 0 && sys.clip_enable_flg) {
        const Area limits = clip_area(sys);
        if (!inside(area, limits)) {
            const Area seen = clipped(area, limits);
            if (seen.empty()) return;
            uv = part_of(uv, area, seen);
            area = seen;
        }
    }
    const Vec2 middle = picture.at + glm::trunc(Vec2(cut.w, cut.h) / 2.0f) * picture.scale;
    const Quad at = picture.turn == 0 ? corners(area) : turned(corners(area), picture.turn, middle);
    add_quad(sys, {RunKey::picture, picture.additive, page_of_slot(slot, page)},
             moved(at, {sys.draw_ofx, sys.draw_ofy}), uv, shade(picture.colour));
}

/// The same for part of a map cell of 60 × 60. A turned or mirrored cell is drawn whole; `in_cell`
/// is where the cut lies in it.
inline void draw_cell(gameSystem& sys, PictureQuad picture, Vec2 in_cell) {
    if (picture.turn != 0 || picture.hanten != 0) {
        picture.at -= in_cell;
        picture.cut = {picture.cut.x - in_cell.x, picture.cut.y - in_cell.y, kCell, kCell};
    }
    drawImage(sys, picture);
}

}  // namespace seirinki

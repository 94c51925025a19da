#include "render/picture_quad.h"

#include <algorithm>
#include <cmath>

#include "render/draw_work.h"
#include "state/cell.h"

namespace seirinki {
namespace {

/// The corners of the texture that belong to a part of the place where the whole cut is shown.
Quad part_of(const Quad& uv, const Area& whole, const Area& part) {
    const Vec2 across = (uv[1] - uv[0]) / whole.w, down = (uv[3] - uv[0]) / whole.h;
    const Vec2 first = uv[0] + across * (part.x - whole.x) + down * (part.y - whole.y);
    const Vec2 right = across * part.w, bottom = down * part.h;
    return {first, first + right, first + right + bottom, first + bottom};
}

bool inside(const Area& area, const Area& limits) {
    return area.x >= limits.x && area.y >= limits.y && area.x + area.w <= limits.x + limits.w &&
           area.y + area.h <= limits.y + limits.h;
}

}  // namespace

void drawImage(gameSystem& sys, const PictureQuad& picture) {
    const int slot = picture.texture;
    if (!sys.draw || slot < 0 || slot >= kTextureSlots || !sys.isTexLoadSuccess[slot]) return;
    Area area{picture.at.x, picture.at.y, picture.cut.w * picture.scale.x,
              picture.cut.h * picture.scale.y};
    if (area.empty()) return;
    Area cut = picture.cut;
    int page = 0;
    if (const auto& pages = sys.draw->pages[slot]; !pages.empty()) {
        const float height = std::round(1 / sys.draw->dots[slot].y);
        page = std::clamp(static_cast<int>(cut.y / height), 0, static_cast<int>(pages.size()));
        cut.y -= static_cast<float>(page) * height;
        if (!picture_of(*sys.draw, page_of_slot(slot, page))) return;
    }
    Quad uv = cut_corners(sys.draw->dots[slot], cut, sys.pofs, picture.hanten);
    if (picture.turn == 0 && sys.clip_enable_flg) {
        const Area limits = clip_area(sys);
        if (!inside(area, limits)) {
            const Area seen = clipped(area, limits);
            if (seen.empty()) return;
            uv = part_of(uv, area, seen);
            area = seen;
        }
    }
    Quad at = corners(area);
    if (picture.turn != 0)
        at = turned(at, picture.turn, picture.at + picture.centre * picture.scale);

    const Vec2 offset(sys.draw_ofx, sys.draw_ofy);
    for (Vec2& corner : at) corner += offset;
    add_quad(sys, {RunKey::picture, picture.additive, page_of_slot(slot, page)}, at, uv,
             shade(picture.colour));
}

void draw_cell(gameSystem& sys, PictureQuad picture, Vec2 in_cell) {
    if (picture.turn != 0 || picture.hanten != 0) {
        picture.at -= in_cell;
        picture.cut = {picture.cut.x - in_cell.x, picture.cut.y - in_cell.y, kCell, kCell};
        picture.centre = Vec2(kCell / 2);
    }
    drawImage(sys, picture);
}

}  // namespace seirinki

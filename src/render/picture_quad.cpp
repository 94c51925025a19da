#include "render/picture_quad.h"

#include <algorithm>
#include <glm/common.hpp>

#include "runtime/texture.h"

namespace seirinki {

void draw_special(gameSystem& sys, const PictureQuad& picture, Area area) {
    const int slot = picture.texture;
    Area cut = picture.cut;
    int page = 0;
    if (const auto& pages = sys.draw->pages[slot]; !pages.empty()) {
        const auto height = static_cast<float>(sys.tex_height[slot]);
        page = std::clamp(static_cast<int>(cut.y / height), 0, static_cast<int>(pages.size()));
        cut.y -= static_cast<float>(page) * height;
        const auto& sheet = picture_of(*sys.draw, page_of_slot(slot, page));
        if (!sheet) return;
        sheet->read_ahead();  // pages that are needed in the same frame are loaded in parallel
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
    const Vec2 middle = picture.at + glm::trunc(Vec2(cut.w, cut.h) / 2.0f) * picture.scale;
    const Quad at = picture.turn == 0 ? corners(area) : turned(corners(area), picture.turn, middle);
    add_quad(sys, {RunKey::picture, picture.additive, page_of_slot(slot, page)},
             moved(at, draw_offset(sys)), uv, shade(picture.colour));
}

}  // namespace seirinki

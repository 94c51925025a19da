#include "render/picture_quad.h"

#include <algorithm>
#include <glm/common.hpp>

#include "runtime/texture.h"

namespace seirinki {

void draw_transformed(gameSystem& sys, const PictureQuad& picture, Area area) {
    const int slot = picture.texture;
    Area cut = picture.cut;
    int page = 0;
    // The pages of a long sheet are separate textures. Positions in the sheet are counted as if
    // each page followed below the previous one.
    if (const auto& pages = sys.draw->pages[slot]; !pages.empty()) {
        const auto height = static_cast<float>(sys.tex_height[slot]);
        page = std::clamp(static_cast<int>(cut.y / height), 0, static_cast<int>(pages.size()));
        cut.y -= static_cast<float>(page) * height;
        const auto& page_picture = find_picture(*sys.draw, picture_id(slot, page));
        if (!page_picture) return;
        // Several pages that are needed in the same frame are loaded in parallel.
        page_picture->read_in_background();
    }
    Quad uv = cut_uv(sys.draw->texel_sizes[slot], cut, sys.pofs, picture.hanten);
    if (picture.turn == 0 && sys.clip_enable_flg) {
        const Area limits = clip_area(sys);
        if (!is_inside(area, limits)) {
            const Area visible = intersection(area, limits);
            if (visible.empty()) return;
            uv = uv_of_part(uv, area, visible);
            area = visible;
        }
    }
    const Vec2 middle = picture.position + glm::trunc(Vec2(cut.w, cut.h) / 2.0f) * picture.scale;
    const Quad at =
        picture.turn == 0 ? corners(area) : rotated(corners(area), picture.turn, middle);
    add_quad(sys, {BatchKey::picture, picture.additive, picture_id(slot, page)},
             translated(at, draw_offset(sys)), uv, to_rt_colour(picture.colour));
}

}  // namespace seirinki

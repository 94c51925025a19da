#include "runtime/ui/text.h"

#include "runtime/material.h"
#include "runtime/texture.h"
#include "runtime/ui/brush.h"

namespace rt::ui {
namespace {

Colour with_tag_colour(const Colour& colour, std::int32_t tag) {
    if (tag < 0) return colour;
    Colour own = colour_of_argb(static_cast<std::uint32_t>(tag));
    own.a = colour.a;
    return own;
}

void paint_glyph(Brush& brush, const TextLayout::PlacedGlyph& placed, Vec2 corner, const Font& font,
                 const Colour& colour) {
    const Glyph& glyph = *placed.glyph;
    if (glyph.size.x <= 0) return;
    constexpr float kMargin = Font::kMargin;
    const Vec2 size = glyph.size + 2 * kMargin;
    const Vec2 low =
        corner + placed.pen +
        Vec2(glyph.bearing.x - kMargin, glyph.bearing.y - glyph.size.y - kMargin) * placed.scale;
    const float width = static_cast<float>(font.atlas()->width()),
                height = static_cast<float>(font.atlas()->height());
    const Vec2 atlas_position = font.atlas_position(glyph);
    const Rect uv{(atlas_position.x - kMargin) / width,
                  1 - (atlas_position.y + glyph.size.y + kMargin) / height, size.x / width,
                  size.y / height};
    brush.add_quad({low.x, low.y, size.x * placed.scale, size.y * placed.scale}, uv,
                   with_tag_colour(colour, placed.colour));
}

}  // namespace

const TextLayout& Text::layout() const {
    const Vec2 room = box().size();
    const TextLook& look = *this;
    if (cached_font_ != font.get() || cached_room_ != room || cached_look_ != look) {
        layout_ = font ? lay_out_text(*font, look, room) : TextLayout();
        cached_font_ = font.get();
        cached_room_ = room;
        cached_look_ = look;
    }
    return layout_;
}

void Text::paint(Brush& brush) const {
    if (text.empty() || !font) return;
    const TextLayout& layout = this->layout();
    const Colour look = colour * state_tint;
    const Rect place = box().rect();
    const Vec2 corner(place.x, place.y);
    static const auto plain = std::make_shared<Material>("picture");
    for (const TextLayout::Line& line : layout.underlines) {
        brush.set_material(plain, nullptr);
        brush.add_quad({corner.x + line.area.x, corner.y + line.area.y, line.area.w, line.area.h},
                       {}, with_tag_colour(look, line.colour));
    }
    for (const TextLayout::Picture& picture : layout.pictures) {
        const auto number = static_cast<std::size_t>(picture.index);
        if (number >= pictures.size() || !pictures[number]) continue;
        brush.set_material(plain, pictures[number]->texture);
        brush.add_quad(
            {corner.x + picture.area.x, corner.y + picture.area.y, picture.area.w, picture.area.h},
            pictures[number]->area, {1, 1, 1, look.a});
    }
    brush.set_material(font->material(ink), font->atlas());
    for (const TextLayout::PlacedGlyph& placed : layout.glyphs) {
        paint_glyph(brush, placed, corner, *font, look);
    }
}

}  // namespace rt::ui

#include "runtime/ui/text.h"

#include "runtime/material.h"
#include "runtime/texture.h"
#include "runtime/ui/brush.h"

namespace rt::ui {
namespace {

Colour tagged(const Colour& colour, std::int32_t tag) {
    if (tag < 0) return colour;
    Colour own = colour_of_argb(static_cast<std::uint32_t>(tag));
    own.a = colour.a;
    return own;
}

void paint_glyph(Brush& brush, const TextShape::Spot& spot, Vec2 corner, const Font& font,
                 const Colour& colour) {
    const Glyph& glyph = *spot.glyph;
    if (glyph.size.x <= 0) return;
    constexpr float kMargin = Font::kMargin;
    const Vec2 size = glyph.size + 2 * kMargin;
    const Vec2 low =
        corner + spot.pen +
        Vec2(glyph.bearing.x - kMargin, glyph.bearing.y - glyph.size.y - kMargin) * spot.scale;
    const float width = static_cast<float>(font.atlas()->width()),
                height = static_cast<float>(font.atlas()->height());
    const Vec2 place = font.place(glyph);
    const Rect uv{(place.x - kMargin) / width, 1 - (place.y + glyph.size.y + kMargin) / height,
                  size.x / width, size.y / height};
    brush.quad({low.x, low.y, size.x * spot.scale, size.y * spot.scale}, uv,
               tagged(colour, spot.colour));
}

}  // namespace

const TextShape& Text::shape() const {
    const Vec2 room = box().size();
    const TextLook& look = *this;
    if (set_font_ != font.get() || set_room_ != room || set_look_ != look) {
        shape_ = font ? set_text(*font, look, room) : TextShape();
        set_font_ = font.get();
        set_room_ = room;
        set_look_ = look;
    }
    return shape_;
}

void Text::paint(Brush& brush) const {
    if (text.empty() || !font) return;
    const TextShape& shape = this->shape();
    const Colour look = colour * shade;
    const Rect place = box().rect();
    const Vec2 corner(place.x, place.y);
    static const auto plain = std::make_shared<Material>("picture");
    for (const TextShape::Line& line : shape.underlines) {
        brush.use(plain, nullptr);
        brush.quad({corner.x + line.place.x, corner.y + line.place.y, line.place.w, line.place.h},
                   {}, tagged(look, line.colour));
    }
    for (const TextShape::Picture& picture : shape.pictures) {
        const auto number = static_cast<std::size_t>(picture.number);
        if (number >= pictures.size() || !pictures[number]) continue;
        brush.use(plain, pictures[number]->texture);
        brush.quad({corner.x + picture.place.x, corner.y + picture.place.y, picture.place.w,
                    picture.place.h},
                   pictures[number]->area, {1, 1, 1, look.a});
    }
    brush.use(font->material(ink), font->atlas());
    for (const TextShape::Spot& spot : shape.glyphs) {
        paint_glyph(brush, spot, corner, *font, look);
    }
}

}  // namespace rt::ui

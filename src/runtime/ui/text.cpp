/*
 * Lays out styled text in its box and adds it to a draw list as quads. `paint` and `text_size`
 * both go through `layout`, which recalculates only when one of its inputs differs from the cached
 * copy. Positions in the layout are relative to the box's corner, which `paint` adds, so moving
 * the box without resizing it keeps the cache valid.
 */
#include "runtime/ui/text.h"

#include "runtime/material.h"
#include "runtime/texture.h"
#include "runtime/ui/draw_list.h"

namespace rt::ui {
namespace {

// A negative `tag_colour` means that no tag sets a colour. Otherwise only red, green and blue come
// from the tag; the alpha of `colour` is kept, so that coloured parts fade together with the rest.
Colour with_tag_colour(const Colour& colour, std::int32_t tag_colour) {
    if (tag_colour < 0) return colour;
    Colour own = colour_of_argb(static_cast<std::uint32_t>(tag_colour));
    own.a = colour.a;
    return own;
}

void paint_glyph(DrawList& draw_list, const TextLayout::PlacedGlyph& placed, Vec2 corner,
                 const Font& font, const Colour& colour) {
    const Glyph& glyph = *placed.glyph;
    // Glyphs without width, such as a space, have nothing to draw.
    if (glyph.size.x <= 0) return;
    constexpr float kMargin = Font::kMargin;
    const Vec2 size = glyph.size + 2 * kMargin;
    const Vec2 low =
        corner + placed.pen +
        Vec2(glyph.bearing.x - kMargin, glyph.bearing.y - glyph.size.y - kMargin) * placed.scale;
    const float width = static_cast<float>(font.atlas()->width()),
                height = static_cast<float>(font.atlas()->height());
    const Vec2 atlas_position = font.atlas_position(glyph);
    // Atlas rows count from the top, but v counts from the bottom. With a height of 100, a glyph
    // 10 high at row 20 and a margin of 2, v starts at 1 - 32 / 100 = 0.68 and spans 0.14.
    const Rect uv{(atlas_position.x - kMargin) / width,
                  1 - (atlas_position.y + glyph.size.y + kMargin) / height, size.x / width,
                  size.y / height};
    draw_list.add_quad({low.x, low.y, size.x * placed.scale, size.y * placed.scale}, uv,
                       with_tag_colour(colour, placed.colour));
}

}  // namespace

const TextLayout& Text::layout() const {
    const Vec2 available_size = box().size();
    // Compares and copies only the StyledText part, so a change to `colour` or `images` doesn't
    // cause a new layout.
    const StyledText& styled_text = *this;
    if (cached_font_ != font.get() || cached_size_ != available_size ||
        cached_text_ != styled_text) {
        layout_ = font ? lay_out_text(*font, styled_text, available_size) : TextLayout();
        cached_font_ = font.get();
        cached_size_ = available_size;
        cached_text_ = styled_text;
    }
    return layout_;
}

void Text::paint(DrawList& draw_list) const {
    if (text.empty() || !font) return;
    const TextLayout& layout = this->layout();
    const Colour text_colour = colour * state_tint;
    const Rect area = box().rect();
    const Vec2 corner(area.x, area.y);
    static const auto plain_material = std::make_shared<Material>("picture");
    for (const TextLayout::Underline& line : layout.underlines) {
        draw_list.set_material(plain_material, nullptr);
        draw_list.add_quad(
            {corner.x + line.area.x, corner.y + line.area.y, line.area.w, line.area.h}, {},
            with_tag_colour(text_colour, line.colour));
    }
    for (const TextLayout::InlineImage& image : layout.images) {
        const auto index = static_cast<std::size_t>(image.index);
        // A negative index has become a huge number through the cast and is skipped here too.
        if (index >= images.size() || !images[index]) continue;
        draw_list.set_material(plain_material, images[index]->texture);
        draw_list.add_quad(
            {corner.x + image.area.x, corner.y + image.area.y, image.area.w, image.area.h},
            images[index]->uv_area, {1, 1, 1, text_colour.a});
    }
    draw_list.set_material(font->material(glyph_style), font->atlas());
    for (const TextLayout::PlacedGlyph& placed : layout.glyphs) {
        paint_glyph(draw_list, placed, corner, *font, text_colour);
    }
}

}  // namespace rt::ui

/*
 * Lays out UTF-8 text and queues a textured quad for each visible glyph. The drawing functions
 * settle the style and the left edge, then `tex_font_req` moves a pen along the baseline and
 * `draw_text_glyph_tex` clips each glyph and adds it to the batch. Alignment relies on
 * `str_getWidth`, which goes through the same glyphs at the same scale as the drawing. Two sizes
 * are shared by all of this: `font_size` is used for drawing and measuring, and `old_font_size` is
 * the stored size that `setFont` can return to.
 */
#include "render/text.h"

#include <array>
#include <cstdio>

#include "render/colours.h"
#include "render/render_state.h"
#include "runtime/log.h"
#include "runtime/text/font.h"
#include "runtime/text/utf8.h"
#include "runtime/texture.h"

namespace seirinki {
namespace {

void report_missing_character(char32_t character) {
    // The longest message needs 46 bytes: 37 fixed characters, eight hex digits and the final
    // zero.
    std::array<char, 48> message{};
    std::snprintf(message.data(), message.size(), "drawing: no font has the character U+%04X",
                  static_cast<unsigned>(character));
    rt::log_once(message.data());
}

/// Calls `each` for every character of the text that the font contains.
template <class Each>
void for_each_glyph(const gameSystem& sys, std::string_view text, Each each) {
    // Without a font nothing is visited, so texts aren't drawn and their width is 0.
    if (!sys.draw || !sys.draw->font) return;
    const rt::Font& font = *sys.draw->font;
    while (!text.empty()) {
        // This call has to remove the character from the front of `text`, because the loop ends
        // only when the text is empty.
        const char32_t character = rt::next_character(text);
        if (const rt::Glyph* glyph = font.find(character)) {
            each(*glyph);
        } else {
            report_missing_character(character);
        }
    }
}

// Converts the font's own units to pixels; the factor is 1 when the font size equals
// `kLineHeight`.
float font_scale(const gameSystem& sys) {
    return static_cast<float>(sys.font_size) / rt::Font::kLineHeight;
}

/// The style of glyphs, and the colour that the style uses (bold, outline or shadow).
struct Style {
    TextStyle kind = kPlain;
    int colour = 0;  ///< 0xRRGGBB
};

/// Queues a glyph with a margin for its outline, clipped to the clip rectangle. The draw offset is
/// added later, at the flush.
void draw_text_glyph_tex(gameSystem& sys, const rt::Glyph& glyph, Vec2 pen, float scale,
                         const Style& style) {
    constexpr float kMargin = rt::Font::kMargin;
    // Glyphs without a picture, such as spaces, need no quad. The caller still advances the pen
    // for them.
    if (glyph.size.x <= 0) return;
    const Vec2 size = (glyph.size + 2 * kMargin) * scale;
    // The pen is on the baseline and y grows downwards, so the bearing is subtracted to reach the
    // top of the glyph. The margin extends the area on all four sides.
    const Area glyph_area{pen.x + (glyph.bearing.x - kMargin) * scale,
                          pen.y - (glyph.bearing.y + kMargin) * scale, size.x, size.y};
    const Area visible = intersection(glyph_area, clip_area(sys));
    if (visible.empty()) return;
    const rt::Font& font = *sys.draw->font;
    // When the left or top edge is clipped, the start in the atlas moves by the same part of the
    // glyph, converted back to atlas pixels. At scale 0.5, 4 hidden pixels on the screen skip 8 in
    // the atlas.
    const Vec2 atlas_start = font.atlas_position(glyph) - kMargin +
                             Vec2(visible.x - glyph_area.x, visible.y - glyph_area.y) / scale;
    const rt::Texture& atlas = *font.atlas();
    const Quad uv = cut_uv(Vec2(1) / Vec2(atlas.width(), atlas.height()),
                           {atlas_start.x, atlas_start.y, visible.w / scale, visible.h / scale}, 0);
    // The key contains the style and the style's colour. The text colour belongs to the quad, so
    // it can change without changing the key.
    const BatchKey key{BatchKey::text, static_cast<std::uint16_t>(style.kind),
                       static_cast<std::uint32_t>(style.colour)};
    add_quad(sys, key, corners(visible), uv, to_rt_colour(sys.req_col2));
}

void tex_font_req(gameSystem& sys, std::string_view text, float x, float y,
                  const Style& style = {}) {
    const float scale = font_scale(sys);
    // `y` is the top of the line, but glyphs are placed relative to the baseline.
    Vec2 pen(x, y + rt::Font::kBaseline * scale);
    for_each_glyph(sys, text, [&](const rt::Glyph& glyph) {
        draw_text_glyph_tex(sys, glyph, pen, scale, style);
        pen.x += glyph.advance * scale;
    });
}

/// Sets the text colour again to apply the current brightness of `setColorPer`.
void update_text_brightness(GameLib& app) {
    const SHARED_DATA& shared = app.sys->shared_data;
    setColor(app, shared.now_col, shared.now_alpha);
}

/// Returns the style for the bits in `type`. If several are set, bold has priority over outline,
/// and outline over shadow.
Style style_of(const GameLib& app, int type) {
    if (type & kBold) return {kBold, app.sys->shared_data.now_col};
    if (type & kOutlined) return {kOutlined, app.huti_col};
    if (type & kShadowed) return {kShadowed, app.shadow_col};
    return {};
}

}  // namespace

std::shared_ptr<rt::Font> game_font(const GameLib& app) {
    return app.sys->draw ? app.sys->draw->font : nullptr;
}

void drawString_sub(GameLib& app, std::string_view str, float x, float y, int type) {
    // Plain and bold texts keep the brightness that their colour had when it was set.
    const bool updates_brightness = !(type & kBold) && type & (kOutlined | kColourOnly | kShadowed);
    // This must come before the glyphs are queued, because each quad takes the current colour at
    // that moment.
    if (updates_brightness) update_text_brightness(app);
    if (type & kColourOnly) return;  // the text isn't drawn
    // The integer division keeps the shift in whole pixels: a width of 31 moves the text by 15.
    if (type & kCentred) x -= static_cast<float>(str_getWidth(app, str) / 2);
    tex_font_req(*app.sys, str, x, y, style_of(app, type));
}

void drawString_sub_font(GameLib& app, std::string_view str, float x, float y, int type,
                         int f_size) {
    // The percentage is rounded down: 75 % of size 18 gives 13.
    const int previous_size = setFont(app, app.sys->font_size * f_size / 100);
    drawString_sub(app, str, x, y, type);
    app.sys->font_size = app.sys->old_font_size = previous_size;
}

void drawString_sub_key(GameLib& app, std::string_view str, float x, float y, int type,
                        bool pressed) {
    constexpr float kPressedOffset = 3;
    const float press_offset = pressed ? kPressedOffset : 0;
    drawString_sub(app, str, x + press_offset, y + press_offset, type);
}

void drawStringRight_sub(GameLib& app, std::string_view str, float x, float y, int type) {
    // `kCentred` is removed because it would move the text left by another half of its width.
    drawString_sub(app, str, x - static_cast<float>(str_getWidth(app, str)), y, type & ~kCentred);
}

void drawString(GameLib& app, std::string_view str, float x, float y) {
    tex_font_req(*app.sys, str, x, y);
}

void drawStringCenter(GameLib& app, std::string_view str, float x, float y) {
    drawString(app, str, x - static_cast<float>(str_getWidth(app, str) / 2), y);
}

void drawStringRight(GameLib& app, std::string_view str, float x, float y) {
    drawString(app, str, x - static_cast<float>(str_getWidth(app, str)), y);
}

int str_getWidth(const GameLib& app, std::string_view str) {
    float width = 0;
    for_each_glyph(*app.sys, str, [&](const rt::Glyph& glyph) { width += glyph.advance; });
    // The advances are added up unscaled and rounded once at the end, so rounding errors don't
    // grow with the length of the text.
    return static_cast<int>(width * font_scale(*app.sys) + 0.5f);
}

int str_getHeight(const GameLib& app) { return app.sys->font_size; }

int setFont(GameLib& app, int size) {
    constexpr int kKeepStoredSize = 999;
    gameSystem& sys = *app.sys;
    // Read before it is overwritten, because relative sizes start from it and the caller gets it
    // back. With 20 stored, `setFont(app, -4)` sets 16 and returns 20, which the caller can pass
    // later to restore the size.
    const int stored_size = sys.old_font_size;
    int new_size = size;
    if (size == kKeepStoredSize) new_size = stored_size;
    if (size < 0) new_size = stored_size + size;  // a negative size reduces the stored one
    sys.font_size = sys.old_font_size = new_size;
    return stored_size;
}

// Other types leave the size as it is. Because `old_font_size` isn't changed, `setFont` with 999
// goes back to the stored size.
void set_font_type(GameLib& app, int type) {
    constexpr int kLargeType = 0, kSmallType = 1, kLargeSize = 20, kSmallSize = 14;
    if (type == kLargeType) app.sys->font_size = kLargeSize;
    if (type == kSmallType) app.sys->font_size = kSmallSize;
}

}  // namespace seirinki

#pragma once

#include "runtime/text/glyph_style.h"
#include "runtime/text/layout.h"
#include "runtime/ui/graphic.h"
#include "runtime/ui/sprite.h"

namespace rt {
class Font;
}  // namespace rt

namespace rt::ui {

/// Draws text in a box.
class Text : public Graphic, public StyledText {
  public:
    Text() = default;
    explicit Text(std::shared_ptr<Font> font) : font(std::move(font)) {}

    std::shared_ptr<Font> font;
    GlyphStyle glyph_style;
    std::vector<SpritePtr> images;  ///< images for <sprite=N>

    /// Returns the width of the longest line and the total height of all lines. Can be called
    /// before the text is drawn.
    Vec2 text_size() const { return layout().size; }
    void paint(DrawList& draw_list) const override;

  private:
    const TextLayout& layout() const;

    // Cached layout. It is only recalculated when the text, its formatting or the available space
    // has changed.
    mutable TextLayout layout_;
    mutable StyledText cached_text_;
    mutable Vec2 cached_size_{-1};
    mutable const Font* cached_font_ = nullptr;
};

}  // namespace rt::ui

#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>

#include "runtime/math.h"

namespace rt {

class Resources;
class Texture;

/// A character's shape. Lengths are shares of the font size, places in the atlas are its pixels
/// from the top left.
struct Glyph {
    Vec2 bearing{0};  ///< from the pen on the baseline to the left and, upwards, to the top edge
    Vec2 size{0};
    float advance = 0;
    Rect place;  ///< without the margin of `Font::spread` pixels around it
};

/// Characters as distances to their edges: one atlas is sharp at every size and can be given
/// outlines and shadows. Draw it with the shader "text", whose "_GradientScale" is `2 * spread`.
class Font {
  public:
    /// Reads "fonts/<name>.font". Throws std::runtime_error with the reason when it is damaged.
    static std::shared_ptr<Font> load(const Resources& resources, std::string_view name);

    /// None when neither the font nor the one behind it has the character.
    const Glyph* find(char32_t character) const;

    const std::shared_ptr<Texture>& atlas() const { return atlas_; }
    float spread() const { return spread_; }  ///< atlas pixels in which distances are known
    float size() const { return size_; }      ///< atlas pixels for a font size of 1

    /// Width of one line of UTF-8 text, as a share of the font size.
    float width(std::string_view text) const;

  private:
    std::unordered_map<char32_t, Glyph> glyphs_;
    std::shared_ptr<Texture> atlas_;
    float spread_ = 0;
    float size_ = 0;
};

/// Takes the next character off a UTF-8 text; what makes no sense counts as U+FFFD.
char32_t next_character(std::string_view& text);

}  // namespace rt

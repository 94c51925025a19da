#pragma once

#include <filesystem>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "runtime/math.h"
#include "runtime/text/glyph_style.h"
#include "runtime/texture.h"

namespace rt {

class Material;
class Resources;

/// A character's image in the font's atlas. Lengths are in atlas pixels. A line is
/// `Font::kLineHeight` pixels high, so text of size s is drawn at the scale s / kLineHeight.
struct Glyph {
    /// From the pen position on the baseline to the left and top edges of the ink, y up.
    Vec2 bearing{0};
    Vec2 size{0};  ///< size of the ink; 0 for spaces
    /// Distance to the next pen position: 40 for full-width characters, 20 for narrow ones.
    float advance = 0;
    std::uint32_t index = 0;
};

/// A font whose characters are stored as distance fields in one texture. The texture contains only
/// the characters drawn so far. The tool `bake` has filled in characters missing from the main font
/// with those of a fallback font.
///
/// The texture's opacity is the distance of a pixel from the glyph's edge, with 0.5 on the edge.
/// Draw it with the shader "text" and "_GradientScale" = `kGradient`. Quads may include up to
/// `kMargin` pixels around the ink for outlines and shadows.
class Font {
  public:
    static constexpr float kLineHeight = 40;
    static constexpr float kBaseline = 35;  ///< distance from the top of the line
    static constexpr float kMargin = 6;
    static constexpr float kGradient = 2 * kMargin;

    /// Reads a font file written by `bake`. The image of a glyph is only read when it is first
    /// drawn. Throws std::runtime_error if the file is corrupted.
    explicit Font(const std::filesystem::path& file);
    /// Loads the font "fonts/NAME.font". If it is missing or corrupted, returns a font without any
    /// characters.
    static std::shared_ptr<Font> load(const Resources& resources, std::string_view name = "ui");

    /// Returns null if the font doesn't have the character.
    const Glyph* find(char32_t character) const {
        const auto found = glyphs_.find(character);
        return found == glyphs_.end() ? nullptr : &found->second;
    }
    /// Returns the width of a UTF-8 text on a single line at font size `size`. Unknown characters
    /// have no width.
    float width(std::string_view text, float size) const;

    const std::shared_ptr<Texture>& atlas() const { return atlas_; }
    /// Returns the top left corner of a glyph's ink in the atlas, y down. Call right before drawing
    /// the glyph, because this adds the glyph to the atlas if necessary.
    Vec2 atlas_position(const Glyph& glyph) const;
    /// Returns the material for drawing glyphs in a certain style. Equal styles share one material.
    const std::shared_ptr<Material>& material(const GlyphStyle& style);

  private:
    Font() = default;

    struct GlyphImages;
    std::unordered_map<char32_t, Glyph> glyphs_;
    std::shared_ptr<GlyphImages> glyph_images_;
    std::shared_ptr<Texture> atlas_;
    std::vector<std::pair<GlyphStyle, std::shared_ptr<Material>>> materials_;
};

}  // namespace rt

#pragma once

#include <filesystem>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "runtime/math.h"
#include "runtime/text/ink.h"
#include "runtime/texture.h"

namespace rt {

class Material;
class Resources;

/// A character's picture in the font's atlas. Lengths are atlas pixels; a line is `Font::kLine` of
/// them high, so a text of size s is drawn at the scale s / kLine.
struct Glyph {
    Vec2 bearing{0};    ///< from the pen on the baseline to the ink's left and top edges, y up
    Vec2 size{0};       ///< of its ink; 0 for spaces
    float advance = 0;  ///< to the next pen: 40 for full-width characters, 20 for narrow ones
    std::uint32_t number = 0;
};

/// A font whose characters are distance fields in one texture, which only has those that were drawn
/// so far. Where the main font lacks a character, the tool `bake` has put in that of a fallback
/// font.
///
/// The texture's opacity tells how far a pixel is from the glyph's edge, 0.5 on it. Draw it with
/// the shader "text" and "_GradientScale" = `kGradient`; quads may take in up to `kMargin` pixels
/// around the ink for outlines and shadows.
class Font {
  public:
    static constexpr float kLine = 40;
    static constexpr float kBaseline = 35;  ///< from the top of the line
    static constexpr float kMargin = 6;
    static constexpr float kGradient = 2 * kMargin;

    /// Reads a baked font; a glyph's picture is only taken from the file when it is first drawn.
    /// Throws std::runtime_error when it is damaged.
    explicit Font(const std::filesystem::path& file);
    /// The font "fonts/NAME.font"; if it is missing or damaged, a font without any characters.
    static std::shared_ptr<Font> load(const Resources& resources, std::string_view name = "ui");

    /// None when no font has the character.
    const Glyph* find(char32_t character) const {
        const auto found = glyphs_.find(character);
        return found == glyphs_.end() ? nullptr : &found->second;
    }
    /// Width of a UTF-8 text in one line of size `size`. Unknown characters take no room.
    float width(std::string_view text, float size) const;

    const std::shared_ptr<Texture>& atlas() const { return atlas_; }
    /// The top left corner of a glyph's ink in the atlas, y down. Call this right before drawing
    /// the glyph: it brings the glyph into the atlas.
    Vec2 place(const Glyph& glyph) const;
    /// The material that glyphs are drawn with; the same one for the same ink.
    const std::shared_ptr<Material>& material(const TextInk& ink);

  private:
    Font() = default;

    struct Pictures;
    std::unordered_map<char32_t, Glyph> glyphs_;
    std::shared_ptr<Pictures> pictures_;
    std::shared_ptr<Texture> atlas_;
    std::vector<std::pair<TextInk, std::shared_ptr<Material>>> materials_;
};

}  // namespace rt

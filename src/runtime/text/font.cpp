/*
 * Loads a baked font and fills its atlas on demand. The constructor reads the measurements of all
 * glyphs but only notes where their images start. `atlas_position` then reserves a place for a
 * glyph and queues it, and the texture's callback reads the queued images through `take_parts`.
 * The font and that callback share `GlyphImages`, so the file stays open as long as either exists.
 */
#include "runtime/text/font.h"

#include <algorithm>
#include <fstream>
#include <span>
#include <stdexcept>
#include <string>

#include "runtime/log.h"
#include "runtime/material.h"
#include "runtime/resources.h"
#include "runtime/text/font_file.h"
#include "runtime/text/utf8.h"
#include "runtime/texture.h"

namespace rt {
namespace {

/// Reads the next plain data record from a file.
template <class T>
T read_struct(std::ifstream& file) {
    T record;
    // The bytes are copied as they are, so the layout of `T` is the file format. The messages
    // thrown while loading are ends of sentences: `load` puts the path in front.
    if (!file.read(reinterpret_cast<char*>(&record), sizeof record))
        throw std::runtime_error("ends too early");
    return record;
}

constexpr int kMarginPixels = static_cast<int>(Font::kMargin), kAtlasWidth = 2048;

}  // namespace

/// Stores where the glyphs' images are in the font file, and which of them are in the atlas.
struct Font::GlyphImages {
    struct GlyphImage {
        std::streamoff start = 0;
        int width = 0, height = 0;  ///< including the margin
        int x = -1, y = 0;          ///< position in the atlas, once the image has been added
    };
    std::ifstream file;
    std::vector<GlyphImage> images;
    std::vector<std::uint32_t> atlas_order;  ///< indices in `images`, in order of first use
    std::size_t uploaded_count = 0;  ///< how many entries of `atlas_order` the texture already has
    int row_height = 0;  ///< height of a row in the atlas, which is the height of the tallest image
    int pen_x = 0, pen_y = 0;

    /// Returns the height of an atlas that contains all images.
    int atlas_height() const {
        int x = 0, row_count = 1;
        for (const GlyphImage& image : images) {
            if (x + image.width > kAtlasWidth) {
                x = 0;
                ++row_count;
            }
            x += image.width;
        }
        return row_count * row_height;
    }
    const GlyphImage& add_to_atlas(std::uint32_t index) {
        GlyphImage& image = images[index];
        // A placed image never moves, so positions handed out earlier stay valid.
        if (image.x >= 0) return image;
        // Rows fill from the left. At `pen_x` 2000, an image 50 pixels wide would end at 2050,
        // past 2048, so it starts the next row.
        if (pen_x + image.width > kAtlasWidth) {
            pen_x = 0;
            pen_y += row_height;
        }
        image.x = pen_x;
        image.y = pen_y;
        pen_x += image.width;
        atlas_order.push_back(index);
        return image;
    }
    /// Reads the images that the texture doesn't have yet, or all images of the atlas, and counts
    /// them as uploaded.
    std::vector<OpacityPart> take_parts(bool all_parts) {
        std::vector<OpacityPart> parts;
        // Entries before `uploaded_count` were handed over by earlier calls; `all_parts` reads
        // them again from the file.
        for (std::size_t i = all_parts ? 0 : uploaded_count; i < atlas_order.size(); ++i) {
            const GlyphImage& image = images[atlas_order[i]];
            OpacityPart& part = parts.emplace_back(image.x, image.y, image.width, image.height);
            part.opacity.resize(static_cast<std::size_t>(image.width) * image.height);
            // After a failed read, `seekg` would do nothing until the error is cleared, and the
            // images after it would fail too.
            file.clear();
            file.seekg(image.start);
            file.read(reinterpret_cast<char*>(part.opacity.data()), std::ssize(part.opacity));
        }
        uploaded_count = atlas_order.size();
        return parts;
    }
};

Font::Font(const std::filesystem::path& path) : glyph_images_(std::make_shared<GlyphImages>()) {
    std::ifstream& file = glyph_images_->file;
    file.open(path, std::ios::binary);
    const auto header = read_struct<FontFile::Header>(file);
    if (header.magic != FontFile::kMagic)
        throw std::runtime_error("isn't a font file of this game");
    // The images follow the glyph table. With 100 glyphs, the first one starts at byte 12 + 100 *
    // 16 = 1612.
    std::streamoff start =
        sizeof header + std::streamoff{header.glyph_count} * sizeof(FontFile::Glyph);
    // This only limits the memory reserved up front. If the count exceeds the records in the file,
    // `read_struct` throws in the loop.
    glyph_images_->images.reserve(
        std::min(header.glyph_count, 0xffffu));  // the count may be corrupted
    for (std::uint32_t i = 0; i < header.glyph_count; ++i) {
        const auto glyph = read_struct<FontFile::Glyph>(file);
        glyphs_[glyph.character] = {{glyph.left, glyph.top},
                                    {glyph.width, glyph.height},
                                    static_cast<float>(glyph.advance) / FontFile::kAdvanceUnit,
                                    i};
        // Spaces get an entry too, because `Glyph::index` is the position in `images`.
        GlyphImages::GlyphImage& image = glyph_images_->images.emplace_back(start);
        if (glyph.width == 0) continue;
        // The file stores the size of the ink, but the image includes the margin on both sides:
        // ink of 20 x 30 pixels takes up 32 x 42 bytes.
        image.width = glyph.width + 2 * kMarginPixels;
        image.height = glyph.height + 2 * kMarginPixels;
        if (image.width > kAtlasWidth) throw std::runtime_error("has a glyph that is too wide");
        start += std::streamoff{image.width} * image.height;
        glyph_images_->row_height = std::max(glyph_images_->row_height, image.height);
    }
    // `start` is now the end of the last image. Checking it here finds a truncated file before any
    // image is read from it.
    if (file.seekg(0, std::ios::end).tellg() != start) {
        throw std::runtime_error("doesn't have the size that its header requires");
    }
    // The height is at least 1, even if the font has nothing but spaces. The callback captures the
    // shared images rather than `this`, so the texture may outlive the font.
    atlas_ = std::make_shared<Texture>(kAtlasWidth, std::max(glyph_images_->atlas_height(), 1),
                                       [glyph_images = glyph_images_](bool all_parts) {
                                           return glyph_images->take_parts(all_parts);
                                       });
}

Vec2 Font::atlas_position(const Glyph& glyph) const {
    // The glyph must come from this font's `find`, since its index only applies to this font's
    // images.
    const GlyphImages::GlyphImage& image = glyph_images_->add_to_atlas(glyph.index);
    return Vec2(image.x, image.y) + kMargin;
}

std::shared_ptr<Font> Font::load(const Resources& resources, std::string_view name) {
    const std::string path = "fonts/" + std::string(name) + ".font";
    const std::filesystem::path file = resources.find(path);
    try {
        // Caught below, so a missing file is handled like a corrupted one.
        if (file.empty()) throw std::runtime_error("is missing");
        return std::make_shared<Font>(file);
    } catch (const std::runtime_error& error) {
        log_once(path + " " + error.what());
    }
    // `std::make_shared` can't call the private constructor. `glyph_images_` stays null, which is
    // fine as long as `find` has no glyph to return.
    std::shared_ptr<Font> none(new Font);
    none->atlas_ = std::make_shared<Texture>(Image(1, 1));
    return none;
}

float Font::width(std::string_view text, float size) const {
    float width = 0;
    while (!text.empty()) {
        // `next_character` also removes the character from `text`, which ends the loop.
        if (const Glyph* glyph = find(next_character(text))) width += glyph->advance;
    }
    // Advances are in atlas pixels: three full-width characters at size 20 are 120 * 20 / 40 = 60
    // wide.
    return width * size / kLineHeight;
}

// The reference points into `materials_`, so it is only valid until a call with a new style adds
// an element. Copy the pointer to keep it longer.
const std::shared_ptr<Material>& Font::material(const GlyphStyle& style) {
    for (const auto& [existing_style, material] : materials_) {
        if (existing_style == style) return material;
    }
    auto material = std::make_shared<Material>("text");
    Parameters& parameters = material->parameters;
    // Converts a fraction of the font size to a fraction of the margin. The maximum of 0.15 gives
    // 0.15 * 40 / 6 = 1, the whole margin.
    const auto dilation = [](float size) { return size * kLineHeight / kMargin; };
    material->set_texture(atlas_);
    parameters.set("_GradientScale", kGradient);
    parameters.set("_FaceDilate", dilation(style.weight));
    parameters.set("_OutlineWidth", dilation(style.outline_width));
    parameters.set("_OutlineColor", style.outline_colour);
    parameters.set("_UnderlayOffset", Vec4(style.shadow_offset * kLineHeight, 0, 0));
    // Includes the outline, so that the shadow is as thick as the outlined letter.
    parameters.set("_UnderlayDilate", dilation(style.weight + style.outline_width));
    parameters.set("_UnderlaySoftness", style.shadow_softness);
    parameters.set("_UnderlayColor", style.shadow_colour);
    return materials_.emplace_back(style, std::move(material)).second;
}

}  // namespace rt

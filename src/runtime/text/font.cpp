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
T read_record(std::ifstream& file) {
    T record;
    if (!file.read(reinterpret_cast<char*>(&record), sizeof record))
        throw std::runtime_error("ends too early");
    return record;
}

constexpr int kMarginPixels = static_cast<int>(Font::kMargin), kAtlasWidth = 2048;

}  // namespace

/// Stores where the glyphs' images are in the font file, and which of them are in the atlas.
struct Font::Pictures {
    struct Picture {
        std::streamoff start = 0;
        int width = 0, height = 0;  ///< including the margin
        int x = -1, y = 0;          ///< position in the atlas, once the image has been added
    };
    std::ifstream file;
    std::vector<Picture> all;
    std::vector<std::uint32_t> placed;  ///< indices in `all`, in order of first use
    std::size_t uploaded = 0;           ///< how many entries of `placed` the texture already has
    int row_height = 0;  ///< height of a row in the atlas, which is the height of the tallest image
    int pen_x = 0, pen_y = 0;

    int height_for_all() const {
        int x = 0, row_count = 1;
        for (const Picture& picture : all) {
            if (x + picture.width > kAtlasWidth) x = 0, ++row_count;
            x += picture.width;
        }
        return row_count * row_height;
    }
    const Picture& add_to_atlas(std::uint32_t index) {
        Picture& picture = all[index];
        if (picture.x >= 0) return picture;
        if (pen_x + picture.width > kAtlasWidth) pen_x = 0, pen_y += row_height;
        picture.x = pen_x, picture.y = pen_y;
        pen_x += picture.width;
        placed.push_back(index);
        return picture;
    }
    std::vector<OpacityPart> new_parts(bool all_parts) {
        std::vector<OpacityPart> parts;
        for (std::size_t i = all_parts ? 0 : uploaded; i < placed.size(); ++i) {
            const Picture& from = all[placed[i]];
            OpacityPart& part = parts.emplace_back(from.x, from.y, from.width, from.height);
            part.opacity.resize(static_cast<std::size_t>(from.width) * from.height);
            file.clear();
            file.seekg(from.start);
            file.read(reinterpret_cast<char*>(part.opacity.data()), std::ssize(part.opacity));
        }
        uploaded = placed.size();
        return parts;
    }
};

Font::Font(const std::filesystem::path& path) : pictures_(std::make_shared<Pictures>()) {
    std::ifstream& file = pictures_->file;
    file.open(path, std::ios::binary);
    const auto head = read_record<FontFile::Head>(file);
    if (head.magic != FontFile::kMagic) throw std::runtime_error("isn't a font file of this game");
    std::streamoff start = sizeof head + std::streamoff{head.glyph_count} * sizeof(FontFile::Glyph);
    pictures_->all.reserve(std::min(head.glyph_count, 0xffffu));  // the count may be corrupted
    for (std::uint32_t i = 0; i < head.glyph_count; ++i) {
        const auto glyph = read_record<FontFile::Glyph>(file);
        glyphs_[glyph.character] = {{glyph.left, glyph.top},
                                    {glyph.width, glyph.height},
                                    static_cast<float>(glyph.advance) / FontFile::kAdvanceUnit,
                                    i};
        Pictures::Picture& picture = pictures_->all.emplace_back(start);
        if (glyph.width == 0) continue;
        picture.width = glyph.width + 2 * kMarginPixels;
        picture.height = glyph.height + 2 * kMarginPixels;
        if (picture.width > kAtlasWidth) throw std::runtime_error("has a glyph that is too wide");
        start += std::streamoff{picture.width} * picture.height;
        pictures_->row_height = std::max(pictures_->row_height, picture.height);
    }
    if (file.seekg(0, std::ios::end).tellg() != start) {
        throw std::runtime_error("doesn't have the size that its header requires");
    }
    atlas_ = std::make_shared<Texture>(
        kAtlasWidth, std::max(pictures_->height_for_all(), 1),
        [pictures = pictures_](bool all_parts) { return pictures->new_parts(all_parts); });
}

Vec2 Font::atlas_position(const Glyph& glyph) const {
    const Pictures::Picture& picture = pictures_->add_to_atlas(glyph.index);
    return Vec2(picture.x, picture.y) + kMargin;
}

std::shared_ptr<Font> Font::load(const Resources& resources, std::string_view name) {
    const std::string path = "fonts/" + std::string(name) + ".font";
    const std::filesystem::path file = resources.find(path);
    try {
        if (file.empty()) throw std::runtime_error("is missing");
        return std::make_shared<Font>(file);
    } catch (const std::runtime_error& error) {
        log_once(path + " " + error.what());
    }
    std::shared_ptr<Font> none(new Font);
    none->atlas_ = std::make_shared<Texture>(Image(1, 1));
    return none;
}

float Font::width(std::string_view text, float size) const {
    float width = 0;
    while (!text.empty()) {
        if (const Glyph* glyph = find(next_character(text))) width += glyph->advance;
    }
    return width * size / kLineHeight;
}

const std::shared_ptr<Material>& Font::material(const TextInk& ink) {
    for (const auto& [style, material] : materials_) {
        if (style == ink) return material;
    }
    auto material = std::make_shared<Material>("text");
    Parameters& set = material->parameters;
    const auto dilation = [](float size) { return size * kLineHeight / kMargin; };
    material->set_texture(atlas_);
    set.set("_GradientScale", kGradient);
    set.set("_FaceDilate", dilation(ink.weight));
    set.set("_OutlineWidth", dilation(ink.outline));
    set.set("_OutlineColor", ink.outline_colour);
    set.set("_UnderlayOffset", Vec4(ink.shadow * kLineHeight, 0, 0));
    set.set("_UnderlayDilate", dilation(ink.weight + ink.outline));
    set.set("_UnderlaySoftness", ink.softness);
    set.set("_UnderlayColor", ink.shadow_colour);
    return materials_.emplace_back(ink, std::move(material)).second;
}

}  // namespace rt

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
T take(std::ifstream& file) {
    T record;
    if (!file.read(reinterpret_cast<char*>(&record), sizeof record))
        throw std::runtime_error("ends too early");
    return record;
}

constexpr int kMarginDots = static_cast<int>(Font::kMargin), kAtlasWidth = 2048;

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
    std::size_t told = 0;               ///< how many entries of `placed` the texture already has
    int shelf = 0;  ///< height of a row in the atlas, which is the height of the tallest image
    int pen_x = 0, pen_y = 0;

    int height_for_all() const {
        int x = 0, shelves = 1;
        for (const Picture& picture : all) {
            if (x + picture.width > kAtlasWidth) x = 0, ++shelves;
            x += picture.width;
        }
        return shelves * shelf;
    }
    const Picture& put(std::uint32_t number) {
        Picture& picture = all[number];
        if (picture.x >= 0) return picture;
        if (pen_x + picture.width > kAtlasWidth) pen_x = 0, pen_y += shelf;
        picture.x = pen_x, picture.y = pen_y;
        pen_x += picture.width;
        placed.push_back(number);
        return picture;
    }
    std::vector<OpacityPart> news(bool again) {
        std::vector<OpacityPart> parts;
        for (std::size_t i = again ? 0 : told; i < placed.size(); ++i) {
            const Picture& from = all[placed[i]];
            OpacityPart& part = parts.emplace_back(from.x, from.y, from.width, from.height);
            part.opacity.resize(static_cast<std::size_t>(from.width) * from.height);
            file.clear();
            file.seekg(from.start);
            file.read(reinterpret_cast<char*>(part.opacity.data()), std::ssize(part.opacity));
        }
        told = placed.size();
        return parts;
    }
};

Font::Font(const std::filesystem::path& path) : pictures_(std::make_shared<Pictures>()) {
    std::ifstream& file = pictures_->file;
    file.open(path, std::ios::binary);
    const auto head = take<FontFile::Head>(file);
    if (head.mark != FontFile::kMark) throw std::runtime_error("isn't a font file of this game");
    std::streamoff start = sizeof head + std::streamoff{head.glyphs} * sizeof(FontFile::Glyph);
    pictures_->all.reserve(std::min(head.glyphs, 0xffffu));  // the count may be corrupted
    for (std::uint32_t i = 0; i < head.glyphs; ++i) {
        const auto glyph = take<FontFile::Glyph>(file);
        glyphs_[glyph.character] = {{glyph.left, glyph.top},
                                    {glyph.width, glyph.height},
                                    static_cast<float>(glyph.advance) / FontFile::kAdvanceUnit,
                                    i};
        Pictures::Picture& picture = pictures_->all.emplace_back(start);
        if (glyph.width == 0) continue;
        picture.width = glyph.width + 2 * kMarginDots;
        picture.height = glyph.height + 2 * kMarginDots;
        if (picture.width > kAtlasWidth) throw std::runtime_error("has a glyph that is too wide");
        start += std::streamoff{picture.width} * picture.height;
        pictures_->shelf = std::max(pictures_->shelf, picture.height);
    }
    if (file.seekg(0, std::ios::end).tellg() != start) {
        throw std::runtime_error("doesn't have the size that its header requires");
    }
    atlas_ = std::make_shared<Texture>(
        kAtlasWidth, std::max(pictures_->height_for_all(), 1),
        [pictures = pictures_](bool again) { return pictures->news(again); });
}

Vec2 Font::place(const Glyph& glyph) const {
    const Pictures::Picture& picture = pictures_->put(glyph.number);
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
    return width * size / kLine;
}

const std::shared_ptr<Material>& Font::material(const TextInk& ink) {
    for (const auto& [known, material] : materials_) {
        if (known == ink) return material;
    }
    auto material = std::make_shared<Material>("text");
    Parameters& set = material->parameters;
    const auto grown = [](float share) { return share * kLine / kMargin; };
    material->set_texture(atlas_);
    set.set("_GradientScale", kGradient);
    set.set("_FaceDilate", grown(ink.weight));
    set.set("_OutlineWidth", grown(ink.outline));
    set.set("_OutlineColor", ink.outline_colour);
    set.set("_UnderlayOffset", Vec4(ink.shadow * kLine, 0, 0));
    set.set("_UnderlayDilate", grown(ink.weight + ink.outline));
    set.set("_UnderlaySoftness", ink.softness);
    set.set("_UnderlayColor", ink.shadow_colour);
    return materials_.emplace_back(ink, std::move(material)).second;
}

}  // namespace rt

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

/// The next plain record of a file.
template <class T>
T take(std::ifstream& file) {
    T record;
    if (!file.read(reinterpret_cast<char*>(&record), sizeof record))
        throw std::runtime_error("ends too early");
    return record;
}

bool inside(const FontFile::Glyph& glyph, const FontFile::Head& head) {
    return glyph.x + glyph.width <= head.width && glyph.y + glyph.height <= head.height;
}

}  // namespace

Font::Font(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    const auto head = take<FontFile::Head>(file);
    if (head.mark != FontFile::kMark) throw std::runtime_error("is no font of this game");
    for (std::uint32_t i = 0; i < head.glyphs; ++i) {
        const auto glyph = take<FontFile::Glyph>(file);
        if (!inside(glyph, head)) throw std::runtime_error("has a glyph outside its picture");
        glyphs_[glyph.character] = {{glyph.left, glyph.top},
                                    {glyph.width, glyph.height},
                                    static_cast<float>(glyph.advance) / FontFile::kAdvanceUnit,
                                    {glyph.x, glyph.y}};
    }
    const std::streamoff start = file.tellg();
    const std::streamoff size = std::streamoff{head.width} * head.height;
    if (file.seekg(0, std::ios::end).tellg() != start + size) {
        throw std::runtime_error("has a picture of another size than it says");
    }
    atlas_ = std::make_shared<Texture>(
        head.width, head.height, [=](int first, std::span<std::uint8_t> rows) {
            std::ifstream picture(path, std::ios::binary);
            picture.seekg(start + std::streamoff{first} * head.width);
            picture.read(reinterpret_cast<char*>(rows.data()), std::ssize(rows));
        });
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

#include "runtime/text/font.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <string>

#include "runtime/files/files.h"
#include "runtime/log.h"
#include "runtime/material.h"
#include "runtime/resources.h"
#include "runtime/text/font_file.h"
#include "runtime/text/utf8.h"
#include "runtime/texture.h"

namespace rt {
namespace {

/// Takes a plain record off the front of a file.
template <class T>
T take(std::span<const std::byte>& file) {
    if (file.size() < sizeof(T)) throw std::runtime_error("ends too early");
    T record;
    std::memcpy(&record, file.data(), sizeof record);
    file = file.subspan(sizeof record);
    return record;
}

bool inside(const FontFile::Glyph& glyph, const FontFile::Head& head) {
    return glyph.x + glyph.width <= head.width && glyph.y + glyph.height <= head.height;
}

}  // namespace

Font::Font(const PictureFile& read) {
    const std::vector<std::byte> all = read();
    std::span<const std::byte> file = all;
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
    if (file.size() != static_cast<std::size_t>(head.width) * head.height) {
        throw std::runtime_error("has a picture of another size than it says");
    }
    atlas_ = std::make_shared<Texture>(head.width, head.height, [head, read] {
        const std::vector<std::byte> all = read();
        const std::size_t size = static_cast<std::size_t>(head.width) * head.height;
        Mask mask{head.width, head.height, std::vector<std::uint8_t>(size)};
        if (all.size() >= size) std::memcpy(mask.opacity.data(), &*(all.end() - size), size);
        return mask;
    });
}

std::shared_ptr<Font> Font::load(const Resources& resources, std::string_view name) {
    const std::string path = "fonts/" + std::string(name) + ".font";
    const std::filesystem::path file = resources.find(path);
    try {
        if (file.empty()) throw std::runtime_error("is missing");
        return std::make_shared<Font>([file] { return read_file(file).bytes; });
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

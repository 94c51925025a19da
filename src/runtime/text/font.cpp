#include "runtime/text/font.h"

#include <cstring>
#include <stdexcept>
#include <string>
#include <vector>

#include "runtime/resources.h"
#include "runtime/text/font_file.h"
#include "runtime/texture.h"

namespace rt {
namespace {

constexpr std::uint32_t kLargestSide = 8192;

/// Takes values off a file that may end anywhere.
class Reader {
  public:
    explicit Reader(std::span<const std::byte> bytes) : rest_(bytes) {}

    std::span<const std::byte> take(std::size_t count) {
        if (count > rest_.size()) throw std::runtime_error("the file is too short");
        const auto taken = rest_.first(count);
        rest_ = rest_.subspan(count);
        return taken;
    }
    template <class T>
    T take() {
        T value;
        std::memcpy(&value, take(sizeof value).data(), sizeof value);
        return value;
    }

  private:
    std::span<const std::byte> rest_;
};

Image distances(std::span<const std::byte> bytes, int width, int height) {
    Image image(width, height);
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        image.pixels[i] = {255, 255, 255, std::to_integer<std::uint8_t>(bytes[i])};
    }
    return image;
}

}  // namespace

std::shared_ptr<Font> Font::load(const Resources& resources, std::string_view name) {
    const std::string path = "fonts/" + std::string(name);
    const std::vector<std::byte> bytes = resources.bytes(path, ".font");
    try {
        Reader file(bytes);
        const auto header = file.take<font_file::Header>();
        if (header.mark != font_file::kMark) throw std::runtime_error("this is no font");
        if (header.width > kLargestSide || header.height > kLargestSide)
            throw std::runtime_error("the atlas is too large");

        auto font = std::make_shared<Font>();
        font->size_ = header.size;
        font->spread_ = header.spread;
        for (std::uint32_t i = 0; i < header.glyphs; ++i) {
            const auto glyph = file.take<font_file::Glyph>();
            font->glyphs_[glyph.character] = {
                {glyph.bearing_x, glyph.bearing_y},
                Vec2(glyph.width, glyph.height) / header.size,
                glyph.advance,
                {static_cast<float>(glyph.x), static_cast<float>(glyph.y),
                 static_cast<float>(glyph.width), static_cast<float>(glyph.height)}};
        }
        const int width = static_cast<int>(header.width), height = static_cast<int>(header.height);
        const auto pixels = file.take(static_cast<std::size_t>(width) * height);
        font->atlas_ = std::make_shared<Texture>(distances(pixels, width, height));
        return font;
    } catch (const std::exception& error) {
        throw std::runtime_error(path + ".font: " + error.what());
    }
}

const Glyph* Font::find(char32_t character) const {
    const auto found = glyphs_.find(character);
    return found == glyphs_.end() ? nullptr : &found->second;
}

float Font::width(std::string_view text) const {
    float width = 0;
    while (!text.empty()) {
        if (const Glyph* glyph = find(next_character(text))) width += glyph->advance;
    }
    return width;
}

char32_t next_character(std::string_view& text) {
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byte(0);
    const std::size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : 4;
    char32_t character = length == 1 ? first : first & (0xff >> (length + 1));
    bool sound = first < 0x80 || (first >= 0xc2 && first < 0xf5 && text.size() >= length);
    for (std::size_t i = 1; sound && i < length; ++i) {
        sound = byte(i) >> 6 == 2;
        character = character << 6 | (byte(i) & 0x3f);
    }
    text.remove_prefix(sound ? length : 1);
    return sound ? character : 0xfffd;
}

}  // namespace rt

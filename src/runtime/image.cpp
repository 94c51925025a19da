#include "runtime/image.h"

#include <png.h>

#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>

#include "runtime/files/files.h"

namespace rt {
namespace {

constexpr std::uint32_t kLargestSide = 16384;

/// Ends a `png_image` whatever way the function is left.
struct Png {
    png_image image{};
    Png() { image.version = PNG_IMAGE_VERSION; }
    ~Png() { png_image_free(&image); }
    /// Reads the head of a picture.
    explicit Png(std::span<const std::byte> bytes) : Png() {
        if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) {
            throw std::runtime_error(std::string("no readable PNG picture: ") + image.message);
        }
        if (image.width > kLargestSide || image.height > kLargestSide) {
            throw std::runtime_error("PNG picture too large");
        }
    }
    Png(const Png&) = delete;
    Png& operator=(const Png&) = delete;
};

}  // namespace

/// It stands in the first bytes, so that is all that has to be there.
std::pair<int, int> size_of_png(std::span<const std::byte> bytes) {
    constexpr std::string_view kStart{"\x89PNG\r\n\x1a\n\0\0\0\rIHDR", 16};
    constexpr std::size_t kHead = kStart.size() + 8;
    if (bytes.size() < kHead || std::memcmp(bytes.data(), kStart.data(), kStart.size()) != 0)
        throw std::runtime_error("no readable PNG picture");
    const auto number = [&](std::size_t at) {
        std::uint32_t value = 0;
        for (std::size_t i = 0; i < 4; ++i)
            value = value << 8 | std::to_integer<std::uint32_t>(bytes[at + i]);
        if (value == 0 || value > kLargestSide) throw std::runtime_error("PNG picture too large");
        return static_cast<int>(value);
    };
    return {number(kStart.size()), number(kStart.size() + 4)};
}

std::span<const std::byte> half_of_png(std::span<const std::byte> bytes) {
    constexpr std::size_t kHead = 33, kName = 4, kContent = 8;  // it follows the picture's head
    if (bytes.size() < kHead + kContent) return {};
    const std::span<const std::byte> chunk = bytes.subspan(kHead);
    std::size_t length = 0;
    for (std::size_t i = 0; i < kName; ++i)
        length = length << 8 | std::to_integer<unsigned>(chunk[i]);
    if (std::memcmp(&chunk[kName], kHalfChunk, 4) != 0 || length > chunk.size() - kContent)
        return {};
    return chunk.subspan(kContent, length);
}

Image decode_png(std::span<const std::byte> bytes) {
    Png png(bytes);
    png.image.format = PNG_FORMAT_RGBA;
    Image image(static_cast<int>(png.image.width), static_cast<int>(png.image.height));
    if (!png_image_finish_read(&png.image, nullptr, image.pixels.data(), 0, nullptr)) {
        throw std::runtime_error(std::string("damaged PNG picture: ") + png.image.message);
    }
    return image;
}

std::vector<std::byte> encode_png(const Image& image) {
    Png png;
    png.image.width = static_cast<png_uint_32>(image.width);
    png.image.height = static_cast<png_uint_32>(image.height);
    png.image.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png.image);
    std::vector<std::byte> bytes(size);
    if (!png_image_write_to_memory(&png.image, bytes.data(), &size, 0, image.pixels.data(), 0,
                                   nullptr)) {
        throw std::runtime_error(std::string("cannot write PNG picture: ") + png.image.message);
    }
    bytes.resize(size);
    return bytes;
}

Image read_png(const std::filesystem::path& file) {
    const FileContent content = read_file(file);
    if (!content) throw std::runtime_error(file.string() + ": cannot be read");
    try {
        return decode_png(content.bytes);
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
}

void write_png(const std::filesystem::path& file, const Image& image) {
    if (!write_file(file, encode_png(image))) {
        throw std::runtime_error(file.string() + ": cannot be written");
    }
}

}  // namespace rt

#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <utility>
#include <vector>

namespace rt {

struct Rgba8 {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;
    friend constexpr bool operator==(const Rgba8&, const Rgba8&) = default;
};

/// A picture in memory, top row first, colours not multiplied by their opacity.
struct Image {
    int width = 0;
    int height = 0;
    std::vector<Rgba8> pixels;

    Image() = default;
    Image(int width, int height, Rgba8 fill = {})
        : width(width), height(height), pixels(static_cast<std::size_t>(width) * height, fill) {}

    Rgba8& at(int x, int y) { return pixels[static_cast<std::size_t>(y) * width + x]; }
    const Rgba8& at(int x, int y) const { return pixels[static_cast<std::size_t>(y) * width + x]; }
};

/// Width and height of a PNG picture, without reading it all. Throws as `decode_png` does.
std::pair<int, int> size_of_png(std::span<const std::byte> bytes);
/// A PNG picture may hold a copy of half its width and height in a chunk of this name, itself a
/// PNG.
inline constexpr const char* kHalfChunk = "haLF";
/// The copy of half the size in a PNG picture; empty when there is none.
std::span<const std::byte> half_of_png(std::span<const std::byte> bytes);
/// How many bytes of the file, from its start, are needed for the copy of half the size. `head` is
/// the first 64 bytes of the file. 0 when there is no copy.
std::size_t end_of_half(std::span<const std::byte> head);
/// Reads a PNG picture of any colour type. Throws std::runtime_error when the bytes are no PNG
/// picture or a damaged one.
Image decode_png(std::span<const std::byte> bytes);
std::vector<std::byte> encode_png(const Image& image);

/// Reads a PNG picture row by row, from the top. Only for pictures as the tool `bake` makes them;
/// `decode_png` reads any. Throws as `decode_png` does.
class PngRows {
  public:
    /// None when the picture is of another kind, which only `decode_png` reads.
    static std::unique_ptr<PngRows> open(std::span<const std::byte> bytes, bool blue_first);
    ~PngRows();
    int width() const;
    int height() const;
    void next(Rgba8* row);

  private:
    struct Inside;
    explicit PngRows(std::unique_ptr<Inside> inside);
    std::unique_ptr<Inside> inside_;
};

/// Read and write PNG files. Both throw std::runtime_error that names the file.
Image read_png(const std::filesystem::path& file);
void write_png(const std::filesystem::path& file, const Image& image);

}  // namespace rt

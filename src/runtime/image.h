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

/// An image in memory, top row first. Its colours are not multiplied by their opacity.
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

/// Returns the width and height of a PNG image without decoding it. Throws the same errors as
/// `decode_png`.
std::pair<int, int> png_size(std::span<const std::byte> bytes);
/// Name of the chunk in which a PNG file can contain a copy of itself at half the width and height.
/// The copy is also in PNG format.
inline constexpr const char* kHalfSizeChunkName = "haLF";
/// Returns the half-size copy in a PNG file, or an empty span if there is none.
std::span<const std::byte> half_size_png(std::span<const std::byte> bytes);
/// Returns how many bytes from the start of the file have to be read to get the half-size copy, or
/// 0 if there is none. `head` is the first 64 bytes of the file.
std::size_t half_size_png_end(std::span<const std::byte> head);
/// Decodes a PNG image of any colour type. Throws std::runtime_error if the bytes are not a PNG
/// image or are corrupted.
Image decode_png(std::span<const std::byte> bytes);
std::vector<std::byte> encode_png(const Image& image);

/// Decodes a PNG image row by row, from the top. Supports only images in the format written by the
/// tool `bake`; use `decode_png` for others. Throws the same errors as `decode_png`.
class PngRowReader {
  public:
    /// Returns null if the image has a format that only `decode_png` supports.
    static std::unique_ptr<PngRowReader> open(std::span<const std::byte> bytes, bool blue_first);
    ~PngRowReader();
    int width() const;
    int height() const;
    void read_row(Rgba8* row);

  private:
    struct Impl;
    explicit PngRowReader(std::unique_ptr<Impl> impl);
    std::unique_ptr<Impl> impl_;
};

/// Read and write PNG files. Both throw std::runtime_error with the name of the file.
Image read_png(const std::filesystem::path& file);
void write_png(const std::filesystem::path& file, const Image& image);

}  // namespace rt

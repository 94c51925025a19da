#include "runtime/image.h"

#include <png.h>

#include <algorithm>
#include <csetjmp>
#include <cstring>
#include <new>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

#include "runtime/files/files.h"

namespace rt {
namespace {

constexpr std::uint32_t kMaxSide = 16384;

/// Throws std::runtime_error if an image is too large. A file of a few bytes can claim a size that
/// would fill the memory. The game's largest images are below this limit: the tiles of a town, and
/// screenshots from the largest screens.
void check_size(std::uint32_t width, std::uint32_t height) {
    constexpr std::uint32_t kMaxPixels = 1 << 25;
    const bool are_sides_valid = std::min(width, height) > 0 && std::max(width, height) <= kMaxSide;
    if (!are_sides_valid || width * height > kMaxPixels)
        throw std::runtime_error("the PNG picture is too large");
}

/// A `png_image` that is freed by the destructor.
struct Png {
    png_image image{};
    Png() { image.version = PNG_IMAGE_VERSION; }
    ~Png() { png_image_free(&image); }
    /// Reads the header of an image.
    explicit Png(std::span<const std::byte> bytes) : Png() {
        if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) {
            throw std::runtime_error(std::string("not a readable PNG picture: ") + image.message);
        }
        check_size(image.width, image.height);
    }
    Png(const Png&) = delete;
    Png& operator=(const Png&) = delete;
};

/// Reads a number from a PNG file, where the highest byte comes first.
std::uint32_t read_uint32(std::span<const std::byte> bytes, std::size_t at) {
    std::uint32_t value = 0;
    for (std::size_t i = 0; i < 4; ++i)
        value = value << 8 | std::to_integer<std::uint32_t>(bytes[at + i]);
    return value;
}

// A PNG file begins with its signature and the chunk with the image size. The half-size copy is in
// the next chunk: the length of the copy, the name of the chunk, and then the copy itself.
constexpr std::size_t kHalfSizeLengthAt = 33, kHalfSizeNameAt = kHalfSizeLengthAt + 4,
                      kHalfSizePngAt = kHalfSizeNameAt + 4;

}  // namespace

/// The size is in the first 24 bytes, so `bytes` can be just the start of a file.
std::pair<int, int> png_size(std::span<const std::byte> bytes) {
    constexpr std::string_view kStart{"\x89PNG\r\n\x1a\n\0\0\0\rIHDR", 16};
    constexpr std::size_t kHead = kStart.size() + 8;
    if (bytes.size() < kHead || std::memcmp(bytes.data(), kStart.data(), kStart.size()) != 0)
        throw std::runtime_error("not a PNG picture");
    const std::uint32_t width = read_uint32(bytes, kStart.size()),
                        height = read_uint32(bytes, kStart.size() + 4);
    check_size(width, height);
    return {static_cast<int>(width), static_cast<int>(height)};
}

std::size_t half_size_png_end(std::span<const std::byte> head) {
    const bool has_half_size_png = head.size() >= kHalfSizePngAt &&
                                   std::memcmp(&head[kHalfSizeNameAt], kHalfSizeChunkName, 4) == 0;
    return has_half_size_png ? kHalfSizePngAt + read_uint32(head, kHalfSizeLengthAt) : 0;
}

std::span<const std::byte> half_size_png(std::span<const std::byte> bytes) {
    const std::size_t end = half_size_png_end(bytes);
    if (end == 0 || end > bytes.size()) return {};
    return bytes.subspan(kHalfSizePngAt, end - kHalfSizePngAt);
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

struct PngRowReader::Impl {
    std::span<const std::byte> remaining;
    png_structp png = nullptr;
    png_infop info = nullptr;
    std::string error{};

    ~Impl() { png_destroy_read_struct(&png, &info, nullptr); }
    static void read(png_structp png, png_bytep to, std::size_t count) {
        auto& remaining = static_cast<Impl*>(png_get_io_ptr(png))->remaining;
        if (count > remaining.size()) png_error(png, "cut off");
        std::memcpy(to, remaining.data(), count);
        remaining = remaining.subspan(count);
    }
    [[noreturn]] static void fail(png_structp png, png_const_charp why) {
        static_cast<Impl*>(png_get_error_ptr(png))->error = why;
        png_longjmp(png, 1);
    }
    static void warn(png_structp, png_const_charp) {}
};

PngRowReader::PngRowReader(std::unique_ptr<Impl> impl) : impl_(std::move(impl)) {}
PngRowReader::~PngRowReader() = default;

// If an error occurs, libpng jumps back to the `setjmp`. No object may be created or destroyed in
// between.
std::unique_ptr<PngRowReader> PngRowReader::open(std::span<const std::byte> bytes,
                                                 bool blue_first) {
    std::unique_ptr<PngRowReader> rows(new PngRowReader(std::make_unique<Impl>(Impl{bytes})));
    Impl& impl = *rows->impl_;
    impl.png = png_create_read_struct(PNG_LIBPNG_VER_STRING, &impl, Impl::fail, Impl::warn);
    impl.info = impl.png ? png_create_info_struct(impl.png) : nullptr;
    if (!impl.info) throw std::bad_alloc();
    if (setjmp(png_jmpbuf(impl.png)))
        throw std::runtime_error("not a readable PNG picture: " + impl.error);
    png_set_user_limits(impl.png, kMaxSide, kMaxSide);
    png_set_read_fn(impl.png, &impl, Impl::read);
    png_read_info(impl.png, impl.info);
    check_size(png_get_image_width(impl.png, impl.info), png_get_image_height(impl.png, impl.info));
    const int colour_type = png_get_color_type(impl.png, impl.info);
    const bool is_supported =
        png_get_bit_depth(impl.png, impl.info) == 8 &&
        png_get_interlace_type(impl.png, impl.info) == PNG_INTERLACE_NONE &&
        (colour_type == PNG_COLOR_TYPE_RGB || colour_type == PNG_COLOR_TYPE_RGBA) &&
        !png_get_valid(impl.png, impl.info, PNG_INFO_gAMA | PNG_INFO_tRNS);
    if (!is_supported) return nullptr;
    png_set_add_alpha(impl.png, 255, PNG_FILLER_AFTER);
    if (blue_first) png_set_bgr(impl.png);
    png_read_update_info(impl.png, impl.info);
    return rows;
}

int PngRowReader::width() const {
    return static_cast<int>(png_get_image_width(impl_->png, impl_->info));
}
int PngRowReader::height() const {
    return static_cast<int>(png_get_image_height(impl_->png, impl_->info));
}

void PngRowReader::read_row(Rgba8* row) {
    if (setjmp(png_jmpbuf(impl_->png)))
        throw std::runtime_error("damaged PNG picture: " + impl_->error);
    png_read_row(impl_->png, reinterpret_cast<png_bytep>(row), nullptr);
}

std::vector<std::byte> encode_png(const Image& image) {
    Png png;
    png.image.width = static_cast<png_uint_32>(image.width);
    png.image.height = static_cast<png_uint_32>(image.height);
    png.image.format = PNG_FORMAT_RGBA;
    png.image.flags = PNG_IMAGE_FLAG_FAST;  // a screenshot must not hold up the game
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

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

}  // namespace

/// The size is in the first 24 bytes, so `bytes` can be just the start of a file.
std::pair<int, int> size_of_png(std::span<const std::byte> bytes) {
    constexpr std::string_view kStart{"\x89PNG\r\n\x1a\n\0\0\0\rIHDR", 16};
    constexpr std::size_t kHead = kStart.size() + 8;
    if (bytes.size() < kHead || std::memcmp(bytes.data(), kStart.data(), kStart.size()) != 0)
        throw std::runtime_error("not a PNG picture");
    const auto number = [&](std::size_t at) {
        std::uint32_t value = 0;
        for (std::size_t i = 0; i < 4; ++i)
            value = value << 8 | std::to_integer<std::uint32_t>(bytes[at + i]);
        return value;
    };
    const std::uint32_t width = number(kStart.size()), height = number(kStart.size() + 4);
    check_size(width, height);
    return {static_cast<int>(width), static_cast<int>(height)};
}

namespace {
constexpr std::size_t kHalfStart = 41;  // after the PNG header and the chunk's length and name
}

std::size_t end_of_half(std::span<const std::byte> head) {
    if (head.size() < kHalfStart || std::memcmp(&head[kHalfStart - 4], kHalfChunk, 4) != 0)
        return 0;
    std::size_t length = 0;
    for (std::size_t i = kHalfStart - 8; i < kHalfStart - 4; ++i)
        length = length << 8 | std::to_integer<unsigned>(head[i]);
    return kHalfStart + length;
}

std::span<const std::byte> half_of_png(std::span<const std::byte> bytes) {
    const std::size_t end = end_of_half(bytes);
    if (end == 0 || end > bytes.size()) return {};
    return bytes.subspan(kHalfStart, end - kHalfStart);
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

struct PngRows::Impl {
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

PngRows::PngRows(std::unique_ptr<Impl> impl) : impl_(std::move(impl)) {}
PngRows::~PngRows() = default;

// If an error occurs, libpng jumps back to the `setjmp`. No object may be created or destroyed in
// between.
std::unique_ptr<PngRows> PngRows::open(std::span<const std::byte> bytes, bool blue_first) {
    std::unique_ptr<PngRows> rows(new PngRows(std::make_unique<Impl>(Impl{bytes})));
    Impl& in = *rows->impl_;
    in.png = png_create_read_struct(PNG_LIBPNG_VER_STRING, &in, Impl::fail, Impl::warn);
    in.info = in.png ? png_create_info_struct(in.png) : nullptr;
    if (!in.info) throw std::bad_alloc();
    if (setjmp(png_jmpbuf(in.png)))
        throw std::runtime_error("not a readable PNG picture: " + in.error);
    png_set_user_limits(in.png, kMaxSide, kMaxSide);
    png_set_read_fn(in.png, &in, Impl::read);
    png_read_info(in.png, in.info);
    check_size(png_get_image_width(in.png, in.info), png_get_image_height(in.png, in.info));
    const int kind = png_get_color_type(in.png, in.info);
    const bool is_supported = png_get_bit_depth(in.png, in.info) == 8 &&
                              png_get_interlace_type(in.png, in.info) == PNG_INTERLACE_NONE &&
                              (kind == PNG_COLOR_TYPE_RGB || kind == PNG_COLOR_TYPE_RGBA) &&
                              !png_get_valid(in.png, in.info, PNG_INFO_gAMA | PNG_INFO_tRNS);
    if (!is_supported) return nullptr;
    png_set_add_alpha(in.png, 255, PNG_FILLER_AFTER);
    if (blue_first) png_set_bgr(in.png);
    png_read_update_info(in.png, in.info);
    return rows;
}

int PngRows::width() const {
    return static_cast<int>(png_get_image_width(impl_->png, impl_->info));
}
int PngRows::height() const {
    return static_cast<int>(png_get_image_height(impl_->png, impl_->info));
}

void PngRows::next(Rgba8* row) {
    if (setjmp(png_jmpbuf(impl_->png)))
        throw std::runtime_error("damaged PNG picture: " + impl_->error);
    png_read_row(impl_->png, reinterpret_cast<png_bytep>(row), nullptr);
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

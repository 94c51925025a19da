#include "runtime/texture.h"

#include <algorithm>
#include <future>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "runtime/beside.h"
#include "runtime/graphics/gl.h"
#include "runtime/graphics/picture_reader.h"
#include "runtime/log.h"

namespace rt {

struct Texture::Memory {
    Image waiting;       ///< the image, until it is first drawn
    PictureFile file{};  ///< or the file that contains the image
    /// The rectangles of the file's image from which the texture is assembled, sorted by upper
    /// edge. Empty if the texture shows the whole image.
    std::vector<PicturePiece> pieces{};
    std::future<ReadPicture> ahead{};  ///< result of reading the file in the background
    OpacityParts parts{};              ///< source of an opacity-only texture
    int rows = 0;                      ///< number of rows in graphics memory, from the top
    gl::Name texture{};
    gl::Name framebuffer{};
    gl::Name deep_framebuffer{};  ///< like `framebuffer`, but with a depth buffer
    gl::Name depth{};
    bool copies = false;   ///< whether the texture has mipmaps
    bool shrinks = false;  ///< whether the software renderer currently uses the mipmaps
    bool half = false;     ///< whether graphics memory contains the half-size copy
    Opacity opacity{};     ///< only for images from a file
    unsigned number = 0;   ///< see `gl::number_of`
};

namespace {

/// `fine_pictures`: the last value passed to `gl::want_fine_pictures`. `may_refine`: whether a
/// half-size image may still be reloaded at full size in this frame. `blue_first`: see
/// `colour_order`. `painting`: whether the first frame has begun.
bool fine_pictures = true, may_refine = true, blue_first = false, painting = false;
bool in_turn = false;  ///< see `read_in_turn`

/// Whether an image is read at full size. Some small graphics chips only support textures of up to
/// 4096 pixels per side, and the tiles of a large town exceed that.
bool reads_fine(int width, int height) {
    static const GLint longest = [] {
        GLint side = 0;
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &side);
        return side;
    }();
    return fine_pictures && std::max(width, height) <= longest;
}

Image read_picture(const PictureFile& file, int width, int height) {
    try {
        return decode_png(file(kToEnd));
    } catch (const std::runtime_error& error) {
        log(error.what());
        return {width, height};
    }
}

/// Returns the order of colour channels in graphics memory. Software rendering is much faster if
/// blue comes first.
GLenum colour_order() {
    static const bool blue_first =
        !gl::has_chip() && epoxy_has_gl_extension("GL_EXT_texture_format_BGRA8888");
    return blue_first ? GL_BGRA_EXT : GL_RGBA;
}

/// Converts a part of an image to the format used in graphics memory: bottom row first, colours
/// multiplied by their opacity.
std::vector<Rgba8> packed(const Image& image, int left, int top, int width, int height) {
    std::vector<Rgba8> rows(static_cast<std::size_t>(width) * height);
    Rgba8* to = rows.data();
    for (int y = top + height - 1; y >= top; --y) {
        Rgba8* const end = std::copy_n(&image.at(left, y), width, to);
        for (; to != end; ++to) {
            thin(*to);
            if (blue_first) std::swap(to->r, to->b);
        }
    }
    return rows;
}

/// Converts rows from the format used in graphics memory to an image.
Image unpacked(const std::vector<Rgba8>& rows, int width, int height) {
    Image image(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Rgba8 pixel = rows[static_cast<std::size_t>(height - 1 - y) * width + x];
            const auto whole = [&](std::uint8_t part) {
                return static_cast<std::uint8_t>(
                    std::min(255, (part * 255 + pixel.a / 2) / pixel.a));
            };
            if (pixel.a != 0 && pixel.a != 255) {
                pixel = {whole(pixel.r), whole(pixel.g), whole(pixel.b), pixel.a};
            }
            image.at(x, y) = pixel;
        }
    }
    return image;
}

void make_copies(Texture::Memory& memory) {
    glGenerateMipmap(GL_TEXTURE_2D);
    memory.copies = true;
}

void apply(const Texture& texture) {
    Texture::Memory& memory = texture.memory();
    const GLint filter = texture.filter() == Filter::nearest ? GL_NEAREST : GL_LINEAR;
    const bool smooth = texture.filter() == Filter::smooth;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    smooth ? GL_LINEAR_MIPMAP_NEAREST : filter);
    if (smooth) {
        if (gl::has_chip()) make_copies(memory);
        // Anisotropic filtering keeps an image that is squeezed in one direction sharp in the
        // other.
        static const bool both_ways =
            gl::has_chip() && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic");
        if (both_ways) glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, 4);
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

/// Number of rows that are converted and uploaded at a time. They have to fit into the processor's
/// cache.
constexpr int kRows = 32;

/// Allocates graphics memory for an image without setting its content.
void make_room(int width, int height) {
    const GLenum order = colour_order();
    glTexImage2D(GL_TEXTURE_2D, 0, order == GL_RGBA ? GL_RGBA8 : static_cast<GLint>(order), width,
                 height, 0, order, GL_UNSIGNED_BYTE, nullptr);
}

void send(const Image& image) {
    const int width = image.width, height = image.height;
    make_room(width, height);
    for (int y = 0; y < height; y += kRows) {
        const int count = std::min(kRows, height - y);
        const auto rows = packed(image, 0, height - y - count, width, count);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, y, width, count, colour_order(), GL_UNSIGNED_BYTE,
                        rows.data());
    }
}

/// Uploads an image to graphics memory while decoding it, so that main memory never contains the
/// whole image.
Opacity send(PngRows& picture) {
    const int width = picture.width(), height = picture.height();
    make_room(width, height);
    const auto rows =
        std::make_unique_for_overwrite<Rgba8[]>(static_cast<std::size_t>(width) * kRows);
    Opacity opacity(width);
    for (int left = height; left > 0;) {
        const int count = std::min(kRows, left);
        left -= count;
        read_rows(picture, count, rows.get(), opacity);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, left, width, count, colour_order(), GL_UNSIGNED_BYTE,
                        rows.get());
    }
    return opacity;
}

bool send(Texture::Memory& memory, ReadPicture read) {
    if (!read.rows || read.blue_first != blue_first) return false;
    make_room(read.width, read.height);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, read.width, read.height, colour_order(),
                    GL_UNSIGNED_BYTE, read.rows.get());
    memory.half = read.half, memory.opacity = std::move(read.opacity);
    return true;
}

/// Uploads a texture's image from its file to graphics memory. A corrupted image becomes
/// transparent.
void send(Texture::Memory& memory, int width, int height) {
    if (memory.ahead.valid() && send(memory, memory.ahead.get())) return;
    try {
        const PngBytes png(memory.file, reads_fine(width, height));
        if (!memory.pieces.empty()) {
            const Wanted wanted{width, height, memory.pieces};
            if (send(memory, read_whole(png, wanted, blue_first))) return;
            memory.half = false;
            return send(joined(decode_png(memory.file(kToEnd)), wanted));
        }
        memory.half = png.half;
        if (const auto rows = PngRows::open(png.wanted(), blue_first)) {
            memory.opacity = send(*rows);
            return;
        }
        const Image picture = decode_png(png.wanted());
        memory.opacity = {};
        memory.opacity.whole =
            std::ranges::all_of(picture.pixels, [](Rgba8 p) { return p.a == 255; });
        send(picture);
    } catch (const std::runtime_error& error) {
        log(error.what());
        memory.half = false;
        memory.opacity = {};
        send(Image(width, height));
    }
}

/// Allocates graphics memory for the first rows of an opacity-only texture and clears them.
void make_rows(int width, int rows) {
    const std::vector<std::uint8_t> nothing(static_cast<std::size_t>(width) * rows);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, width, rows, 0, GL_RED, GL_UNSIGNED_BYTE, nothing.data());
    for (const GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
        glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
    }
}

/// Uploads the parts that were added to an opacity-only texture, or all parts if `fresh`.
void take_parts(const Texture& texture, bool fresh) {
    // Not a power of two, because the software renderer would compile separate code for textures
    // whose width and height are powers of two.
    constexpr int kStep = 192;
    Texture::Memory& memory = texture.memory();
    std::vector<OpacityPart> parts = memory.parts(fresh);
    int needed = 1;
    for (const OpacityPart& part : parts) needed = std::max(needed, part.y + part.height);
    if (parts.empty() && !fresh) return;
    glBindTexture(GL_TEXTURE_2D, memory.texture.get());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (fresh || needed > memory.rows) {
        if (!fresh) parts = memory.parts(true);
        memory.rows = std::min((needed + kStep - 1) / kStep * kStep, texture.height());
        make_rows(texture.width(), memory.rows);
    }
    for (OpacityPart& part : parts) {
        const int width = part.width, height = std::min(part.height, memory.rows - part.y);
        auto row = [&](int y) { return part.opacity.begin() + y * width; };
        for (int low = 0, high = height - 1; low < high; ++low, --high) {  // bottom row first
            std::swap_ranges(row(low), row(low + 1), row(high));
        }
        glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, memory.rows - part.y - height, width, height,
                        GL_RED, GL_UNSIGNED_BYTE, part.opacity.data());
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
}

}  // namespace

Texture::Texture(Image image, Filter filter)
    : width_(image.width),
      height_(image.height),
      filter_(filter),
      memory_(new Memory{std::move(image)}) {}

Texture::Texture(Mask mask, Filter filter)
    : Texture(mask.width, mask.height, [mask](bool again) {
          std::vector<OpacityPart> all;
          if (again) all.emplace_back(0, 0, mask.width, mask.height, mask.opacity);
          return all;
      }) {
    filter_ = filter;
}

Texture::Texture(int width, int height, OpacityParts parts)
    : Texture(std::pair(width, height), Filter::linear) {
    memory_->parts = std::move(parts);
}

Texture::Texture(std::pair<int, int> size, Filter filter)
    : width_(size.first), height_(size.second), filter_(filter), memory_(new Memory) {}

Texture::Texture(PictureFile file, Filter filter) : Texture(size_of_png(file(kHead)), filter) {
    memory_->file = std::move(file);
}

Texture::Texture(PictureFile file, int width, int height, std::vector<PicturePiece> pieces)
    : Texture(std::pair(width, height), Filter::linear) {
    std::ranges::sort(pieces, {}, &PicturePiece::y);
    memory_->file = std::move(file);
    memory_->pieces = std::move(pieces);
}

Texture::~Texture() = default;

void Texture::read_in_turn() { in_turn = true; }

void Texture::read_ahead() {
    if (in_turn || !painting || !memory_->file || memory_->texture || memory_->ahead.valid())
        return;
    const auto png = std::make_shared<const PngBytes>(memory_->file, reads_fine(width_, height_));
    memory_->ahead = beside([png, wanted = Wanted{width_, height_, memory_->pieces},
                             blue = blue_first] { return read_beside(*png, wanted, blue); });
}

bool Texture::let_go() {
    if (!memory_->file || !memory_->texture) return false;
    memory_->framebuffer.reset();
    memory_->texture.reset();
    return true;
}

bool Texture::is_halved() const { return memory_->half; }

std::shared_ptr<Texture> Texture::target(int width, int height, Filter filter) {
    return std::make_shared<Texture>(Image(width, height), filter);
}

void Texture::set_filter(Filter filter) {
    filter_ = filter;
    if (memory_->texture) {
        glBindTexture(GL_TEXTURE_2D, memory_->texture.get());
        apply(*this);
    }
}

Image Texture::read() const {
    if (memory_->file) {
        const Image whole = read_picture(memory_->file, width_, height_);
        if (memory_->pieces.empty()) return whole;
        return joined(whole, {width_, height_, memory_->pieces});
    }
    if (!memory_->texture) return memory_->waiting;
    GLint before = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(*this, false));
    std::vector<Rgba8> rows(static_cast<std::size_t>(width_) * height_);
    glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(before));
    return unpacked(rows, width_, height_);
}

namespace gl {

void want_fine_pictures(bool fine) {
    fine_pictures = fine || has_chip();
    blue_first = colour_order() == GL_BGRA_EXT;
}
void begin_frame() { may_refine = painting = true; }

GLuint name_of(const Texture& texture) {
    Texture::Memory& memory = texture.memory();
    const bool refine = memory.half && reads_fine(texture.width(), texture.height()) &&
                        std::exchange(may_refine, false);
    if (memory.texture && !refine) {
        if (memory.parts) take_parts(texture, false);
        return memory.texture.get();
    }
    static unsigned pictures = 0;
    memory.number = ++pictures;
    memory.texture = Name(Kind::texture);
    memory.copies = memory.shrinks = false;
    glBindTexture(GL_TEXTURE_2D, memory.texture.get());
    if (memory.parts) {
        take_parts(texture, true);
    } else if (memory.file) {
        send(memory, texture.width(), texture.height());
    } else {
        send(memory.waiting);
    }
    apply(texture);
    memory.waiting = {};
    return memory.texture.get();
}

unsigned number_of(const Texture& texture) { return texture.memory().number; }

void let_shrink(const Texture& texture, bool on) {
    constexpr GLint kAllCopies = 1000;
    Texture::Memory& memory = texture.memory();
    if (texture.filter() != Filter::smooth) return;
    if (std::exchange(memory.shrinks, on) != on) {
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, on ? kAllCopies : 0);
    }
    if (on && !memory.copies) make_copies(memory);
}

Vec4 kept_rows(const Texture& texture) {
    const int rows = texture.memory().rows;
    if (rows == 0) return {1, 1, 0, 0};  // the whole image
    const float share = static_cast<float>(texture.height()) / static_cast<float>(rows);
    return {1, share, 0, 1 - share};
}

bool is_opaque(const Texture& texture) { return texture.memory().opacity.whole; }

Rect shown_part(const Texture& texture, const Rect& within) {
    const auto [width, height] = size_of(texture);
    return texture.memory().opacity.shown_part(within, {width, height});
}

std::pair<int, int> size_of(const Texture& texture) {
    const int share = texture.memory().half ? 2 : 1;
    return {texture.width() / share, texture.height() / share};
}

GLuint framebuffer_of(const Texture& texture, bool with_depth) {
    Texture::Memory& memory = texture.memory();
    const GLuint name = name_of(texture);
    Name& framebuffer = with_depth ? memory.deep_framebuffer : memory.framebuffer;
    if (framebuffer) return framebuffer.get();

    framebuffer = Name(Kind::framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer.get());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name, 0);
    if (!with_depth) return framebuffer.get();

    memory.depth = Name(Kind::renderbuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, memory.depth.get());
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, texture.width(), texture.height());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER,
                              memory.depth.get());
    return framebuffer.get();
}

}  // namespace gl
}  // namespace rt

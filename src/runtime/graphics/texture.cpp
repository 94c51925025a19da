#include "runtime/texture.h"

#include <algorithm>
#include <future>
#include <memory>
#include <semaphore>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "runtime/graphics/gl.h"
#include "runtime/log.h"

namespace rt {

/// Which blocks of a picture show anything, from its upper row on.
struct Opacity {
    static constexpr int kBlock = 16;
    bool whole = false;  ///< no pixel lets anything through
    int columns = 0, rows = 0;
    std::vector<bool> shows{};
    std::vector<std::pair<Rect, Rect>> shown{};  ///< what `shown_part` has found, by area

    Opacity() = default;
    explicit Opacity(int width) : whole(true), columns((width + kBlock - 1) / kBlock) {}

    void take(const Rgba8* row, int width) {
        const std::size_t first = static_cast<std::size_t>(rows++ / kBlock) * columns;
        shows.resize(first + static_cast<std::size_t>(columns));
        for (int block = 0; block < columns; ++block) {
            int all = 255, any = 0;
            for (int x = block * kBlock, end = std::min(x + kBlock, width); x < end; ++x) {
                all &= row[x].a, any |= row[x].a;
            }
            whole &= all == 255;
            if (any) shows[first + static_cast<std::size_t>(block)] = true;
        }
    }
};

/// As graphics memory wants it: bottom row first, colours multiplied by their opacity.
struct ReadPicture {
    int width = 0, height = 0;
    std::unique_ptr<Rgba8[]> rows{};  ///< none when it has to be read in another way
    bool half = false, blue_first = false;
    Opacity opacity{};
};

struct Texture::Memory {
    Image waiting;                     ///< the picture until it is first drawn
    PictureFile file{};                ///< where else it is
    std::future<ReadPicture> ahead{};  ///< it is being read
    OpacityRows rows{};                ///< the same for a picture of opacity only
    gl::Name texture{};
    gl::Name framebuffer{};
    gl::Name deep_framebuffer{};  ///< the same with a depth buffer
    gl::Name depth{};
    bool only_opacity = false;
    bool copies = false;   ///< smaller ones are there
    bool shrinks = false;  ///< they are in use, where software draws
    bool half = false;     ///< graphics memory has the picture at half its size
    Opacity opacity{};     ///< of a picture from a file
};

namespace {

/// What the game asked for, whether this frame may still read a picture anew, `colour_order`, and
/// whether anybody has looked yet.
bool fine_pictures = true, may_refine = true, blue_first = false, painting = false;

constexpr std::size_t kHead = 64, kWhole = std::string::npos;  ///< of a file

Image read_picture(const PictureFile& file, int width, int height) {
    try {
        return decode_png(file(kWhole));
    } catch (const std::runtime_error& error) {
        log(error.what());
        return {width, height};
    }
}

/// Software has a much faster way for pictures whose blue comes first.
GLenum colour_order() {
    static const bool blue_first =
        !gl::has_chip() && epoxy_has_gl_extension("GL_EXT_texture_format_BGRA8888");
    return blue_first ? GL_BGRA_EXT : GL_RGBA;
}

std::uint8_t scaled(int colour, int opacity) {
    return static_cast<std::uint8_t>((colour * opacity + 127) / 255);
}

void thin(Rgba8& pixel) {
    if (pixel.a == 255) return;
    pixel = {scaled(pixel.r, pixel.a), scaled(pixel.g, pixel.a), scaled(pixel.b, pixel.a), pixel.a};
}

/// As graphics memory wants it: bottom row first, colours multiplied by their opacity.
std::vector<Rgba8> packed(const Image& image, int left, int top, int width, int height) {
    std::vector<Rgba8> rows(static_cast<std::size_t>(width) * height);
    Rgba8* to = rows.data();
    for (int y = top + height - 1; y >= top; --y) {
        const Rgba8* pixel = &image.at(left, y);
        for (const Rgba8* end = pixel + width; pixel != end; ++pixel, ++to) {
            const std::uint8_t red = scaled(pixel->r, pixel->a), blue = scaled(pixel->b, pixel->a);
            *to = {blue_first ? blue : red, scaled(pixel->g, pixel->a), blue_first ? red : blue,
                   pixel->a};
        }
    }
    return rows;
}

/// The other way round.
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
        // What is squeezed in one direction stays sharp in the other.
        static const bool both_ways =
            gl::has_chip() && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic");
        if (both_ways) glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, 4);
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

/// A few rows at a time, which stay in the processor's memory meanwhile.
constexpr int kRows = 32;

/// Memory for a picture, whatever may be in it.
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

/// Reads the next rows of a picture.
void read_rows(PngRows& picture, int count, Rgba8* rows, Opacity& opacity) {
    const auto width = static_cast<std::size_t>(picture.width());
    while (count-- > 0) {
        Rgba8* row = rows + width * static_cast<std::size_t>(count);
        picture.next(row);
        opacity.take(row, picture.width());
        std::for_each_n(row, width, thin);
    }
}

/// The same as `send` for a picture that never lies in memory as a whole.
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

/// The bytes of a picture, or of its copy of half the size where that is enough.
struct PngBytes {
    explicit PngBytes(const PictureFile& file) {
        const std::size_t most = fine_pictures ? 0 : end_of_half(file(kHead));
        whole = file(most ? most : kWhole);
        half = most && !half_of_png(whole).empty();
    }
    std::span<const std::byte> wanted() const { return half ? half_of_png(whole) : whole; }

    std::vector<std::byte> whole;
    bool half = false;
};

/// Some at a time; the others wait for their turn.
ReadPicture read_beside(const PngBytes& png, bool blue) {
    constexpr int kAtOnce = 3;
    static std::counting_semaphore<kAtOnce> turns(kAtOnce);
    turns.acquire();
    ReadPicture picture{.half = png.half, .blue_first = blue};
    try {
        if (const auto rows = PngRows::open(png.wanted(), blue)) {
            picture.width = rows->width(), picture.height = rows->height();
            auto pixels = std::make_unique_for_overwrite<Rgba8[]>(
                static_cast<std::size_t>(picture.width) * picture.height);
            picture.opacity = Opacity(picture.width);
            read_rows(*rows, picture.height, pixels.get(), picture.opacity);
            picture.rows = std::move(pixels);
        }
    } catch (const std::exception&) {  // whoever draws it tells what is wrong
    }
    turns.release();
    return picture;
}

/// A damaged picture shows nothing.
void send(Texture::Memory& memory, int width, int height) {
    if (memory.ahead.valid()) {
        ReadPicture read = memory.ahead.get();
        if (read.rows && read.blue_first == blue_first) {
            make_room(read.width, read.height);
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, read.width, read.height, colour_order(),
                            GL_UNSIGNED_BYTE, read.rows.get());
            memory.half = read.half, memory.opacity = std::move(read.opacity);
            return;
        }
    }
    try {
        const PngBytes png(memory.file);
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

void send(int width, int height, const OpacityRows& read) {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, width, height, 0, GL_RED, GL_UNSIGNED_BYTE, nullptr);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    std::vector<std::uint8_t> rows(static_cast<std::size_t>(width) * kRows);
    for (int y = 0; y < height; y += kRows) {
        const int count = std::min(kRows, height - y);
        read(height - y - count, std::span(rows).first(static_cast<std::size_t>(width) * count));
        for (int low = 0, high = count - 1; low < high; ++low, --high) {  // the lowest comes first
            std::swap_ranges(rows.begin() + low * width, rows.begin() + (low + 1) * width,
                             rows.begin() + high * width);
        }
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, y, width, count, GL_RED, GL_UNSIGNED_BYTE,
                        rows.data());
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    for (const GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
        glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
    }
}

}  // namespace

Texture::Texture(Image image, Filter filter)
    : width_(image.width),
      height_(image.height),
      filter_(filter),
      memory_(new Memory{std::move(image)}) {}

Texture::Texture(Mask mask, Filter filter)
    : Texture(mask.width, mask.height, [mask](int first, std::span<std::uint8_t> rows) {
          std::copy_n(mask.opacity.begin() + first * mask.width, rows.size(), rows.begin());
      }) {
    filter_ = filter;
}

Texture::Texture(int width, int height, OpacityRows rows)
    : Texture(std::pair(width, height), Filter::linear) {
    memory_->rows = std::move(rows);
    memory_->only_opacity = true;
}

Texture::Texture(std::pair<int, int> size, Filter filter)
    : width_(size.first), height_(size.second), filter_(filter), memory_(new Memory) {}

Texture::Texture(PictureFile file, Filter filter) : Texture(size_of_png(file(kHead)), filter) {
    memory_->file = std::move(file);
}

Texture::~Texture() = default;

void Texture::read_ahead() {
    if (!painting || !memory_->file || memory_->texture || memory_->ahead.valid()) return;
    memory_->ahead =
        std::async(std::launch::async, read_beside, PngBytes(memory_->file), blue_first);
}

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

void Texture::update(int x, int y, const Image& part) {
    if (memory_->only_opacity) return log_once("a picture of opacity only cannot be changed");
    const int left = std::max(x, 0), right = std::min(x + part.width, width_);
    const int top = std::max(y, 0), bottom = std::min(y + part.height, height_);
    if (left >= right || top >= bottom) return;
    if (memory_->file) {  // from now on it is a picture of its own
        memory_->waiting = read_picture(memory_->file, width_, height_);
        memory_->file = nullptr;
        memory_->texture.reset();
    }
    if (memory_->texture) {
        const auto rows = packed(part, left - x, top - y, right - left, bottom - top);
        glBindTexture(GL_TEXTURE_2D, memory_->texture.get());
        glTexSubImage2D(GL_TEXTURE_2D, 0, left, height_ - bottom, right - left, bottom - top,
                        colour_order(), GL_UNSIGNED_BYTE, rows.data());
        memory_->copies = false;
        if (gl::has_chip() && filter_ == Filter::smooth) make_copies(*memory_);
        return;
    }
    Image& waiting = memory_->waiting;
    for (int row = top; row < bottom; ++row) {
        const Rgba8* from = &part.at(left - x, row - y);
        std::copy(from, from + (right - left), &waiting.at(left, row));
    }
}

Image Texture::read() const {
    if (memory_->file) return read_picture(memory_->file, width_, height_);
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
    const bool refine = memory.half && fine_pictures && std::exchange(may_refine, false);
    if (memory.texture && !refine) return memory.texture.get();
    memory.texture = Name(Kind::texture);
    memory.copies = memory.shrinks = false;
    glBindTexture(GL_TEXTURE_2D, memory.texture.get());
    if (memory.only_opacity) {
        send(texture.width(), texture.height(), memory.rows);
    } else if (memory.file) {
        send(memory, texture.width(), texture.height());
    } else {
        send(memory.waiting);
    }
    apply(texture);
    memory.waiting = {};
    memory.rows = nullptr;
    return memory.texture.get();
}

void let_shrink(const Texture& texture, bool on) {
    constexpr GLint kAllCopies = 1000;
    Texture::Memory& memory = texture.memory();
    if (texture.filter() != Filter::smooth) return;
    if (std::exchange(memory.shrinks, on) != on) {
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, on ? kAllCopies : 0);
    }
    if (on && !memory.copies) make_copies(memory);
}

bool is_opaque(const Texture& texture) { return texture.memory().opacity.whole; }

namespace {

/// `size` is the picture's, in dots.
Rect find_shown_part(const Opacity& opacity, const Rect& within, const Vec2& size) {
    const Vec2 blocks = size / static_cast<float>(Opacity::kBlock);
    const auto block = [](float at, int most) { return std::clamp(static_cast<int>(at), 0, most); };
    const int last_row = (opacity.rows - 1) / Opacity::kBlock;
    const int left = block(within.x * blocks.x, opacity.columns - 1),
              right = block((within.x + within.w) * blocks.x, opacity.columns - 1),
              top = block((1 - within.y - within.h) * blocks.y, last_row),
              bottom = block((1 - within.y) * blocks.y, last_row);
    int low_x = right + 1, high_x = left, low_y = bottom + 1, high_y = top;
    for (int y = top; y <= bottom; ++y) {
        for (int x = left; x <= right; ++x) {
            if (!opacity.shows[static_cast<std::size_t>(y * opacity.columns + x)]) continue;
            low_x = std::min(low_x, x), high_x = std::max(high_x, x + 1);
            low_y = std::min(low_y, y), high_y = std::max(high_y, y + 1);
        }
    }
    if (low_x > high_x) return {within.x, within.y, 0, 0};
    const auto between = [](float at, float from, float size) {
        return std::clamp(at, from, from + size);
    };
    const float x = between(static_cast<float>(low_x) / blocks.x, within.x, within.w),
                y = between(1 - static_cast<float>(high_y) / blocks.y, within.y, within.h);
    return {x, y, between(static_cast<float>(high_x) / blocks.x, within.x, within.w) - x,
            between(1 - static_cast<float>(low_y) / blocks.y, within.y, within.h) - y};
}

}  // namespace

Rect shown_part(const Texture& texture, const Rect& within) {
    Opacity& opacity = texture.memory().opacity;
    if (opacity.shows.empty()) return within;
    auto known = std::ranges::find(opacity.shown, within, &std::pair<Rect, Rect>::first);
    if (known == opacity.shown.end()) {
        const auto [width, height] = size_of(texture);
        const Rect found = find_shown_part(opacity, within, {width, height});
        known = opacity.shown.insert(known, {within, found});
    }
    return known->second;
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

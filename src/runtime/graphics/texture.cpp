#include "runtime/texture.h"

#include <algorithm>
#include <future>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "runtime/graphics/gl.h"
#include "runtime/graphics/picture_reader.h"
#include "runtime/log.h"
#include "runtime/run_async.h"

namespace rt {

struct Texture::Memory {
    Image pending_image;  ///< the image, until it is first drawn
    PngSource file{};     ///< or the file that contains the image
    /// The rectangles of the file's image from which the texture is assembled, sorted by upper
    /// edge. Empty if the texture shows the whole image.
    std::vector<ImagePiece> pieces{};
    std::future<DecodedImage>
        background_result{};    ///< result of reading the file in the background
    OpacityPartSource parts{};  ///< source of an opacity-only texture
    int allocated_height = 0;   ///< number of rows in graphics memory, from the top
    gl::Resource texture{};
    gl::Resource framebuffer{};
    gl::Resource depth_framebuffer{};  ///< like `framebuffer`, but with a depth buffer
    gl::Resource depth_buffer{};
    bool has_mipmaps = false;   ///< whether the texture has mipmaps
    bool uses_mipmaps = false;  ///< whether the software renderer currently uses the mipmaps
    bool is_half_size = false;  ///< whether graphics memory contains the half-size copy
    OpacityMap opacity{};       ///< only for images from a file
    unsigned image_id = 0;      ///< see `gl::image_id`
};

namespace {

bool use_full_size_images = true;  ///< see `gl::set_full_size_images`
/// Whether a half-size image may still be reloaded at full size in this frame.
bool may_reload_image = true;
bool blue_first = false;  ///< see `colour_order`
bool first_frame_begun = false;
bool is_background_reading_disabled = false;  ///< see `disable_background_reading`

/// Whether an image is read at full size. Some small graphics chips only support textures of up to
/// 4096 pixels per side, and the tiles of a large town exceed that.
bool uses_full_size(int width, int height) {
    static const GLint max_side = [] {
        GLint side = 0;
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &side);
        return side;
    }();
    return use_full_size_images && std::max(width, height) <= max_side;
}

Image read_image(const PngSource& file, int width, int height) {
    try {
        return decode_png(file(kWholeFile));
    } catch (const std::runtime_error& error) {
        log(error.what());
        return {width, height};
    }
}

/// Returns the order of colour channels in graphics memory. Software rendering is much faster if
/// blue comes first.
GLenum colour_order() {
    static const bool blue_first =
        !gl::has_gpu() && epoxy_has_gl_extension("GL_EXT_texture_format_BGRA8888");
    return blue_first ? GL_BGRA_EXT : GL_RGBA;
}

/// Converts a part of an image to the format used in graphics memory: bottom row first, colours
/// multiplied by their opacity.
std::vector<Rgba8> to_gpu_format(const Image& image, int left, int top, int width, int height) {
    std::vector<Rgba8> rows(static_cast<std::size_t>(width) * height);
    Rgba8* to = rows.data();
    for (int y = top + height - 1; y >= top; --y) {
        Rgba8* const end = std::copy_n(&image.at(left, y), width, to);
        for (; to != end; ++to) {
            premultiply(*to);
            if (blue_first) std::swap(to->r, to->b);
        }
    }
    return rows;
}

/// Converts rows from the format used in graphics memory to an image.
Image from_gpu_format(const std::vector<Rgba8>& rows, int width, int height) {
    Image image(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Rgba8 pixel = rows[static_cast<std::size_t>(height - 1 - y) * width + x];
            const auto unmultiply = [&](std::uint8_t channel) {
                return static_cast<std::uint8_t>(
                    std::min(255, (channel * 255 + pixel.a / 2) / pixel.a));
            };
            if (pixel.a != 0 && pixel.a != 255) {
                pixel = {unmultiply(pixel.r), unmultiply(pixel.g), unmultiply(pixel.b), pixel.a};
            }
            image.at(x, y) = pixel;
        }
    }
    return image;
}

void create_mipmaps(Texture::Memory& memory) {
    glGenerateMipmap(GL_TEXTURE_2D);
    memory.has_mipmaps = true;
}

void apply_filter(const Texture& texture) {
    Texture::Memory& memory = texture.memory();
    const GLint filter = texture.filter() == Filter::nearest ? GL_NEAREST : GL_LINEAR;
    const bool smooth = texture.filter() == Filter::smooth;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    smooth ? GL_LINEAR_MIPMAP_NEAREST : filter);
    if (smooth) {
        if (gl::has_gpu()) create_mipmaps(memory);  // otherwise, see `set_mipmaps`
        // Anisotropic filtering keeps an image that is squeezed in one direction sharp in the
        // other.
        static const bool is_anisotropic =
            gl::has_gpu() && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic");
        if (is_anisotropic) glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, 4);
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

/// Number of rows that are converted and uploaded at a time. They have to fit into the processor's
/// cache.
constexpr int kRowsAtOnce = 32;

/// Allocates graphics memory for an image without setting its content.
void allocate_image(int width, int height) {
    const GLenum order = colour_order();
    glTexImage2D(GL_TEXTURE_2D, 0, order == GL_RGBA ? GL_RGBA8 : static_cast<GLint>(order), width,
                 height, 0, order, GL_UNSIGNED_BYTE, nullptr);
}

void upload(const Image& image) {
    const int width = image.width, height = image.height;
    allocate_image(width, height);
    for (int y = 0; y < height; y += kRowsAtOnce) {
        const int count = std::min(kRowsAtOnce, height - y);
        const auto rows = to_gpu_format(image, 0, height - y - count, width, count);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, y, width, count, colour_order(), GL_UNSIGNED_BYTE,
                        rows.data());
    }
}

/// Uploads an image to graphics memory while decoding it, so that main memory never contains the
/// whole image.
OpacityMap upload_rows(PngRowReader& reader) {
    const int width = reader.width(), height = reader.height();
    allocate_image(width, height);
    const auto rows =
        std::make_unique_for_overwrite<Rgba8[]>(static_cast<std::size_t>(width) * kRowsAtOnce);
    OpacityMap opacity(width);
    for (int remaining = height; remaining > 0;) {  // the file begins with the top row
        const int count = std::min(kRowsAtOnce, remaining);
        remaining -= count;
        read_rows(reader, count, rows.get(), opacity);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, remaining, width, count, colour_order(),
                        GL_UNSIGNED_BYTE, rows.get());
    }
    return opacity;
}

/// Uploads an image that was decoded before. Returns false if the image couldn't be decoded or has
/// the wrong order of colours.
bool upload_decoded(Texture::Memory& memory, DecodedImage image) {
    if (!image.pixels || image.blue_first != blue_first) return false;
    allocate_image(image.width, image.height);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, image.width, image.height, colour_order(),
                    GL_UNSIGNED_BYTE, image.pixels.get());
    memory.is_half_size = image.is_half_size;
    memory.opacity = std::move(image.opacity);
    return true;
}

/// Uploads a texture that shows the whole image of a file.
void upload_png(Texture::Memory& memory, const PngBytes& png) {
    memory.is_half_size = png.is_half_size;
    if (const auto rows = PngRowReader::open(png.image_bytes(), blue_first)) {
        memory.opacity = upload_rows(*rows);
        return;
    }
    // Only images that the tool `bake` has written can be read row by row.
    const Image image = decode_png(png.image_bytes());
    memory.opacity = {};
    memory.opacity.is_opaque =
        std::ranges::all_of(image.pixels, [](Rgba8 p) { return p.a == 255; });
    upload(image);
}

/// Uploads a texture that is assembled from pieces of the image in a file.
void upload_pieces(Texture::Memory& memory, const PngBytes& png, const TextureLayout& layout) {
    const bool is_uploaded = upload_decoded(memory, decode_image(png, layout, blue_first));
    if (is_uploaded) return;
    memory.is_half_size = false;
    upload(assemble_image(decode_png(memory.file(kWholeFile)), layout));
}

/// Uploads a texture's image from its file to graphics memory, unless it was already read in the
/// background. A corrupted image becomes transparent.
void upload_file(Texture::Memory& memory, int width, int height) {
    if (memory.background_result.valid()) {
        const bool is_uploaded = upload_decoded(memory, memory.background_result.get());
        if (is_uploaded) return;
    }
    try {
        const PngBytes png(memory.file, uses_full_size(width, height));
        if (memory.pieces.empty())
            upload_png(memory, png);
        else
            upload_pieces(memory, png, {width, height, memory.pieces});
    } catch (const std::runtime_error& error) {
        log(error.what());
        memory.is_half_size = false;
        memory.opacity = {};
        upload(Image(width, height));
    }
}

/// Allocates graphics memory for the first rows of an opacity-only texture and clears them.
void allocate_rows(int width, int rows) {
    const std::vector<std::uint8_t> zeros(static_cast<std::size_t>(width) * rows);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, width, rows, 0, GL_RED, GL_UNSIGNED_BYTE, zeros.data());
    for (const GLenum channel :
         {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
        glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
    }
}

/// Reverses the order of the first `count` rows, because graphics memory begins with the bottom
/// row.
void reverse_rows(OpacityPart& part, int count) {
    const auto row = [&](int y) { return part.opacity.begin() + y * part.width; };
    for (int low = 0, high = count - 1; low < high; ++low, --high)
        std::swap_ranges(row(low), row(low + 1), row(high));
}

/// Values for `upload_all`, and for the parameter of `OpacityPartSource`.
constexpr bool kOnlyNewParts = false, kAllParts = true;

/// Uploads the parts that were added to an opacity-only texture, or all parts if `upload_all`.
void upload_parts(const Texture& texture, bool upload_all) {
    // Not a power of two, because the software renderer would compile separate code for textures
    // whose width and height are powers of two.
    constexpr int kRowStep = 192;
    Texture::Memory& memory = texture.memory();
    std::vector<OpacityPart> parts = memory.parts(upload_all);
    int needed_rows = 1;
    for (const OpacityPart& part : parts) needed_rows = std::max(needed_rows, part.y + part.height);
    if (parts.empty() && !upload_all) return;
    glBindTexture(GL_TEXTURE_2D, memory.texture.get());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);  // the rows of a part follow each other without gaps
    if (upload_all || needed_rows > memory.allocated_height) {
        // Allocating more rows clears the texture, so all parts have to be uploaded again.
        if (!upload_all) parts = memory.parts(kAllParts);
        memory.allocated_height =
            std::min((needed_rows + kRowStep - 1) / kRowStep * kRowStep, texture.height());
        allocate_rows(texture.width(), memory.allocated_height);
    }
    for (OpacityPart& part : parts) {
        const int height = std::min(part.height, memory.allocated_height - part.y);
        reverse_rows(part, height);
        glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, memory.allocated_height - part.y - height,
                        part.width, height, GL_RED, GL_UNSIGNED_BYTE, part.opacity.data());
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
}

}  // namespace

Texture::Texture(Image image, Filter filter)
    : width_(image.width),
      height_(image.height),
      filter_(filter),
      memory_(new Memory{std::move(image)}) {}

Texture::Texture(OpacityImage image, Filter filter)
    : Texture(image.width, image.height, [image](bool all_parts) {
          std::vector<OpacityPart> parts;  // no new parts are ever added to a fixed image
          if (all_parts) parts.emplace_back(0, 0, image.width, image.height, image.opacity);
          return parts;
      }) {
    filter_ = filter;
}

Texture::Texture(int width, int height, OpacityPartSource parts)
    : Texture(std::pair(width, height), Filter::linear) {
    memory_->parts = std::move(parts);
}

Texture::Texture(std::pair<int, int> size, Filter filter)
    : width_(size.first), height_(size.second), filter_(filter), memory_(new Memory) {}

Texture::Texture(PngSource file, Filter filter) : Texture(png_size(file(kHeaderSize)), filter) {
    memory_->file = std::move(file);
}

Texture::Texture(PngSource file, int width, int height, std::vector<ImagePiece> pieces)
    : Texture(std::pair(width, height), Filter::linear) {
    std::ranges::sort(pieces, {}, &ImagePiece::y);
    memory_->file = std::move(file);
    memory_->pieces = std::move(pieces);
}

Texture::~Texture() = default;

void Texture::disable_background_reading() { is_background_reading_disabled = true; }

void Texture::read_in_background() {
    if (is_background_reading_disabled || !first_frame_begun || !memory_->file ||
        memory_->texture || memory_->background_result.valid())
        return;
    const auto png =
        std::make_shared<const PngBytes>(memory_->file, uses_full_size(width_, height_));
    memory_->background_result =
        run_async([png, layout = TextureLayout{width_, height_, memory_->pieces},
                   blue = blue_first] { return decode_when_slot_free(*png, layout, blue); });
}

bool Texture::release_memory() {
    if (!memory_->file || !memory_->texture) return false;
    memory_->framebuffer.reset();
    memory_->texture.reset();
    return true;
}

bool Texture::is_halved() const { return memory_->is_half_size; }

std::shared_ptr<Texture> Texture::create_render_target(int width, int height, Filter filter) {
    return std::make_shared<Texture>(Image(width, height), filter);
}

void Texture::set_filter(Filter filter) {
    filter_ = filter;
    if (memory_->texture) {
        glBindTexture(GL_TEXTURE_2D, memory_->texture.get());
        apply_filter(*this);
    }
}

Image Texture::read() const {
    if (memory_->file) {
        const Image image = read_image(memory_->file, width_, height_);
        if (memory_->pieces.empty()) return image;
        return assemble_image(image, {width_, height_, memory_->pieces});
    }
    if (!memory_->texture) return memory_->pending_image;
    GLint before = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    glBindFramebuffer(GL_FRAMEBUFFER, gl::framebuffer_of(*this, gl::kWithoutDepth));
    std::vector<Rgba8> rows(static_cast<std::size_t>(width_) * height_);
    glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(before));
    return from_gpu_format(rows, width_, height_);
}

namespace gl {

void set_full_size_images(bool full_size) {
    use_full_size_images = full_size || has_gpu();
    blue_first = colour_order() == GL_BGRA_EXT;
}
void begin_frame() { may_reload_image = first_frame_begun = true; }

GLuint ensure_uploaded(const Texture& texture) {
    Texture::Memory& memory = texture.memory();
    const bool should_reload = memory.is_half_size && may_reload_image &&
                               uses_full_size(texture.width(), texture.height());
    if (should_reload) may_reload_image = false;  // only one image per frame
    if (memory.texture && !should_reload) {
        if (memory.parts) upload_parts(texture, kOnlyNewParts);
        return memory.texture.get();
    }
    static unsigned last_id = 0;
    memory.image_id = ++last_id;
    memory.texture = Resource(Kind::texture);
    memory.has_mipmaps = memory.uses_mipmaps = false;
    glBindTexture(GL_TEXTURE_2D, memory.texture.get());
    if (memory.parts) {
        upload_parts(texture, kAllParts);
    } else if (memory.file) {
        upload_file(memory, texture.width(), texture.height());
    } else {
        upload(memory.pending_image);
    }
    apply_filter(texture);
    memory.pending_image = {};
    return memory.texture.get();
}

unsigned image_id(const Texture& texture) { return texture.memory().image_id; }

void set_mipmaps(const Texture& texture, bool on) {
    constexpr GLint kMaxLevel = 1000;
    Texture::Memory& memory = texture.memory();
    if (texture.filter() != Filter::smooth) return;
    if (memory.uses_mipmaps != on) {
        memory.uses_mipmaps = on;
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, on ? kMaxLevel : 0);
    }
    if (on && !memory.has_mipmaps) create_mipmaps(memory);
}

Vec4 uv_transform(const Texture& texture) {
    const int rows = texture.memory().allocated_height;
    if (rows == 0) return {1, 1, 0, 0};  // the whole image
    const float scale = static_cast<float>(texture.height()) / static_cast<float>(rows);
    return {1, scale, 0, 1 - scale};
}

bool is_opaque(const Texture& texture) { return texture.memory().opacity.is_opaque; }

Rect visible_bounds(const Texture& texture, const Rect& within) {
    const auto [width, height] = uploaded_size(texture);
    return texture.memory().opacity.visible_bounds(within, {width, height});
}

std::pair<int, int> uploaded_size(const Texture& texture) {
    const int divisor = texture.memory().is_half_size ? 2 : 1;
    return {texture.width() / divisor, texture.height() / divisor};
}

GLuint framebuffer_of(const Texture& texture, bool with_depth) {
    Texture::Memory& memory = texture.memory();
    const GLuint name = ensure_uploaded(texture);
    Resource& framebuffer = with_depth ? memory.depth_framebuffer : memory.framebuffer;
    if (framebuffer) return framebuffer.get();

    framebuffer = Resource(Kind::framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer.get());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name, 0);
    if (!with_depth) return framebuffer.get();

    memory.depth_buffer = Resource(Kind::renderbuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, memory.depth_buffer.get());
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, texture.width(), texture.height());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER,
                              memory.depth_buffer.get());
    return framebuffer.get();
}

}  // namespace gl
}  // namespace rt

#include "runtime/graphics/picture_reader.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>

namespace rt {
namespace {

/// Reads an image and copies its pieces to their positions in `to`, whose rows start at the bottom.
/// `divisor` is 2 for the half-size copy and 1 otherwise.
void assemble_rows(PngRowReader& reader, const std::vector<ImagePiece>& pieces, int divisor,
                   DecodedImage& to) {
    std::vector<Rgba8> row(static_cast<std::size_t>(reader.width()));
    std::vector<ImagePiece> open_pieces;  // those that contain the current row
    auto next = pieces.begin();
    for (int y = 0; y < reader.height() && (next != pieces.end() || !open_pieces.empty()); ++y) {
        reader.read_row(row.data());
        // Opens the pieces that start here, except those that are wider than the image.
        for (; next != pieces.end() && next->y / divisor <= y; ++next) {
            if ((next->x + next->width) / divisor <= reader.width()) open_pieces.push_back(*next);
        }
        for (const ImagePiece& piece : open_pieces) {
            const int target_row = piece.to_y / divisor + y - piece.y / divisor;
            std::copy_n(row.begin() + piece.x / divisor, piece.width / divisor,
                        &to.pixels[static_cast<std::size_t>(to.height - 1 - target_row) * to.width +
                                   piece.to_x / divisor]);
        }
        std::erase_if(open_pieces, [&](const ImagePiece& piece) {
            const int next_row = y + 1;
            return (piece.y + piece.height) / divisor <= next_row;
        });
    }
}

/// Records the opacity of an image, and then multiplies its colours by it.
void apply_opacity(DecodedImage& image) {
    for (int y = image.height - 1; y >= 0; --y) {  // the last row comes first in `pixels`
        Rgba8* row = &image.pixels[static_cast<std::size_t>(y) * image.width];
        image.opacity.add_row(row);
        std::for_each_n(row, image.width, premultiply);
    }
}

/// Limits the number of threads that read images at the same time to three; the others wait.
/// std::counting_semaphore can't be used: in a library version that is still common, it fails to
/// wake the second of two waiting threads if two slots become free at the same time.
class DecodeSlot {
    struct Pool {
        std::mutex mutex;
        std::condition_variable changed;
        int free_slots = 3;
    };
    static Pool& pool() {
        static Pool pool;
        return pool;
    }

  public:
    DecodeSlot() {
        std::unique_lock lock(pool().mutex);
        pool().changed.wait(lock, [] { return pool().free_slots > 0; });
        --pool().free_slots;
    }
    ~DecodeSlot() {
        {
            const std::lock_guard lock(pool().mutex);
            ++pool().free_slots;
        }
        pool().changed.notify_one();
    }
    DecodeSlot(const DecodeSlot&) = delete;
    DecodeSlot& operator=(const DecodeSlot&) = delete;
};

}  // namespace

PngBytes::PngBytes(const PngSource& read_file, bool full_size) {
    const std::size_t half_size_end = full_size ? 0 : half_size_png_end(read_file(kHeaderSize));
    file_bytes = read_file(half_size_end ? half_size_end : kWholeFile);
    is_half_size = half_size_end && !half_size_png(file_bytes).empty();
}

void read_rows(PngRowReader& reader, int count, Rgba8* rows, OpacityMap& opacity) {
    const auto width = static_cast<std::size_t>(reader.width());
    for (int i = count - 1; i >= 0; --i) {  // the last row comes first in `rows`
        Rgba8* row = rows + width * static_cast<std::size_t>(i);
        reader.read_row(row);
        opacity.add_row(row);
        std::for_each_n(row, width, premultiply);
    }
}

DecodedImage decode_image(const PngBytes& png, const TextureLayout& layout, bool blue_first) {
    DecodedImage image{.is_half_size = png.is_half_size, .blue_first = blue_first};
    const auto reader = PngRowReader::open(png.image_bytes(), blue_first);
    if (!reader) return image;
    const int divisor = png.is_half_size ? 2 : 1;
    const bool whole = layout.pieces.empty();
    image.width = whole ? reader->width() : layout.width / divisor;
    image.height = whole ? reader->height() : layout.height / divisor;
    image.opacity = OpacityMap(image.width);
    const std::size_t size = static_cast<std::size_t>(image.width) * image.height;
    if (whole) {
        image.pixels = std::make_unique_for_overwrite<Rgba8[]>(size);
        read_rows(*reader, image.height, image.pixels.get(), image.opacity);
    } else {
        image.pixels = std::make_unique<Rgba8[]>(size);
        assemble_rows(*reader, layout.pieces, divisor, image);
        apply_opacity(image);
    }
    return image;
}

DecodedImage decode_when_slot_free(const PngBytes& png, const TextureLayout& layout,
                                   bool blue_first) {
    const DecodeSlot slot;
    DecodedImage image;
    try {
        image = decode_image(png, layout, blue_first);
    } catch (const std::exception&) {  // drawing the image logs the error
    }
    return image;
}

Image assemble_image(const Image& source, const TextureLayout& layout) {
    Image image(layout.width, layout.height);
    for (const ImagePiece& piece : layout.pieces) {
        if (piece.x + piece.width > source.width) continue;
        for (int y = 0; y < piece.height && piece.y + y < source.height; ++y) {
            std::copy_n(&source.at(piece.x, piece.y + y), piece.width,
                        &image.at(piece.to_x, piece.to_y + y));
        }
    }
    return image;
}

}  // namespace rt

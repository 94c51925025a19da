#include "runtime/graphics/picture_reader.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>

namespace rt {
namespace {

/// Reads an image and copies its pieces to their positions in `to`, whose rows start at the bottom.
/// `divisor` is 2 for the half-size copy and 1 otherwise.
void assemble_rows(PngRows& picture, const std::vector<PicturePiece>& pieces, int divisor,
                   DecodedPicture& to) {
    std::vector<Rgba8> row(static_cast<std::size_t>(picture.width()));
    std::vector<PicturePiece> open;
    auto next = pieces.begin();
    for (int y = 0; y < picture.height() && (next != pieces.end() || !open.empty()); ++y) {
        picture.next(row.data());
        for (; next != pieces.end() && next->y / divisor <= y; ++next) {
            if ((next->x + next->width) / divisor <= picture.width()) open.push_back(*next);
        }
        for (const PicturePiece& piece : open) {
            const int target_row = piece.to_y / divisor + y - piece.y / divisor;
            std::copy_n(row.begin() + piece.x / divisor, piece.width / divisor,
                        &to.rows[static_cast<std::size_t>(to.height - 1 - target_row) * to.width +
                                 piece.to_x / divisor]);
        }
        std::erase_if(open, [&](const PicturePiece& piece) {
            return (piece.y + piece.height) / divisor <= y + 1;
        });
    }
    for (int y = to.height - 1; y >= 0; --y) {
        Rgba8* target_row = &to.rows[static_cast<std::size_t>(y) * to.width];
        to.opacity.add_row(target_row);
        std::for_each_n(target_row, to.width, premultiply);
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

PngBytes::PngBytes(const PictureFile& file, bool fine) {
    const std::size_t half_end = fine ? 0 : end_of_half(file(kHeaderSize));
    file_bytes = file(half_end ? half_end : kWholeFile);
    is_half_size = half_end && !half_of_png(file_bytes).empty();
}

void read_rows(PngRows& picture, int count, Rgba8* rows, OpacityMap& opacity) {
    const auto width = static_cast<std::size_t>(picture.width());
    while (count-- > 0) {
        Rgba8* row = rows + width * static_cast<std::size_t>(count);
        picture.next(row);
        opacity.add_row(row);
        std::for_each_n(row, width, premultiply);
    }
}

DecodedPicture decode_picture(const PngBytes& png, const TextureLayout& layout, bool blue_first) {
    DecodedPicture picture{.is_half_size = png.is_half_size, .blue_first = blue_first};
    const auto rows = PngRows::open(png.image_bytes(), blue_first);
    if (!rows) return picture;
    const int divisor = png.is_half_size ? 2 : 1;
    const bool whole = layout.pieces.empty();
    picture.width = whole ? rows->width() : layout.width / divisor;
    picture.height = whole ? rows->height() : layout.height / divisor;
    picture.opacity = OpacityMap(picture.width);
    const std::size_t size = static_cast<std::size_t>(picture.width) * picture.height;
    if (whole) {
        picture.rows = std::make_unique_for_overwrite<Rgba8[]>(size);
        read_rows(*rows, picture.height, picture.rows.get(), picture.opacity);
    } else {
        picture.rows = std::make_unique<Rgba8[]>(size);
        assemble_rows(*rows, layout.pieces, divisor, picture);
    }
    return picture;
}

DecodedPicture decode_in_background(const PngBytes& png, const TextureLayout& layout,
                                    bool blue_first) {
    const DecodeSlot slot;
    DecodedPicture picture;
    try {
        picture = decode_picture(png, layout, blue_first);
    } catch (const std::exception&) {  // drawing the image logs the error
    }
    return picture;
}

Image assemble_picture(const Image& picture, const TextureLayout& layout) {
    Image image(layout.width, layout.height);
    for (const PicturePiece& piece : layout.pieces) {
        if (piece.x + piece.width > picture.width) continue;
        for (int y = 0; y < piece.height && piece.y + y < picture.height; ++y) {
            std::copy_n(&picture.at(piece.x, piece.y + y), piece.width,
                        &image.at(piece.to_x, piece.to_y + y));
        }
    }
    return image;
}

}  // namespace rt

#include "runtime/graphics/picture_reader.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>

namespace rt {
namespace {

/// Reads an image and copies its pieces to their positions in `to`, whose rows start at the bottom.
/// `share` is 2 for the half-size copy and 1 otherwise.
void join(PngRows& picture, const std::vector<PicturePiece>& pieces, int share, ReadPicture& to) {
    std::vector<Rgba8> row(static_cast<std::size_t>(picture.width()));
    std::vector<PicturePiece> open;
    auto next = pieces.begin();
    for (int y = 0; y < picture.height() && (next != pieces.end() || !open.empty()); ++y) {
        picture.next(row.data());
        for (; next != pieces.end() && next->y / share <= y; ++next) {
            if ((next->x + next->width) / share <= picture.width()) open.push_back(*next);
        }
        for (const PicturePiece& piece : open) {
            const int down = piece.to_y / share + y - piece.y / share;
            std::copy_n(row.begin() + piece.x / share, piece.width / share,
                        &to.rows[static_cast<std::size_t>(to.height - 1 - down) * to.width +
                                 piece.to_x / share]);
        }
        std::erase_if(open, [&](const PicturePiece& piece) {
            return (piece.y + piece.height) / share <= y + 1;
        });
    }
    for (int y = to.height - 1; y >= 0; --y) {
        Rgba8* joined = &to.rows[static_cast<std::size_t>(y) * to.width];
        to.opacity.take(joined);
        std::for_each_n(joined, to.width, thin);
    }
}

/// Limits the number of threads that read images at the same time to three; the others wait.
/// std::counting_semaphore can't be used: in a library version that is still common, it fails to
/// wake the second of two waiting threads if two slots become free at the same time.
class Turn {
    struct Free {
        std::mutex mutex;
        std::condition_variable changed;
        int turns = 3;
    };
    static Free& all() {
        static Free all;
        return all;
    }

  public:
    Turn() {
        std::unique_lock lock(all().mutex);
        all().changed.wait(lock, [] { return all().turns > 0; });
        --all().turns;
    }
    ~Turn() {
        {
            const std::lock_guard lock(all().mutex);
            ++all().turns;
        }
        all().changed.notify_one();
    }
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;
};

}  // namespace

PngBytes::PngBytes(const PictureFile& file, bool fine) {
    const std::size_t most = fine ? 0 : end_of_half(file(kHead));
    whole = file(most ? most : kToEnd);
    half = most && !half_of_png(whole).empty();
}

void read_rows(PngRows& picture, int count, Rgba8* rows, Opacity& opacity) {
    const auto width = static_cast<std::size_t>(picture.width());
    while (count-- > 0) {
        Rgba8* row = rows + width * static_cast<std::size_t>(count);
        picture.next(row);
        opacity.take(row);
        std::for_each_n(row, width, thin);
    }
}

ReadPicture read_whole(const PngBytes& png, const Wanted& wanted, bool blue_first) {
    ReadPicture picture{.half = png.half, .blue_first = blue_first};
    const auto rows = PngRows::open(png.wanted(), blue_first);
    if (!rows) return picture;
    const int share = png.half ? 2 : 1;
    const bool whole = wanted.pieces.empty();
    picture.width = whole ? rows->width() : wanted.width / share;
    picture.height = whole ? rows->height() : wanted.height / share;
    picture.opacity = Opacity(picture.width);
    const std::size_t size = static_cast<std::size_t>(picture.width) * picture.height;
    if (whole) {
        picture.rows = std::make_unique_for_overwrite<Rgba8[]>(size);
        read_rows(*rows, picture.height, picture.rows.get(), picture.opacity);
    } else {
        picture.rows = std::make_unique<Rgba8[]>(size);
        join(*rows, wanted.pieces, share, picture);
    }
    return picture;
}

ReadPicture read_beside(const PngBytes& png, const Wanted& wanted, bool blue_first) {
    const Turn turn;
    ReadPicture picture;
    try {
        picture = read_whole(png, wanted, blue_first);
    } catch (const std::exception&) {  // drawing the image logs the error
    }
    return picture;
}

Image joined(const Image& picture, const Wanted& wanted) {
    Image image(wanted.width, wanted.height);
    for (const PicturePiece& piece : wanted.pieces) {
        if (piece.x + piece.width > picture.width) continue;
        for (int y = 0; y < piece.height && piece.y + y < picture.height; ++y) {
            std::copy_n(&picture.at(piece.x, piece.y + y), piece.width,
                        &image.at(piece.to_x, piece.to_y + y));
        }
    }
    return image;
}

}  // namespace rt

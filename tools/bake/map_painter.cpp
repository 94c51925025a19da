#include "bake/map_painter.h"

#include <algorithm>
#include <future>
#include <map>
#include <mutex>
#include <stdexcept>

#include "bake/baker.h"

namespace bake {
namespace {

constexpr int kSheetWidth = 34;  ///< tiles in a row

/// Scales a sheet down to this number of pixels per tile, or per quarter tile. Each tile is scaled
/// separately, so that colours don't bleed into its neighbours.
Picture scale_down(const Picture& sheet, bool quarters, int tile_size) {
    const int width = (quarters ? 2 * kSheetWidth : kSheetWidth) * tile_size;
    const int step = std::max(1, sheet.width() / width);
    Picture small(width, sheet.height() / step);
    for (int y = 0; y < small.height(); ++y) {
        for (int x = 0; x < small.width(); ++x) {
            std::uint32_t channel_sums[4] = {};
            for (int i = 0; i < step * step; ++i) {
                const std::uint32_t pixel = sheet.at(x * step + i % step, y * step + i / step);
                for (int channel = 0; channel < 4; ++channel)
                    channel_sums[channel] += pixel >> (8 * channel) & 255;
            }
            std::uint32_t& average = small.at(x, y) = 0;
            const auto pixel_count = static_cast<std::uint32_t>(step * step);
            for (int channel = 0; channel < 4; ++channel)
                average |= channel_sums[channel] / pixel_count << (8 * channel);
        }
    }
    return small;
}

/// Returns the scaled sheet. Many maps use the same sheet, so it is scaled only once.
const Picture& scaled_sheet(const fs::path& sheet, bool quarters, int tile_size) {
    static std::mutex lock;
    static std::map<std::pair<fs::path, int>, std::shared_future<Picture>> sheets;
    std::unique_lock hold(lock);
    std::shared_future<Picture>& cached = sheets[{sheet, tile_size}];
    if (!cached.valid())
        cached = std::async(std::launch::deferred,
                            [=] { return scale_down(Picture(sheet), quarters, tile_size); });
    const std::shared_future<Picture> small = cached;
    hold.unlock();
    return small.get();
}

std::uint32_t blend_over(std::uint32_t below, std::uint32_t above) {
    const std::uint32_t remaining = 255 - (above >> 24);
    std::uint32_t sum = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        const std::uint32_t channel =
            (below >> shift & 255) * remaining / 255 + (above >> shift & 255);
        sum |= std::min(channel, std::uint32_t{255}) << shift;
    }
    return sum;
}

/// 16-bit values in little-endian order.
struct Int16Values {
    std::string bytes;
    int operator[](std::size_t i) const {
        const auto byte = [&](std::size_t at) { return static_cast<unsigned char>(bytes.at(at)); };
        return byte(2 * i) | byte(2 * i + 1) << 8;
    }
};

/// Paints a layer. If `parts` is empty, its cells are whole tiles.
void paint_layer(Picture& map, const Picture& tiles, const Int16Values& cells,
                 const Int16Values& parts, int tile_size) {
    constexpr int kNone = 0xffff;
    const int width = map.width() / tile_size, height = map.height() / tile_size;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const int cell = cells[static_cast<std::size_t>(2 + y / 2 * (width / 2) + x / 2)];
            if (cell == kNone) continue;
            int column = 2 * (cell % kSheetWidth) + x % 2, row = 2 * (cell / kSheetWidth) + y % 2;
            if (!parts.bytes.empty()) {
                const int part = parts[static_cast<std::size_t>(1 + 4 * cell + y % 2 * 2 + x % 2)];
                if (part == kNone) continue;
                column = part % kSheetWidth;
                row = part / kSheetWidth;
            }
            if ((row + 1) * tile_size > tiles.height()) continue;
            for (int i = 0; i < tile_size * tile_size; ++i) {
                std::uint32_t& pixel =
                    map.at(x * tile_size + i % tile_size, y * tile_size + i / tile_size);
                pixel = blend_over(pixel, tiles.at(column * tile_size + i % tile_size,
                                                   row * tile_size + i / tile_size));
            }
        }
    }
}

/// The files of a map's layers, from the ground up, and of the parts that their cells consist of.
struct LayerFiles {
    fs::path cells, parts;
};
std::vector<LayerFiles> layers_of(const MapPainter& map) {
    if (map.is_world) return {{map.stem + "_mp.bin", {}}, {map.stem + "_1_mp.bin", {}}};
    std::vector<LayerFiles> layers;
    for (const char* layer : {"", "_1", "_4", "_2"}) {
        const std::string name = map.stem + layer + "_cnv";
        layers.push_back({name + "_mp.bin", name + "_parts_mp.bin"});
    }
    return layers;
}

std::uint32_t* pixels_of(cairo_surface_t* surface) {
    return reinterpret_cast<std::uint32_t*>(cairo_image_surface_get_data(surface));
}
std::ptrdiff_t stride_of(cairo_surface_t* surface) {
    return cairo_image_surface_get_stride(surface) / 4;
}

}  // namespace

Picture::Picture(int width, int height)
    : surface_(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height),
               cairo_surface_destroy),
      pixels_(pixels_of(surface())),
      stride_(stride_of(surface())) {}

Picture::Picture(const fs::path& png)
    : surface_(cairo_image_surface_create_from_png(png.c_str()), cairo_surface_destroy),
      pixels_(pixels_of(surface())),
      stride_(stride_of(surface())) {
    if (cairo_surface_status(surface_.get()) != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error("can't read " + png.string());
}

void Picture::save(const fs::path& png) {
    fs::create_directories(png.parent_path());
    const fs::path temporary = png.string() + ".new";  // the game may be reading the old file
    if (cairo_surface_write_to_png(surface(), temporary.c_str()) != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error("can't write " + png.string());
    fs::rename(temporary, png);
}

std::vector<fs::path> MapPainter::files() const {
    std::vector<fs::path> files{ground, objects};
    for (const auto& [cells, parts] : layers_of(*this)) {
        files.push_back(cells);
        if (!parts.empty()) files.push_back(parts);
    }
    return files;
}

Picture MapPainter::paint(int half_cell_size) const {
    const Picture &ground_tiles = scaled_sheet(ground, is_world, half_cell_size),
                  &object_tiles = scaled_sheet(objects, is_world, half_cell_size);
    const std::vector<LayerFiles> layers = layers_of(*this);
    const Int16Values size{read_file(layers[0].cells)};
    Picture map(2 * size[0] * half_cell_size, 2 * size[1] * half_cell_size);
    for (const auto& [cells, parts] : layers) {
        paint_layer(map, &cells == &layers[0].cells ? ground_tiles : object_tiles,
                    {read_file(cells)}, {parts.empty() ? "" : read_file(parts)}, half_cell_size);
    }
    cairo_surface_mark_dirty(map.surface());
    return map;
}

}  // namespace bake

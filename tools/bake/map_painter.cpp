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

/// Returns the average colour of a square of pixels.
std::uint32_t average_pixel(const Picture& picture, int left, int top, int size) {
    std::uint32_t channel_sums[4] = {};
    for (int i = 0; i < size * size; ++i) {
        const std::uint32_t pixel = picture.at(left + i % size, top + i / size);
        for (int channel = 0; channel < 4; ++channel)
            channel_sums[channel] += pixel >> (8 * channel) & 255;
    }
    std::uint32_t average = 0;
    const auto pixel_count = static_cast<std::uint32_t>(size * size);
    for (int channel = 0; channel < 4; ++channel)
        average |= channel_sums[channel] / pixel_count << (8 * channel);
    return average;
}

/// Scales a sheet down to this number of pixels per half cell. A tile is a whole cell on the sheets
/// of the world map, and half a cell on all others. Each tile is scaled separately, so that colours
/// don't bleed into its neighbours.
Picture scale_down(const Picture& sheet, bool is_world, int half_cell_size) {
    const int width = (is_world ? 2 * kSheetWidth : kSheetWidth) * half_cell_size;
    const int step = std::max(1, sheet.width() / width);
    Picture small(width, sheet.height() / step);
    for (int y = 0; y < small.height(); ++y) {
        for (int x = 0; x < small.width(); ++x)
            small.at(x, y) = average_pixel(sheet, x * step, y * step, step);
    }
    return small;
}

/// Returns the scaled sheet. Many maps use the same sheet, so it is scaled only once.
const Picture& scaled_sheet(const fs::path& sheet, bool is_world, int half_cell_size) {
    static std::mutex lock;
    static std::map<std::pair<fs::path, int>, std::shared_future<Picture>> sheets;
    std::unique_lock hold(lock);
    std::shared_future<Picture>& cached = sheets[{sheet, half_cell_size}];
    if (!cached.valid())
        cached = std::async(std::launch::deferred,
                            [=] { return scale_down(Picture(sheet), is_world, half_cell_size); });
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

/// Paints a tile of half a cell. Both positions are in half cells.
void paint_tile(Picture& map, int x, int y, const Picture& tiles, int column, int row, int size) {
    for (int top = 0; top < size; ++top) {
        for (int left = 0; left < size; ++left) {
            std::uint32_t& pixel = map.at(x * size + left, y * size + top);
            pixel = blend_over(pixel, tiles.at(column * size + left, row * size + top));
        }
    }
}

/// Paints a layer, one half cell after the other. If `parts` is empty, its cells are whole tiles.
void paint_layer(Picture& map, const Picture& tiles, const Int16Values& cells,
                 const Int16Values& parts, int half_cell_size) {
    constexpr int kNone = 0xffff;
    // Both files begin with a header: the size of the map, and the number of parts.
    constexpr int kCellsHeader = 2, kPartsHeader = 1;
    const int width = map.width() / half_cell_size, height = map.height() / half_cell_size;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const int cell =
                cells[static_cast<std::size_t>(kCellsHeader + y / 2 * (width / 2) + x / 2)];
            if (cell == kNone) continue;
            int column = 2 * (cell % kSheetWidth) + x % 2, row = 2 * (cell / kSheetWidth) + y % 2;
            if (!parts.bytes.empty()) {
                const int quarter = y % 2 * 2 + x % 2;
                const int part = parts[static_cast<std::size_t>(kPartsHeader + 4 * cell + quarter)];
                if (part == kNone) continue;
                column = part % kSheetWidth;
                row = part / kSheetWidth;
            }
            const bool is_on_sheet = (row + 1) * half_cell_size <= tiles.height();
            if (is_on_sheet) paint_tile(map, x, y, tiles, column, row, half_cell_size);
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
    for (const LayerFiles& layer : layers) {
        const bool is_ground = &layer == &layers.front();
        paint_layer(map, is_ground ? ground_tiles : object_tiles, {read_file(layer.cells)},
                    {layer.parts.empty() ? "" : read_file(layer.parts)}, half_cell_size);
    }
    cairo_surface_mark_dirty(map.surface());
    return map;
}

}  // namespace bake

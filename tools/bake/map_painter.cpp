#include "bake/map_painter.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <optional>
#include <stdexcept>

#include "bake/baker.h"
#include "bake/map_units.h"

namespace bake {
namespace {

constexpr int kSheetWidth = 34;  ///< tiles in a row of a sheet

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

/// Scales a sheet down to this width in pixels. Each group of pixels is within a tile, so that
/// colours don't bleed into neighbouring tiles.
Picture scale_down(const Picture& sheet, int width) {
    const int step = std::max(1, sheet.width() / width);
    Picture small(width, sheet.height() / step);
    for (int y = 0; y < small.height(); ++y) {
        for (int x = 0; x < small.width(); ++x)
            small.at(x, y) = average_pixel(sheet, x * step, y * step, step);
    }
    return small;
}

/// Returns the sheet, scaled to this width. Many maps use the same sheet, so it is scaled only
/// once. Can be called from several threads.
const Picture& scaled_sheet(const fs::path& sheet, int width) {
    struct ScaledSheet {
        std::once_flag once;
        std::optional<Picture> picture;
    };
    static std::mutex lock;
    static std::map<std::pair<fs::path, int>, ScaledSheet> sheets;
    std::unique_lock hold(lock);
    ScaledSheet& scaled = sheets[{sheet, width}];
    hold.unlock();  // other sheets can be scaled at the same time
    std::call_once(scaled.once, [&] { scaled.picture = scale_down(Picture(sheet), width); });
    return *scaled.picture;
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

/// Paints half a cell of a sheet on the map. Both positions are in half cells.
void paint_half_cell(Picture& map, int x, int y, const Picture& sheet, int column, int row,
                     int size) {
    for (int top = 0; top < size; ++top) {
        for (int left = 0; left < size; ++left) {
            std::uint32_t& pixel = map.at(x * size + left, y * size + top);
            pixel = blend_over(pixel, sheet.at(column * size + left, row * size + top));
        }
    }
}

/// The files of a layer: the tile number of each cell, and the four quarters of each tile. On the
/// world map, the tiles are whole, so the second file is missing.
struct LayerFiles {
    fs::path cells, quarters;
};

/// Returns the layers from the ground up.
std::vector<LayerFiles> layers_of(const MapPainter& map) {
    if (map.is_world)
        return {{map.file_prefix + "_mp.bin", {}}, {map.file_prefix + "_1_mp.bin", {}}};
    constexpr const char *kGround = "", *kObjects = "_1", *kThingsInFront = "_4", *kRoofs = "_2";
    std::vector<LayerFiles> layers;
    for (const char* layer : {kGround, kObjects, kThingsInFront, kRoofs}) {
        const std::string name = map.file_prefix + layer + "_cnv";
        layers.push_back({name + "_mp.bin", name + "_parts_mp.bin"});
    }
    return layers;
}

void paint_layer(Picture& map, const Picture& sheet, const LayerFiles& files, int half_cell_size) {
    constexpr int kNone = 0xffff;
    // Both files begin with a header: the size of the map, and the number of tiles.
    constexpr std::size_t kCellsHeader = 2, kQuartersHeader = 1;
    const Int16Values cells{read_file(files.cells)};
    const Int16Values quarters{files.quarters.empty() ? "" : read_file(files.quarters)};
    const int width = cells[0], height = cells[1];
    for (int i = 0; i < width * height; ++i) {
        const int tile = cells[kCellsHeader + i];
        if (tile == kNone) continue;
        for (const Quarter& quarter : kQuarters) {
            // The quarter's place on the sheet, in half cells.
            int column = to_half_cells(tile % kSheetWidth) + quarter.right;
            int row = to_half_cells(tile / kSheetWidth) + quarter.low;
            if (!files.quarters.empty()) {
                const int id =
                    quarters[kQuartersHeader + kQuarters.size() * tile + quarter.index()];
                if (id == kNone) continue;
                column = id % kSheetWidth;
                row = id / kSheetWidth;
            }
            const bool is_on_sheet = (row + 1) * half_cell_size <= sheet.height();
            if (!is_on_sheet) continue;
            paint_half_cell(map, to_half_cells(i % width) + quarter.right,
                            to_half_cells(i / width) + quarter.low, sheet, column, row,
                            half_cell_size);
        }
    }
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
    for (const auto& [cells, quarters] : layers_of(*this)) {
        files.push_back(cells);
        if (!quarters.empty()) files.push_back(quarters);
    }
    return files;
}

Picture MapPainter::paint(int half_cell_size) const {
    // A tile is a whole cell on the sheets of the world map, and half a cell on all others.
    const int tile_size = is_world ? 2 * half_cell_size : half_cell_size;
    const std::vector<LayerFiles> layers = layers_of(*this);
    const Int16Values size{read_file(layers[0].cells)};
    Picture map(to_half_cells(size[0]) * half_cell_size, to_half_cells(size[1]) * half_cell_size);
    for (const LayerFiles& layer : layers) {
        const bool is_ground = &layer == &layers.front();
        const Picture& sheet = scaled_sheet(is_ground ? ground : objects, kSheetWidth * tile_size);
        paint_layer(map, sheet, layer, half_cell_size);
    }
    cairo_surface_mark_dirty(map.surface());
    return map;
}

}  // namespace bake

/*
 * Draws a map from its binary layers, using one averaged dot for each quarter of a cell. A job
 * first shrinks both tile sheets with cairo, then paints the layers over each other into one
 * picture by direct access to the pixels, and writes it as a PNG. Cairo has to be told about the
 * switches between its own drawing and this direct access. The first layer gives the size of the
 * map and takes its tiles from the ground sheet; the later ones use the other sheet.
 */
#include "bake/maps_mini.h"

#include <cairo.h>

#include <algorithm>
#include <cstdint>
#include <memory>
#include <stdexcept>

namespace bake {
namespace {

constexpr int kSheetWidth = 34;  ///< tiles in a row

/// A picture in memory: 32 bits a dot, colours already multiplied with their opacity.
class Picture {
  public:
    Picture(int width, int height)
        : surface_(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height),
                   cairo_surface_destroy) {}
    explicit Picture(const fs::path& png)
        : surface_(cairo_image_surface_create_from_png(png.c_str()), cairo_surface_destroy) {
        // Cairo reports a failed load through the status of the surface, not with a null pointer.
        if (cairo_surface_status(surface_.get()) != CAIRO_STATUS_SUCCESS)
            throw std::runtime_error("can't read " + png.string());
    }

    cairo_surface_t* surface() const { return surface_.get(); }
    int width() const { return cairo_image_surface_get_width(surface()); }
    int height() const { return cairo_image_surface_get_height(surface()); }
    std::uint32_t& at(int x, int y) {
        // The stride counts bytes and may include padding, so the row is found before the cast to
        // 32-bit dots. Nothing checks the range here.
        unsigned char* row =
            cairo_image_surface_get_data(surface()) +
            static_cast<std::ptrdiff_t>(y) * cairo_image_surface_get_stride(surface());
        return reinterpret_cast<std::uint32_t*>(row)[x];
    }

  private:
    std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface_;
};

/// The sheet with one dot for each tile, or for each quarter of one.
Picture averages(const Picture& sheet, bool quarters) {
    const int width = quarters ? 2 * kSheetWidth : kSheetWidth;
    // Sheet pixels for each dot: a sheet 1088 wide gives 32 for whole tiles and 16 for quarters.
    const double tile = double(sheet.width()) / width;
    Picture small(width, static_cast<int>(sheet.height() / tile));
    const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> cairo(cairo_create(small.surface()),
                                                                   cairo_destroy);
    // Has to come before the source is set, because cairo fixes a pattern to the scale in effect
    // at that moment.
    cairo_scale(cairo.get(), 1 / tile, 1 / tile);
    cairo_set_source_surface(cairo.get(), sheet.surface(), 0, 0);
    cairo_pattern_set_filter(cairo_get_source(cairo.get()), CAIRO_FILTER_BEST);
    cairo_paint(cairo.get());
    // Finishes pending drawing before `at` reads the memory.
    cairo_surface_flush(small.surface());
    return small;
}

// Works because colours are premultiplied: 0x80800000 over 0xff0000ff leaves 127 of 255 from below
// and gives 0xff80007f.
std::uint32_t over(std::uint32_t below, std::uint32_t above) {
    const std::uint32_t rest = 255 - (above >> 24);
    std::uint32_t sum = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        // The limit keeps a sum above 255 from spilling into the next channel.
        const std::uint32_t part = (below >> shift & 255) * rest / 255 + (above >> shift & 255);
        sum |= std::min(part, std::uint32_t{255}) << shift;
    }
    return sum;
}

/// Values of 16 bits, lowest byte first.
struct Values {
    std::string bytes;
    int operator[](std::size_t i) const {
        const auto byte = [&](std::size_t at) { return static_cast<unsigned char>(bytes.at(at)); };
        // The bytes 0x22 0x01 give 290. A file that is too short throws from `bytes.at`.
        return byte(2 * i) | byte(2 * i + 1) << 8;
    }
};

/// Paints a layer. Without `parts` its cells are whole tiles.
void paint(Picture& map, Picture& tiles, const Values& cells, const Values& parts) {
    constexpr int kNone = 0xffff;
    for (int y = 0; y < map.height(); ++y) {
        for (int x = 0; x < map.width(); ++x) {
            // Skips the width and height at the start. In a map 20 cells wide, dot (5, 3) reads
            // value 2 + 20 + 2 = 24.
            const int cell = cells[static_cast<std::size_t>(2 + y / 2 * (map.width() / 2) + x / 2)];
            if (cell == kNone) continue;
            // Cell 35 is the second tile of the second row, so its quarters are in columns 2 and 3
            // of rows 2 and 3.
            int column = 2 * (cell % kSheetWidth) + x % 2, row = 2 * (cell / kSheetWidth) + y % 2;
            if (!parts.bytes.empty()) {
                // One value precedes the parts, then each cell has four, row by row: the upper
                // right one of cell 3 is value 14.
                const int part = parts[static_cast<std::size_t>(1 + 4 * cell + y % 2 * 2 + x % 2)];
                if (part == kNone) continue;
                column = part % kSheetWidth;
                row = part / kSheetWidth;
            }
            // Columns are remainders and always fit, but a number can point below the end of the
            // sheet.
            if (row >= tiles.height()) continue;
            std::uint32_t& dot = map.at(x, y);
            dot = over(dot, tiles.at(column, row));
        }
    }
}

/// Files of a map's layers, from the ground up, and of the parts that their cells consist of.
struct LayerFiles {
    fs::path cells, parts;
};
std::vector<LayerFiles> layers_of(const std::string& stem, bool world) {
    if (world) return {{stem + "_mp.bin", {}}, {stem + "_1_mp.bin", {}}};
    std::vector<LayerFiles> layers;
    // This is the painting order, so "_4" lies under "_2" despite the numbers.
    for (const char* layer : {"", "_1", "_4", "_2"}) {
        const std::string name = stem + layer + "_cnv";
        layers.push_back({name + "_mp.bin", name + "_parts_mp.bin"});
    }
    return layers;
}

}  // namespace

Job mini_map_job(const Folders& folders, const std::string& name, const std::string& stem,
                 const std::string& ground_sheet, const std::string& things_sheet) {
    const auto picture = [folder = folders.assets / "pictures"](const std::string& sheet) {
        return folder / (sheet + ".png");
    };
    const fs::path ground = picture(ground_sheet), things = picture(things_sheet);
    Job job;
    job.name = "mini map " + name;
    job.stage = 1;
    job.inputs = {ground, things};
    // Decides both the file names and the scale of the sheets. These must agree, since cells
    // without parts are looked up in quarters.
    const bool world = ground_sheet.starts_with("w0");
    const std::vector<LayerFiles> layers = layers_of(stem, world);
    for (const auto& [cells, parts] : layers) {
        job.inputs.push_back(cells);
        if (!parts.empty()) job.inputs.push_back(parts);
    }
    job.outputs = {picture(name)};
    job.code = code_files({"maps_mini.cpp", "maps_mini.h"});
    // Copies everything, as the job outlives this call.
    job.make = [=] {
        Picture ground_tiles = averages(Picture(ground), world);
        Picture thing_tiles = averages(Picture(things), world);
        const Values size{read_file(layers[0].cells)};
        Picture map(2 * size[0], 2 * size[1]);
        for (const auto& [cells, parts] : layers) {
            // Comparing addresses finds the first layer, which only works while the loop binds
            // references.
            paint(map, &cells == &layers[0].cells ? ground_tiles : thing_tiles, {read_file(cells)},
                  {parts.empty() ? "" : read_file(parts)});
        }
        // Tells cairo that the pixels were changed without it, before it reads them again.
        cairo_surface_mark_dirty(map.surface());
        fs::create_directories(picture(name).parent_path());
        if (cairo_surface_write_to_png(map.surface(), picture(name).c_str()) !=
            CAIRO_STATUS_SUCCESS)
            throw std::runtime_error("can't write " + picture(name).string());
    };
    return job;
}

}  // namespace bake

#pragma once

#include <cairo.h>

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace bake {

/// An image in memory with 32 bits per pixel and premultiplied alpha.
class Picture {
  public:
    Picture(int width, int height);
    explicit Picture(const std::filesystem::path& png);

    cairo_surface_t* surface() const { return surface_.get(); }
    int width() const { return cairo_image_surface_get_width(surface()); }
    int height() const { return cairo_image_surface_get_height(surface()); }
    std::uint32_t& at(int x, int y) { return pixels_[y * stride_ + x]; }
    std::uint32_t at(int x, int y) const { return pixels_[y * stride_ + x]; }
    void save(const std::filesystem::path& png);

  private:
    std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface_;
    std::uint32_t* pixels_;
    std::ptrdiff_t stride_;
};

/// The drawings of a map and the layers that it consists of.
struct MapPainter {
    std::filesystem::path ground, objects;  ///< the sheets as images
    std::string file_prefix;                ///< path and start of the name of all data files
    bool is_world = false;                  ///< whole tiles instead of quarters

    /// Returns the files that the map is painted from.
    std::vector<std::filesystem::path> files() const;
    /// Paints the whole map with this number of pixels per half cell, which must be a divisor of
    /// 60.
    Picture paint(int half_cell_size) const;
};

}  // namespace bake

#pragma once

#include <cairo.h>

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace bake {

/// A picture in memory: 32 bits a dot, colours already multiplied with their opacity.
class Picture {
  public:
    Picture(int width, int height);
    explicit Picture(const std::filesystem::path& png);

    cairo_surface_t* surface() const { return surface_.get(); }
    int width() const { return cairo_image_surface_get_width(surface()); }
    int height() const { return cairo_image_surface_get_height(surface()); }
    std::uint32_t& at(int x, int y) { return dots_[y * row_ + x]; }
    std::uint32_t at(int x, int y) const { return dots_[y * row_ + x]; }
    void save(const std::filesystem::path& png);

  private:
    std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface_;
    std::uint32_t* dots_;
    std::ptrdiff_t row_;
};

/// The drawings of a map and the layers that it consists of.
struct PaintedMap {
    std::filesystem::path ground, things;  ///< the sheets as pictures
    std::string stem;                      ///< of the map's data files
    bool world = false;                    ///< whole tiles instead of quarters

    std::vector<std::filesystem::path> files() const;
    /// Paints the whole map, with so many dots for half a cell: a number by which 60 can be
    /// divided.
    Picture paint(int dots) const;
};

}  // namespace bake

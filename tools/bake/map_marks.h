#pragma once

#include <cairo.h>

#include <memory>
#include <string>
#include <string_view>

#include "bake/map_painter.h"

namespace bake {

struct Colour {
    double red, green, blue;
};

/// Writes and draws over pictures, for people who make maps.
class Pen {
  public:
    explicit Pen(const Picture& picture) : cairo_(cairo_create(picture.surface()), cairo_destroy) {}

    /// Outlines an area and fills it with its colour; `veil` says how opaque.
    void frame(double x, double y, double width, double height, const Colour& colour,
               double veil = .25) const;
    void line(double x, double y, double to_x, double to_y, const Colour& colour,
              double width = 1) const;
    /// Text from its upper left corner on, legible on every ground.
    void write(double x, double y, const std::string& text, const Colour& colour,
               double size = 13) const;
    void paint(const Picture& other, double x, double y, double scale) const;
    /// A rectangle of another picture.
    void paint_part(const Picture& other, int left, int top, int size, double x, double y,
                    double scale) const;

  private:
    cairo_t* cairo() const { return cairo_.get(); }
    std::unique_ptr<cairo_t, decltype(&cairo_destroy)> cairo_;
};

}  // namespace bake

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

/// Draws text and shapes on images for map authors.
class Pen {
  public:
    explicit Pen(const Picture& picture) : cairo_(cairo_create(picture.surface()), cairo_destroy) {}

    /// Outlines an area and fills it with its colour. `opacity` is the opacity of the fill.
    void draw_frame(double x, double y, double width, double height, const Colour& colour,
                    double opacity = .25) const;
    void draw_line(double x, double y, double to_x, double to_y, const Colour& colour,
                   double width = 1) const;
    /// Writes text that is legible on any background. The position is its upper left corner.
    void draw_text(double x, double y, const std::string& text, const Colour& colour,
                   double size = 13) const;
    void draw_picture(const Picture& other, double x, double y, double scale) const;
    /// Draws a rectangle of another image.
    void draw_picture_part(const Picture& other, int left, int top, int size, double x, double y,
                           double scale) const;

  private:
    cairo_t* cairo() const { return cairo_.get(); }
    std::unique_ptr<cairo_t, decltype(&cairo_destroy)> cairo_;
};

}  // namespace bake

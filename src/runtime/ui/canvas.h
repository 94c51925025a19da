#pragma once

#include "runtime/camera.h"
#include "runtime/renderer.h"
#include "runtime/ui/box.h"
#include "runtime/ui/draw_list.h"

namespace rt::ui {

/// Draws an interface: all objects below its own that have a box. It adjusts its camera so that one
/// canvas unit is one world unit.
class Canvas : public Renderer {
  public:
    Canvas() = default;
    Canvas(const Canvas& other)
        : Renderer(other), reference_size(other.reference_size), camera(other.camera) {}

    /// The size for which the contents are designed. This area is always fully visible. If the
    /// image has a different aspect ratio, the canvas is larger in one direction.
    Vec2 reference_size{1136, 640};
    /// The camera that shows this canvas and nothing else. Without a camera, the canvas ignores
    /// pointers.
    Handle<Camera> camera;

    /// Returns the current width and height.
    Vec2 size() const;
    /// Adjusts the box and the camera to the size of the image. This is also done before each
    /// drawing.
    void fit();
    /// Converts a pixel position, counted from the lower left of the image, to a position on the
    /// canvas.
    Vec2 pixel_to_canvas(Vec2 pixel) const;

    /// The topmost object under a pointer, and whether it takes input.
    struct Hit {
        Object* object = nullptr;
        bool accepts_input = true;
    };
    Hit hit_test(Vec2 point);

    /// Updates the layout and collects everything that is visible.
    void build_mesh();
    void draw(Painter& painter) override;
    const DrawList& draw_list() const { return draw_list_; }

  protected:
    void on_created() override { fit(); }
    void relink(const CloneMap& clones) override { clones.remap(camera); }

  private:
    template <class Visit>
    void lay_out_and_visit(Object& object, Box* parent, Vec2 parent_size, InheritedState state,
                           const Visit& visit);

    DrawList draw_list_;
    Mesh mesh_;
    Parameters overrides_;
};

}  // namespace rt::ui

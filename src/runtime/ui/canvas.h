#pragma once

#include "runtime/camera.h"
#include "runtime/renderer.h"
#include "runtime/ui/box.h"
#include "runtime/ui/brush.h"

namespace rt::ui {

/// Draws an interface: everything below its object that has a box. It sets up its camera so that a
/// unit of the canvas is a unit of the world.
class Canvas : public Renderer {
  public:
    Canvas() = default;
    Canvas(const Canvas& other)
        : Renderer(other), reference(other.reference), camera(other.camera) {}

    /// The size for which its contents are laid out. All of this area is visible; if the picture
    /// has other proportions, the canvas is larger in one direction.
    Vec2 reference{1136, 640};
    Handle<Camera> camera;  ///< sees only this canvas; without one, pointers hit nothing

    /// Width and height now.
    Vec2 size() const;
    /// Fits the box and the camera to the picture. This also happens before every drawing.
    void fit();
    /// Where a pixel of the picture, counted from the lower left, lies on the canvas.
    Vec2 point_of(Vec2 pixel) const;

    /// The topmost object that a pointer at this point is meant for, and whether it takes input.
    struct Hit {
        Object* object = nullptr;
        bool reacts = true;
    };
    Hit hit(Vec2 point);

    /// Puts everything in place and collects what is visible.
    void build();
    void draw(Painter& painter) override;
    const Brush& brush() const { return brush_; }

  protected:
    void created() override { fit(); }
    void relink(const Clones& clones) override { clones.follow(camera); }

  private:
    template <class Each>
    void walk(Object& object, Box* parent, Vec2 parent_size, Sight sight, const Each& each);

    Brush brush_;
    Mesh mesh_;
    Parameters own_;
};

}  // namespace rt::ui

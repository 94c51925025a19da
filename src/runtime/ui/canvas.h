#pragma once

#include "runtime/camera.h"
#include "runtime/renderer.h"
#include "runtime/ui/box.h"
#include "runtime/ui/brush.h"

namespace rt::ui {

/// The sheet on which an interface is drawn: everything below its object that has a box. It fits
/// its camera, so that a unit of the canvas is a unit of the world there.
class Canvas : public Renderer {
  public:
    Canvas() = default;
    Canvas(const Canvas& other)
        : Renderer(other), reference(other.reference), camera(other.camera) {}

    /// Size for which its contents were drawn. All of it is in the picture; when that has another
    /// shape, the canvas is larger in one direction.
    Vec2 reference{1136, 640};
    Handle<Camera> camera;  ///< sees only this canvas; without one nobody fits and no pointer hits

    /// Width and height now.
    Vec2 size() const;
    /// Sizes box and camera; done by itself before every picture.
    void fit();
    /// Where a pixel of the picture, counted from the lower left, lies on the canvas.
    Vec2 point_of(Vec2 pixel) const;

    /// The topmost object that a pointer at this point is meant for, and whether it takes input.
    struct Hit {
        Object* object = nullptr;
        bool reacts = true;
    };
    Hit hit(Vec2 point);

    /// Puts everything in place and collects what is to be seen.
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

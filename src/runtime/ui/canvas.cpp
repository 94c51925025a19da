#include "runtime/ui/canvas.h"

#include <algorithm>

#include "runtime/texture.h"

namespace rt::ui {

Vec2 Canvas::size() const {
    const Vec2 picture = scene().picture;
    if (picture.x <= 0 || picture.y <= 0) return reference;
    return picture / std::min(picture.x / reference.x, picture.y / reference.y);
}

void Canvas::fit() {
    Box& box = box_of(object());
    box.anchor_max = box.anchor_min;
    box.stored_size = size();
    if (!camera) return;
    camera->orthographic = true;
    camera->size = box.stored_size.y / 2;
}

Vec2 Canvas::point_of(Vec2 pixel) const {
    return camera ? Vec2(camera->screen_to_world({pixel, 1})) : Vec2(0);
}

/// Positions all visible parts and calls `each` for them, from back to front.
template <class Each>
void Canvas::walk(Object& object, Box* parent, Vec2 parent_size, Sight sight, const Each& each) {
    if (!object.active()) return;
    Box* box = object.get<Box>();
    if (!box) return;
    for (BoxPart* part : box->parts()) {
        if (part->on()) part->fit();
    }
    const Vec2 size = box->size_within(parent_size);
    if (parent) box->place_within(parent, parent_size);
    for (BoxPart* part : box->parts()) {
        if (!part->on()) continue;
        part->affect(sight);
        part->arrange();
    }
    if (sight.opacity <= 0 && !each.sees_hidden) return;
    for (BoxPart* part : box->parts()) {
        if (part->on()) each(*part, sight);
    }
    for (Object* child : object.children()) walk(*child, box, size, sight, each);
}

namespace {

struct Painting {
    static constexpr bool sees_hidden = false;
    Brush& brush;

    void operator()(const BoxPart& part, const Sight& sight) const {
        brush.set_place(part.object().to_world(), sight);
        part.paint(brush);
    }
};

/// Later parts cover earlier ones, so the last hit is used.
struct Searching {
    static constexpr bool sees_hidden = true;
    Vec2 point;
    Canvas::Hit& hit;

    void operator()(const BoxPart& part, const Sight& sight) const {
        if (!sight.solid || !sight.window.contains(point)) return;
        if (part.catches(point)) hit = {&part.object(), sight.reacts};
    }
};

}  // namespace

Canvas::Hit Canvas::hit(Vec2 point) {
    Hit hit;
    fit();
    walk(object(), nullptr, size(), {}, Searching{point, hit});
    return hit;
}

void Canvas::build() {
    fit();
    brush_.clear();
    walk(object(), nullptr, size(), {}, Painting{brush_});
    brush_.fill(mesh_);
}

void Canvas::draw(Painter& painter) {
    build();
    for (std::size_t i = 0; i < mesh_.parts.size(); ++i) {
        const Brush::Batch& batch = brush_.batches()[i];
        own_.set("_MainTex", batch.texture);
        painter.draw(mesh_, mesh_.parts[i], *batch.material, own_, Mat4(1));
    }
}

}  // namespace rt::ui

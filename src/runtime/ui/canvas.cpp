#include "runtime/ui/canvas.h"

#include <algorithm>

#include "runtime/texture.h"

namespace rt::ui {

Vec2 Canvas::size() const {
    const Vec2 picture = scene().picture_size;
    if (picture.x <= 0 || picture.y <= 0) return reference_size;
    return picture / std::min(picture.x / reference_size.x, picture.y / reference_size.y);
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
void Canvas::walk(Object& object, Box* parent, Vec2 parent_size, InheritedState state,
                  const Each& each) {
    if (!object.active()) return;
    Box* box = object.get<Box>();
    if (!box) return;
    for (BoxPart* part : box->parts()) {
        if (part->is_enabled()) part->fit();
    }
    const Vec2 size = box->size_within(parent_size);
    if (parent) box->place_within(parent, parent_size);
    for (BoxPart* part : box->parts()) {
        if (!part->is_enabled()) continue;
        part->modify_inherited(state);
        part->arrange();
    }
    if (state.opacity <= 0 && !each.includes_hidden) return;
    for (BoxPart* part : box->parts()) {
        if (part->is_enabled()) each(*part, state);
    }
    for (Object* child : object.children()) walk(*child, box, size, state, each);
}

namespace {

struct PartPainter {
    static constexpr bool includes_hidden = false;
    Brush& brush;

    void operator()(const BoxPart& part, const InheritedState& state) const {
        brush.set_transform(part.object().to_world(), state);
        part.paint(brush);
    }
};

/// Later parts cover earlier ones, so the last hit is used.
struct HitTester {
    static constexpr bool includes_hidden = true;
    Vec2 point;
    Canvas::Hit& hit;

    void operator()(const BoxPart& part, const InheritedState& state) const {
        if (!state.blocks_pointers || !state.window.contains(point)) return;
        if (part.is_hit_by(point)) hit = {&part.object(), state.accepts_input};
    }
};

}  // namespace

Canvas::Hit Canvas::hit_test(Vec2 point) {
    Hit hit;
    fit();
    walk(object(), nullptr, size(), {}, HitTester{point, hit});
    return hit;
}

void Canvas::build() {
    fit();
    brush_.clear();
    walk(object(), nullptr, size(), {}, PartPainter{brush_});
    brush_.write_to(mesh_);
}

void Canvas::draw(Painter& painter) {
    build();
    for (std::size_t i = 0; i < mesh_.parts.size(); ++i) {
        const Brush::Batch& batch = brush_.batches()[i];
        overrides_.set("_MainTex", batch.texture);
        painter.draw(mesh_, mesh_.parts[i], *batch.material, overrides_, Mat4(1));
    }
}

}  // namespace rt::ui

/*
 * Lays out an interface and then either draws it or finds what is under a point. Both use the same
 * walk through the objects, `lay_out_and_visit`, with a different visitor, so hits match the
 * current layout even if nothing has been drawn since a change. For drawing, the visitor fills the
 * draw list, which is written to a mesh and drawn batch by batch.
 */
#include "runtime/ui/canvas.h"

#include <algorithm>

#include "runtime/texture.h"

namespace rt::ui {

Vec2 Canvas::size() const {
    const Vec2 framebuffer = scene().framebuffer_size;
    if (framebuffer.x <= 0 || framebuffer.y <= 0) return reference_size;
    // The smaller ratio keeps the whole reference area visible. For a reference of 1136 x 640 and
    // an image of 2272 x 1600, the ratios are 2 and 2.5, so the canvas is 1136 x 800.
    return framebuffer /
           std::min(framebuffer.x / reference_size.x, framebuffer.y / reference_size.y);
}

void Canvas::fit() {
    Box& box = box_of(object());
    // The anchor must be a point, so that `size_offset` is the size itself.
    box.anchor_max = box.anchor_min;
    box.size_offset = size();
    if (!camera) return;
    camera->orthographic = true;
    camera->size = box.size_offset.y / 2;
}

Vec2 Canvas::pixel_to_canvas(Vec2 pixel) const {
    return camera ? Vec2(camera->screen_to_world({pixel, 1})) : Vec2(0);
}

/// Positions all visible parts and calls `visit` for them, from back to front. If
/// `Visit::includes_hidden` is set, this includes fully transparent parts.
template <class Visit>
void Canvas::lay_out_and_visit(Object& object, Box* parent, Vec2 parent_size, InheritedState state,
                               const Visit& visit) {
    if (!object.active()) return;
    Box* box = object.get<Box>();
    // An object without a box also hides everything below it from the canvas.
    if (!box) return;
    // Fitting can change `size_offset`, so it has to come before the size is computed.
    for (BoxComponent* component : box->components()) {
        if (component->is_enabled()) component->fit_to_contents();
    }
    const Vec2 size = box->size_within(parent_size);
    if (parent) box->place_within(parent, parent_size);
    for (BoxComponent* component : box->components()) {
        if (!component->is_enabled()) continue;
        // `state` is a copy for this call, so changes reach this object and those below it, but
        // not its siblings. The enabled components all change it before the first one is visited.
        component->modify_inherited(state);
        component->arrange_children();
    }
    if (state.opacity <= 0 && !Visit::includes_hidden) return;
    for (BoxComponent* component : box->components()) {
        if (component->is_enabled()) visit(*component, state);
    }
    for (Object* child : object.children()) lay_out_and_visit(*child, box, size, state, visit);
}

namespace {

struct ComponentPainter {
    static constexpr bool includes_hidden = false;
    DrawList& draw_list;

    void operator()(const BoxComponent& component, const InheritedState& state) const {
        draw_list.set_transform_and_state(component.object().to_world(), state);
        component.paint(draw_list);
    }
};

/// Later parts cover earlier ones, so the last hit is used.
struct HitTester {
    static constexpr bool includes_hidden = true;
    Vec2 point;
    Canvas::Hit& hit;

    void operator()(const BoxComponent& component, const InheritedState& state) const {
        if (!state.blocks_pointers || !state.clip_area.contains(point)) return;
        // Elements that take no input still count as hits, and so cover what is behind them.
        if (component.is_hit_by(point)) hit = {&component.object(), state.accepts_input};
    }
};

}  // namespace

Canvas::Hit Canvas::hit_test(Vec2 point) {
    Hit hit;
    fit();
    lay_out_and_visit(object(), nullptr, size(), {}, HitTester{point, hit});
    return hit;
}

void Canvas::build_mesh() {
    fit();
    draw_list_.clear();
    lay_out_and_visit(object(), nullptr, size(), {}, ComponentPainter{draw_list_});
    draw_list_.write_to(mesh_);
}

void Canvas::draw(Painter& painter) {
    build_mesh();
    // The number of submeshes is the limit, because `batches()` can also contain unused batches at
    // its end.
    for (std::size_t i = 0; i < mesh_.submeshes.size(); ++i) {
        const DrawList::Batch& batch = draw_list_.batches()[i];
        overrides_.set("_MainTex", batch.texture);
        // The vertices are already in world space, so the transform is the identity.
        painter.draw(mesh_, mesh_.submeshes[i], *batch.material, overrides_, Mat4(1));
    }
}

}  // namespace rt::ui

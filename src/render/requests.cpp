#include "render/requests.h"

#include <algorithm>
#include <string>

#include "render/render_state.h"
#include "runtime/log.h"
#include "runtime/renderer.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Values for the parameters of `req_flush` and `g2d_req_init`.
constexpr bool kUnlessEmpty = false, kEvenIfEmpty = true;
constexpr int kNoSkippedLayers = 0;
constexpr std::uint32_t kIndicesPerQuad = 6;

void clear_requests(gameSystem& sys) {
    sys.req_cnt = sys.g3d_req_cnt = 0;
    if (!sys.draw) return;
    sys.draw->vertices.clear();
    sys.draw->batches.clear();
}

/// Calls `each(key, first quad, one past the last quad)` for every batch.
template <class Each>
void for_each_batch(const RenderState& render_state, Each each) {
    const auto quad_count = static_cast<std::uint32_t>(render_state.vertices.size() / 4);
    for (std::size_t i = 0; i < render_state.batches.size(); ++i) {
        const bool last = i + 1 == render_state.batches.size();
        each(render_state.batches[i].key, render_state.batches[i].first_quad,
             last ? quad_count : render_state.batches[i + 1].first_quad);
    }
}

/// Adds the current draw offset to the queued texts, which were queued without it.
void apply_text_offset(gameSystem& sys) {
    RenderState& render_state = *sys.draw;
    for_each_batch(render_state, [&](const BatchKey& key, std::uint32_t from, std::uint32_t to) {
        if (key.kind != BatchKey::text) return;
        for (std::uint32_t i = from * 4; i < to * 4; ++i) {
            render_state.vertices[i].position.x += sys.draw_ofx;
            render_state.vertices[i].position.y += sys.draw_ofy;
        }
    });
}

/// Replaces the layer's mesh with the queued quads, or adds them if the layer already has content
/// in this pass.
void fill_layer(gameSystem& sys, Layer& layer) {
    RenderState& render_state = *sys.draw;
    rt::MeshRenderer& renderer = *layer.renderer;
    rt::Mesh& mesh = *renderer.mesh;
    if (!layer.has_content) {
        mesh.vertices.clear();
        mesh.submeshes.clear();
        renderer.materials.clear();
    }
    const auto existing_quads = static_cast<std::uint32_t>(mesh.vertices.size() / 4);
    for_each_batch(render_state, [&](const BatchKey& key, std::uint32_t from, std::uint32_t to) {
        mesh.submeshes.push_back(
            {(existing_quads + from) * kIndicesPerQuad, (to - from) * kIndicesPerQuad});
        renderer.materials.push_back(makeMaterial(sys, key));
    });
    if (existing_quads == 0) {
        // Copies nothing: the next requests are queued in the mesh's old list.
        mesh.vertices.swap(render_state.vertices);
    } else {
        mesh.vertices.insert(mesh.vertices.end(), render_state.vertices.begin(),
                             render_state.vertices.end());
    }
    // The indices of a quad only depend on its position in the list, so only missing ones are
    // added.
    while (mesh.indices.size() / kIndicesPerQuad < mesh.vertices.size() / 4) {
        const auto next_quad = static_cast<std::uint32_t>(mesh.indices.size() / kIndicesPerQuad);
        mesh.add_quad_indices(next_quad * 4);
    }
    mesh.mark_changed();
    layer.has_content = !mesh.vertices.empty();
}

/// The value `kQuitClosed` only applies to the frame in which the dialog that asks whether to quit
/// was closed.
void forget_closed_quit_dialog(GameLib& app) {
    if (app.game_end_flg == kQuitClosed) app.game_end_flg = kNotQuitting;
}

void report_overload(const gameSystem& sys) {
    if (sys.req_cnt > kExpectedQuads)
        rt::log_once("drawing: a layer has more than " + std::to_string(kExpectedQuads) +
                     " requests");
    // `req_flush` doesn't go beyond the last layer. If that one is filled again, another layer
    // would have been needed.
    const bool is_last_layer_full =
        sys.draw->selected_layer == kLayers && sys.draw->layers[kLayers].has_content;
    if (sys.req_cnt > 0 && is_last_layer_full)
        rt::log_once("drawing: there is no layer 12, so its pictures are drawn on layer 11");
}

}  // namespace

void req_init(GameLib& app) {
    gameSystem& sys = *app.sys;
    sys.cam_layer = 1;
    sys.below_screens = 0;
    forget_closed_quit_dialog(app);
    clear_requests(sys);
    if (!sys.draw) return;
    sys.draw->last_filled_layer = 1;
    for (int i = 1; i <= kLayers; ++i) {
        Layer& layer = sys.draw->layers[i];
        layer.has_content = false;
        if (i == 1) continue;
        layer.camera_object->set_active(false);
        layer.mesh_object->set_active(false);
    }
}

void g2d_req_init(GameLib& app, float zoom, int layer) {
    gameSystem& sys = *app.sys;
    if (layer < 1 || layer > kLayers) layer = sys.cam_layer;
    if (!sys.draw) return;
    sys.draw->selected_layer = layer;
    g2d_camera_init(sys, layer, zoom);
    sys.draw->layers[layer].camera_object->set_active(true);
    sys.draw->layers[layer].mesh_object->set_active(true);
}

void req_flush(GameLib& app, bool isForceFlush, int add_layer) {
    gameSystem& sys = *app.sys;
    const bool is_empty = sys.req_cnt == 0 && sys.g3d_req_cnt == 0;
    if (sys.draw) {
        report_overload(sys);
        apply_text_offset(sys);
        fill_layer(sys, sys.draw->layers[sys.draw->selected_layer]);
        if (!is_empty || isForceFlush) sys.draw->last_filled_layer = sys.cam_layer;
    }
    clear_requests(sys);
    if (is_empty && !isForceFlush) return;
    const int next = sys.cam_layer + 1;
    const bool can_skip = add_layer > 0 && next + add_layer <= kLayers;
    sys.cam_layer = std::min(can_skip ? next + add_layer : next, kLayers);
}

void raise_ui_screens(GameLib& app) { app.sys->below_screens = app.sys->cam_layer; }

void draw_above_screens(GameLib& app, const std::function<void()>& draw) {
    constexpr int kOverlayLayer = 9;
    const gameSystem& sys = *app.sys;
    req_flush(app, kUnlessEmpty, kNoSkippedLayers);
    g2d_req_init(app, sys.layer_zoom[kOverlayLayer], kOverlayLayer);
    draw();
    req_flush(app, kUnlessEmpty, kNoSkippedLayers);
    g2d_req_init(app, sys.layer_zoom[sys.cam_layer], kCurrentLayer);
}

void req_end(GameLib& app, bool is_screen_open) {
    gameSystem& sys = *app.sys;
    if (is_screen_open && get(app, saved::option_tap_effect) != 0) {
        // Enables the last layer, which shows tap effects.
        sys.cam_layer = kLayers;
        g2d_req_init(app, sys.layer_zoom[kLayers], kCurrentLayer);
        req_flush(app, kEvenIfEmpty, kNoSkippedLayers);
    }
    if (sys.draw) sys.end_cam_layer = sys.draw->last_filled_layer;
}

void set_draw_ofs(GameLib& app, float ofx, float ofy) {
    app.sys->draw_ofx = ofx;
    app.sys->draw_ofy = ofy;
}

void set_pofs(GameLib& app, float ofs) { app.sys->pofs = ofs; }

}  // namespace seirinki

#include "render/layers.h"

#include <algorithm>
#include <limits>
#include <string>

#include "render/clip.h"
#include "render/render_state.h"
#include "runtime/camera.h"
#include "runtime/renderer.h"
#include "runtime/resources.h"
#include "runtime/text/font.h"

namespace seirinki {
namespace {

// Leaves room for effects between the camera and the pictures.
constexpr float kCameraDistance = 12400;

rt::Object& find_or_create(rt::Scene& scene, const std::string& name) {
    rt::Object* found = scene.find(name);
    return found ? *found : scene.create(name);
}

template <class T>
T& get_or_add(rt::Object& object) {
    T* found = object.get<T>();
    return found ? *found : object.add<T>();
}

Layer make_layer(rt::Scene& scene, int number) {
    Layer layer;
    rt::Object& camera_object = find_or_create(scene, "camera " + std::to_string(number));
    rt::Camera& camera = get_or_add<rt::Camera>(camera_object);
    // The lowest layer clears the previous frame. The others are drawn over it.
    camera.clear = number == 1 ? rt::Camera::Clear::colour : rt::Camera::Clear::depth;
    camera.depth = static_cast<float>(number) * 10;
    camera.mask = 1u << number;
    layer.camera_object = camera_object;
    layer.camera = camera;

    rt::Object& mesh_object = scene.create("mesh " + std::to_string(number));
    mesh_object.set_layer(number);
    auto& renderer = mesh_object.add<rt::MeshRenderer>();
    renderer.mesh = std::make_shared<rt::Mesh>();
    // The mesh is drawn first, so that the layer's effects appear above it.
    renderer.sort_layer = std::numeric_limits<int>::min();
    layer.mesh_object = mesh_object;
    layer.renderer = renderer;
    return layer;
}

PatternLists load_pattern_lists(const rt::Resources& resources) {
    const std::string text = resources.text("pictures/patterns", ".txt");
    try {
        return PatternLists(text);
    } catch (const std::runtime_error& error) {
        throw std::runtime_error("pictures/patterns.txt: " + std::string(error.what()));
    }
}

/// Sets the size of the virtual screen, and resets the clip rectangle to the whole screen.
void set_canvas_size(gameSystem& sys, int w, int h) {
    sys.disp_width = w;
    sys.disp_height = h;
    sys.clip_x = -sys.screen_ofx - kSideMargin;
    sys.clip_y = -sys.screen_ofy;
    sys.clip_w = sys.screen_width + 2 * kSideMargin;
    sys.clip_h = sys.screen_height;
}

}  // namespace

void g2d_init(GameLib& app, rt::Scene& scene, rt::Resources& resources, int w, int h) {
    gameSystem& sys = *app.sys;
    sys.draw = std::make_shared<RenderState>();
    RenderState& render_state = *sys.draw;
    render_state.scene = &scene;
    render_state.resources = &resources;
    render_state.pattern_lists = load_pattern_lists(resources);
    render_state.font = rt::Font::load(resources);
    render_state.vertices.reserve(kExpectedQuads * 4);
    for (int i = 1; i <= kLayers; ++i) render_state.layers[i] = make_layer(scene, i);
    sys.layer_zoom.fill(1);
    sys.shared_data.all_img.fill(-1);
    sys.pofs = 0;
    set_canvas_size(sys, w, h);
    sys.clip_enable_flg = true;
    cameraReset(app);
}

namespace {

/// Notes for which screen and zoom a layer's camera is set up. Returns false if nothing has changed
/// since the last call.
bool note_camera_setup(gameSystem& sys, int layer, float zoom) {
    const auto middle_x = static_cast<float>(sys.disp_width / 2),
               middle_y = static_cast<float>(sys.disp_height / 2);
    const Vec2 pixels = sys.draw->scene->framebuffer_size;
    const bool is_up_to_date =
        sys.isCamChkStart && sys.draw->layers[layer].fitted_size == pixels &&
        sys.gcam_zomm_keep[layer] == zoom && sys.gcam_orthographic_mode[layer] &&
        sys.gcam_keepCamPosX[layer] == middle_x && sys.gcam_keepCamPosY[layer] == middle_y;
    sys.gcam_zomm_keep[layer] = zoom;
    sys.gcam_orthographic_mode[layer] = true;
    sys.gcam_keepCamPosX[layer] = middle_x;
    sys.gcam_keepCamPosY[layer] = middle_y;
    sys.draw->layers[layer].fitted_size = pixels;
    return !is_up_to_date;
}

/// Centres the virtual screen in the window, as large as possible. Returns its area as fractions of
/// the window.
rt::Rect fit_virtual_screen(gameSystem& sys) {
    const Vec2 pixels = sys.draw->scene->framebuffer_size;
    const Vec2 units(sys.disp_width, sys.disp_height);
    sys.view_scale = std::min(pixels.x / units.x, pixels.y / units.y);
    const Vec2 displayed_size = units * sys.view_scale;
    sys.view_x = (pixels.x - displayed_size.x) / 2;
    sys.view_y = (pixels.y - displayed_size.y) / 2;
    return {sys.view_x / pixels.x, sys.view_y / pixels.y, displayed_size.x / pixels.x,
            displayed_size.y / pixels.y};
}

}  // namespace

void g2d_camera_init(gameSystem& sys, int layer, float zoom) {
    const bool has_changed = note_camera_setup(sys, layer, zoom);
    if (!has_changed) return;
    const int middle_x = sys.disp_width / 2, middle_y = sys.disp_height / 2;
    rt::Camera& camera = *sys.draw->layers[layer].camera;
    camera.viewport = fit_virtual_screen(sys);
    camera.orthographic = true;
    camera.size = static_cast<float>(middle_y) / zoom;  // half the height of the view
    camera.near = 0.3f;
    camera.far = kCameraDistance + 100;
    // Rotating the camera by 180 degrees around its horizontal axis makes the y axis point down.
    // Rotating it around the vertical axis instead shows the picture upside down.
    camera.object().set_position({middle_x, middle_y, kCameraDistance});
    camera.object().set_rotation(sys.screen_rotate ? Quat(0, 0, 1, 0) : Quat(0, 1, 0, 0));
}

void cameraReset(GameLib& app) { app.sys->gcam_zomm_keep.fill(0); }

void fit_layers(GameLib& app) {
    gameSystem& sys = *app.sys;
    set_canvas_size(sys, sys.screen_width, sys.screen_height);
    for (int i = 1; i <= kLayers; ++i) {
        const float zoom = sys.gcam_zomm_keep[i];
        const bool is_visible = sys.draw && sys.draw->layers[i].camera_object->active();
        if (is_visible && zoom > 0) g2d_camera_init(sys, i, zoom);
    }
}

void g2d_camera_disable(GameLib& app) {
    for (int i = 2; i <= kLayers; ++i) {  // layer 1 stays on
        if (app.sys->draw) app.sys->draw->layers[i].camera->set_enabled(false);
    }
}

void g2d_camera_enable(GameLib& app) {
    for (int i = 1; i <= kLayers; ++i) {
        if (app.sys->draw) app.sys->draw->layers[i].camera->set_enabled(true);
    }
}

rt::Object* layer_camera(GameLib& app, int layer) {
    if (!app.sys->draw || layer < 1 || layer > kLayers) return nullptr;
    return app.sys->draw->layers[layer].camera_object.get();
}

}  // namespace seirinki

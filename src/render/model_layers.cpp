#include "render/model_layers.h"

#include <algorithm>

#include "render/models.h"
#include "render/render_state.h"
#include "runtime/camera.h"

namespace seirinki {
namespace {

/// Returns the camera's position while it shakes. It repeats four steps: up, back, right and
/// slightly down, back.
Vec3 next_shaken_position(gameSystem& sys, Vec3 position) {
    if (!sys.cam_shake_flg) return position;
    constexpr int kFramesPerStep = 2;
    const int phase = sys.cam_shake_time / kFramesPerStep % 4;
    ++sys.cam_shake_time;
    if (phase == 0) return position + Vec3(0, 0.1f, 0);
    if (phase == 2) return position + Vec3(0.2f, -0.1f, 0);
    return position;
}

/// Returns half the height of the orthographic camera's view, which is larger on tall screens.
float orthographic_size(const gameSystem& sys) {
    constexpr float kDefaultSize = 3, kTallRatio = 2.0f / 3, kGrowth = 3;
    const float ratio = static_cast<float>(sys.screen_height) / sys.screen_width;
    return kDefaultSize + std::max(0.0f, ratio - kTallRatio) * kGrowth;
}

}  // namespace

void g3d_req_init(GameLib& app, bool orthographic) {
    gameSystem& sys = *app.sys;
    if (!sys.draw) return;
    const int layer_index = sys.cam_layer;
    Layer& layer = sys.draw->layers[layer_index];
    g2d_camera_init(sys, layer_index, 1);  // covers the same part of the screen as 2D layers
    // Makes the next 2D drawing on this layer adapt the camera again.
    sys.gcam_zomm_keep[layer_index] = 0;
    sys.draw->selected_layer = layer_index;
    rt::Camera& camera = *layer.camera;
    camera.orthographic = orthographic;
    camera.size = orthographic_size(sys);
    camera.near = 0.3f;
    camera.far = 1000;
    camera.object().set_position({0, 0, 0});
    camera.object().set_rotation({1, 0, 0, 0});
    layer.camera_object->set_active(true);
    layer.mesh_object->set_active(true);
}

void draw3d_camera(GameLib& app, Vec3 cam, const Quat& rot, float fov) {
    gameSystem& sys = *app.sys;
    if (!sys.draw) return;
    rt::Camera& camera = *sys.draw->layers[sys.draw->selected_layer].camera;
    // Keeps the edges of the scene out of view while the camera shakes.
    constexpr float kShakeZoom = 0.97f;
    camera.field_of_view = sys.cam_shake_flg ? fov * kShakeZoom : fov;
    camera.object().set_position(next_shaken_position(sys, cam));
    camera.object().set_rotation(rot);
}

void g3d_req(GameLib& app, int slot) { g3d_req(app, model_object(app, slot)); }

void g3d_req(GameLib& app, rt::Object* obj) {
    if (!obj) return;
    if (obj->layer() != app.sys->cam_layer) obj->set_layer_recursively(app.sys->cam_layer);
    ++app.sys->g3d_req_cnt;
}

bool hard_shadow_chk(std::string_view chip) {
    constexpr std::string_view kWeakChips[] = {"Tegra", "Adreno (TM) 205", "Adreno (TM) 220",
                                               "PowerVR"};
    return std::ranges::none_of(kWeakChips,
                                [&](auto name) { return chip.find(name) != chip.npos; });
}

void g3d_del_req(GameLib& app, int slot) {
    if (rt::Object* object = model_object(app, slot)) object->set_layer_recursively(kHiddenLayer);
}

void hide_models(GameLib& app) {
    for (int slot = 0; slot < kModelSlots; ++slot) g3d_del_req(app, slot);
}

}  // namespace seirinki

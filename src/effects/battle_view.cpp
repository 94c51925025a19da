#include "effects/battle_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/easing.h"
#include "effects/effect_state.h"
#include "effects/picture_effects.h"
#include "render/layers.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kJoltFrames = 30, kOpeningFrames = 60;

/// Returns by how many degrees to narrow the field of view after a hit. The value is highest
/// directly after the hit and decreases with every call, so call this once per frame. The field of
/// view is never widened, because that would show the area outside the background.
float next_jolt_degrees(CameraState& state) {
    constexpr float kMaxNarrowing = 0.5f;
    if (state.jolt_frames == 0) return 0;
    const float passed = static_cast<float>(kJoltFrames - state.jolt_frames) / kJoltFrames;
    --state.jolt_frames;
    return kMaxNarrowing * (1 - Easing::CircOut(passed, 1, 0, 1));
}

/// Returns the screen position of a point, relative to the centre of the screen. 1 = half the
/// height of the screen.
Vec2 view_position(const BattleCamera& camera, const Vec3& point) {
    const Vec3 relative = glm::conjugate(camera.rotation) * (point - camera.position);
    return Vec2(relative.x, relative.y) /
           (relative.z * std::tan(glm::radians(camera.field_of_view) / 2));
}

/// Returns how far a zoomed-in view can be shifted to the side and up or down without showing
/// anything outside the normal view.
Vec2 max_shift(float zoom, float aspect_ratio) {
    const float vertical = 1 - 1 / zoom;
    return {vertical * aspect_ratio, vertical};
}

/// Returns the point of the normal view that is in the centre of the screen after zooming in. With
/// a moderate zoom, the target of the zoom keeps its position on the screen, but the feet of the
/// first party member always stay above the party's windows. With a strong zoom, the target moves
/// to the centre of the screen.
Vec2 zoomed_view_centre(const Vec2& target, float zoom, float aspect_ratio) {
    constexpr float kFeetY = -0.6f, kPanelsY = -0.74f, kBelowCentre = 0.15f;
    constexpr float kCentringStartZoom = 1.3f, kCentringEndZoom = 1.7f;
    const Vec2 limit = max_shift(zoom, aspect_ratio);
    Vec2 default_centre = target * (1 - 1 / zoom);  // keeps the target where it is on the screen
    // With this centre, the feet are directly above the windows.
    const float highest_centre = kFeetY - kPanelsY / zoom;
    default_centre.y = std::min(default_centre.y, highest_centre);
    const Vec2 target_centre = glm::clamp(target - Vec2(0, kBelowCentre / zoom), -limit, limit);
    return glm::mix(default_centre, target_centre,
                    glm::smoothstep(kCentringStartZoom, kCentringEndZoom, zoom));
}

/// Returns how far the zoomed-in view can be tilted, in radians, without showing anything outside
/// the normal view.
float max_tilt(const Vec2& view_centre, float zoom, float aspect_ratio) {
    constexpr float kMaxTilt = 0.3f;
    const Vec2 margin = max_shift(zoom, aspect_ratio) - glm::abs(view_centre);
    return std::clamp(zoom * std::min(margin.y / aspect_ratio, margin.x), 0.0f, kMaxTilt);
}

/// Moves the camera one frame closer to the zoom, position and tilt that effects have requested.
void follow_requests(CameraState& state) {
    constexpr float kZoomTolerance = 0.001f;
    const float follow_rate = state.opening_frames > 0 ? 0.07f : 0.14f;
    if (state.opening_frames > 0) --state.opening_frames;
    // Effects request their zoom and tilt anew in every frame, so the requests are cleared here.
    const float wanted_zoom = std::exchange(state.wanted_zoom, 1);
    state.zoom += (wanted_zoom - state.zoom) * follow_rate;
    if (std::abs(state.zoom - 1) < kZoomTolerance) {
        state.zoom = 1;
        state.target = state.wanted_target;
    } else if (wanted_zoom > 1) {
        state.target += (state.wanted_target - state.target) * follow_rate;
    }
    // The software renderer is much faster without a tilt, so a very small remaining tilt is set to
    // 0.
    constexpr float kMinTilt = 0.1f;
    const float wanted_tilt = std::exchange(state.wanted_tilt, 0.0f);
    state.tilt += (wanted_tilt - state.tilt) * follow_rate;
    if (wanted_tilt == 0 && std::abs(state.tilt) < kMinTilt) state.tilt = 0;
}

/// Returns the camera after zooming in. It moves sideways instead of turning. This keeps the
/// perspective, so that the result looks like an enlarged part of the normal view.
BattleCamera zoomed_camera(BattleCamera camera, const CameraState& state, float aspect_ratio) {
    const Vec2 view_centre =
        zoomed_view_centre(view_position(camera, state.target), state.zoom, aspect_ratio);
    const float depth = (glm::conjugate(camera.rotation) * (state.target - camera.position)).z;
    const float half_height = depth * std::tan(glm::radians(camera.field_of_view) / 2);
    const float tilt_limit = max_tilt(view_centre, state.zoom, aspect_ratio);
    const float tilt_angle = std::clamp(glm::radians(state.tilt), -tilt_limit, tilt_limit);
    camera.position += camera.rotation * Vec3(view_centre * half_height, 0);
    camera.rotation = camera.rotation * glm::angleAxis(tilt_angle, Vec3(0, 0, 1));
    camera.field_of_view /= state.zoom;
    return camera;
}

void set_colours_inverted(GameLib& app, bool on) {
    rt::Object* camera = layer_camera(app, kMapLayer);
    if (auto* invert = camera ? camera->get<InvertColor>() : nullptr) invert->set_enabled(on);
}

/// Restores the normal colours once `invert_colours` is over.
void count_down_inversion(GameLib& app, CameraState& state) {
    if (state.inverted_frames == 0) return;
    --state.inverted_frames;
    if (state.inverted_frames == 0) set_colours_inverted(app, false);
}

}  // namespace

BattleCamera update_battle_camera(GameLib& app) {
    const gameSystem& sys = *app.sys;
    BattleCamera camera{sys._cam, sys._rot, sys.field_of_view};
    if (!sys.effects) return camera;
    CameraState& state = sys.effects->camera;
    count_down_inversion(app, state);
    follow_requests(state);
    const float aspect_ratio =
        static_cast<float>(sys.screen_width) / static_cast<float>(sys.screen_height);
    if (state.zoom > 1) camera = zoomed_camera(camera, state, aspect_ratio);
    camera.field_of_view -= next_jolt_degrees(state);
    return camera;
}

void start_opening_shot(GameLib& app, const Vec3& enemies_centre) {
    constexpr float kOpeningZoom = 1.5f;
    if (!app.sys->effects) return;
    CameraState& state = app.sys->effects->camera;
    state.target = state.wanted_target = enemies_centre;
    state.zoom = kOpeningZoom;
    state.opening_frames = kOpeningFrames;
}

float opening_whiteness(const GameLib& app) {
    constexpr int kWhiteFrames = 18;
    if (!app.sys->effects) return 0;
    const int white_frames_left =
        app.sys->effects->camera.opening_frames - (kOpeningFrames - kWhiteFrames);
    return static_cast<float>(std::max(white_frames_left, 0)) / kWhiteFrames;
}

float camera_zoom(const GameLib& app) {
    return app.sys->effects ? std::max(app.sys->effects->camera.zoom, 1.0f) : 1;
}

void zoom_camera(GameLib& app, const Vec3& target, float zoom) {
    constexpr float kNoZoom = 1, kMaxZoom = 3;
    if (!app.sys->effects) return;
    app.sys->effects->camera.wanted_target = target;
    app.sys->effects->camera.wanted_zoom = std::clamp(zoom, kNoZoom, kMaxZoom);
}

void tilt_camera(GameLib& app, float degrees) {
    if (app.sys->effects) app.sys->effects->camera.wanted_tilt = degrees;
}

void set_stage_darkness(GameLib& app, float amount) {
    if (app.sys->effects) app.sys->effects->camera.darkness = amount;
}

float stage_darkness(const GameLib& app) {
    return app.sys->effects ? app.sys->effects->camera.darkness : 0;
}

void invert_colours(GameLib& app, int frames) {
    if (!app.sys->effects) return;
    app.sys->effects->camera.inverted_frames = 1 + frames;  // this frame and the next ones
    set_colours_inverted(app, true);
}

void reset_battle_camera(GameLib& app) {
    if (!app.sys->effects) return;
    app.sys->effects->camera = {};
    set_colours_inverted(app, false);
}

void HitCameraReq(GameLib& app) {
    if (app.sys->effects) app.sys->effects->camera.jolt_frames = kJoltFrames;
}

}  // namespace seirinki

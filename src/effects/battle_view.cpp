#include "effects/battle_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/easing.h"
#include "effects/effect_work.h"
#include "effects/picture_effects.h"
#include "render/layers.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kJolt = 30, kOpening = 60;  ///< durations in frames

/// Returns by how many degrees to narrow the field of view after a hit. The value is highest
/// directly after the hit and decreases with every frame. The field of view is never widened,
/// because that would show the area outside the background.
float jolt(ViewWork& work) {
    constexpr float kNarrower = 0.5f;
    if (work.jolt == 0) return 0;
    const float passed = static_cast<float>(kJolt - work.jolt--) / kJolt;
    return kNarrower * (1 - Easing::CircOut(passed, 1, 0, 1));
}

/// Returns the screen position of a point, relative to the centre of the screen. 1 = half the
/// height of the screen.
Vec2 seen_at(const BattleView& view, const Vec3& place) {
    const Vec3 seen = glm::conjugate(view.turn) * (place - view.place);
    return Vec2(seen.x, seen.y) / (seen.z * std::tan(glm::radians(view.lens) / 2));
}

/// Returns the point of the normal view that is in the centre of the screen after zooming in. With
/// a moderate zoom, the target of the zoom keeps its position on the screen, but the feet of the
/// first party member always stay above the party's windows. With a strong zoom, the target moves
/// to the centre of the screen.
Vec2 middle_of_closer(const Vec2& place, float closer, float wide) {
    constexpr float kFeet = -0.6f, kPanels = -0.74f, kOverMiddle = 0.15f;
    constexpr float kNear = 1.3f, kClose = 1.7f;
    const float room = 1 - 1 / closer;
    Vec2 usual = place * room;
    usual.y = std::min(usual.y, kFeet - kPanels / closer);
    const Vec2 most(room * wide, room);
    const Vec2 centred = glm::clamp(place - Vec2(0, kOverMiddle / closer), -most, most);
    return glm::mix(usual, centred, glm::smoothstep(kNear, kClose, closer));
}

/// Returns how far the zoomed-in view can be tilted, in radians, without showing anything outside
/// the normal view.
float most_tilt(const Vec2& middle, float closer, float wide) {
    constexpr float kMost = 0.3f;
    const float above = 1 - 1 / closer - std::abs(middle.y);
    const float beside = (1 - 1 / closer) * wide - std::abs(middle.x);
    return std::clamp(closer * std::min(above / wide, beside), 0.0f, kMost);
}

void show_negative(GameLib& app, bool on) {
    rt::Object* camera = layer_camera(app, 1);
    if (auto* invert = camera ? camera->get<InvertColor>() : nullptr) invert->set_on(on);
}

}  // namespace

BattleView battle_view(GameLib& app) {
    const gameSystem& sys = *app.sys;
    BattleView view{sys._cam, sys._rot, sys.field_of_view};
    if (!sys.effects) return view;
    ViewWork& work = sys.effects->view;
    if (work.negative > 0 && --work.negative == 0) show_negative(app, false);
    constexpr float kThere = 0.001f;
    const float glides = work.opening > 0 ? 0.07f : 0.14f;
    if (work.opening > 0) --work.opening;
    const float wanted = std::exchange(work.wanted, 1);
    work.closer += (wanted - work.closer) * glides;
    if (std::abs(work.closer - 1) < kThere) {
        work.closer = 1;
        work.towards = work.asked;
    } else if (wanted > 1) {
        work.towards += (work.asked - work.towards) * glides;
    }
    // The software renderer is much faster without a tilt, so a very small remaining tilt is set to
    // 0.
    constexpr float kUpright = 0.1f;
    const float lies = std::exchange(work.wanted_tilt, 0.0f);
    work.tilt += (lies - work.tilt) * glides;
    if (lies == 0 && std::abs(work.tilt) < kUpright) work.tilt = 0;
    if (work.closer <= 1) return view.lens -= jolt(work), view;
    // The camera moves sideways instead of turning. This keeps the perspective, so that the result
    // looks like an enlarged part of the normal view.
    const float wide = static_cast<float>(sys.screen_width) / static_cast<float>(sys.screen_height);
    const Vec2 middle = middle_of_closer(seen_at(view, work.towards), work.closer, wide);
    const float far = (glm::conjugate(view.turn) * (work.towards - view.place)).z;
    const float half = far * std::tan(glm::radians(view.lens) / 2);
    const float most = most_tilt(middle, work.closer, wide);
    const float tilted = std::clamp(glm::radians(work.tilt), -most, most);
    view.place += view.turn * Vec3(middle * half, 0);
    view.turn = view.turn * glm::angleAxis(tilted, Vec3(0, 0, 1));
    view.lens = view.lens / work.closer - jolt(work);
    return view;
}

void open_view(GameLib& app, const Vec3& enemies) {
    constexpr float kClose = 1.5f;
    if (!app.sys->effects) return;
    ViewWork& work = app.sys->effects->view;
    work.towards = work.asked = enemies;
    work.closer = kClose;
    work.opening = kOpening;
}

float opening_light(const GameLib& app) {
    constexpr int kWhite = 18;  // frames
    if (!app.sys->effects) return 0;
    const int left = app.sys->effects->view.opening - (kOpening - kWhite);
    return static_cast<float>(std::max(left, 0)) / kWhite;
}

float closeness(const GameLib& app) {
    return app.sys->effects ? std::max(app.sys->effects->view.closer, 1.0f) : 1;
}

void lean(GameLib& app, const Vec3& towards, float closer) {
    if (!app.sys->effects) return;
    app.sys->effects->view.asked = towards;
    app.sys->effects->view.wanted = std::clamp(closer, 1.0f, 3.0f);
}

void tilt(GameLib& app, float degrees) {
    if (app.sys->effects) app.sys->effects->view.wanted_tilt = degrees;
}

void set_darkness(GameLib& app, float share) {
    if (app.sys->effects) app.sys->effects->view.darkness = share;
}

float darkness(const GameLib& app) {
    return app.sys->effects ? app.sys->effects->view.darkness : 0;
}

void flash_negative(GameLib& app, int frames) {
    if (!app.sys->effects) return;
    app.sys->effects->view.negative = frames + 1;
    show_negative(app, true);
}

void end_battle_view(GameLib& app) {
    if (!app.sys->effects) return;
    app.sys->effects->view = {};
    show_negative(app, false);
}

void HitCameraReq(GameLib& app) {
    if (app.sys->effects) app.sys->effects->view.jolt = kJolt;
}

}  // namespace seirinki

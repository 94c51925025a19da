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

constexpr int kJolt = 30, kOpening = 60;  ///< frames

/// How much narrower the lens is after a blow: at once, and less with every frame. A wider one
/// would see beyond the background.
float jolt(ViewWork& work) {
    constexpr float kNarrower = 0.5f;
    if (work.jolt == 0) return 0;
    const float passed = static_cast<float>(kJolt - work.jolt--) / kJolt;
    return kNarrower * (1 - Easing::CircOut(passed, 1, 0, 1));
}

/// Moves the place that the camera leans to so far down that the party's first keeps its feet above
/// the panels.
Vec3 above_panels(const BattleView& view, const Vec3& place, float closer) {
    constexpr float kFeet = 512, kPanels = 556, kMiddle = 320;  // dots from above
    const Vec3 seen = glm::conjugate(view.turn) * (place - view.place);
    const float dots = kMiddle / (std::tan(glm::radians(view.lens) / 2) * seen.z);
    const float y = kMiddle - seen.y * dots;
    const float lowest = (kFeet * closer - kPanels) / (closer - 1);
    return place - view.turn * Vec3(0, std::max(lowest - y, 0.0f) / dots, 0);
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
    // The place leant to stays where it is on the screen, so that the edges only come nearer.
    if (work.closer <= 1) return view.lens -= jolt(work), view;
    const Vec3 way = above_panels(view, work.towards, work.closer) - view.place;
    const Vec3 ahead = view.turn * Vec3(0, 0, 1);
    view.place += (way - ahead * glm::dot(way, ahead)) * (1 - 1 / work.closer);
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

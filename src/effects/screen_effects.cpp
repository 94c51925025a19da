#include "effects/screen_effects.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "effects/effect_work.h"
#include "effects/fogs.h"
#include "field/actors/hits.h"
#include "render/draw_work.h"
#include "render/layers.h"
#include "runtime/machine.h"
#include "script/marks.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

template <class T>
void add(rt::Object& camera) {
    if (!camera.get<T>()) camera.add<T>().set_on(false);
}

constexpr ScreenEffect kMoved[]{ScreenEffect::twirl, ScreenEffect::vortex, ScreenEffect::vignette,
                                ScreenEffect::heat, ScreenEffect::trail};

/// An effect of the camera, and its strength if it can be changed gradually.
struct Part {
    PictureEffect* effect = nullptr;
    float* value = nullptr;
};

Part part_of(rt::Object& camera, ScreenEffect kind) {
    switch (kind) {
        case ScreenEffect::twirl: {
            Twirl* twirl = camera.get<Twirl>();
            return {twirl, twirl ? &twirl->angle : nullptr};
        }
        case ScreenEffect::vortex: {
            Vortex* vortex = camera.get<Vortex>();
            return {vortex, vortex ? &vortex->angle : nullptr};
        }
        case ScreenEffect::vignette: {
            Vignette* vignette = camera.get<Vignette>();
            return {vignette, vignette ? &vignette->intensity : nullptr};
        }
        case ScreenEffect::heat: {
            HeatFog* heat = camera.get<HeatFog>();
            return {heat, heat ? &heat->power : nullptr};
        }
        case ScreenEffect::trail: {
            Trail* trail = camera.get<Trail>();
            return {trail, trail ? &trail->strength : nullptr};
        }
        case ScreenEffect::sepia:
            return {camera.get<SepiaTone>()};
        case ScreenEffect::invert:
            return {camera.get<InvertColor>()};
    }
    return {};
}

/// Changes an effect's strength by one step. Returns true when it has reached its target.
bool move(const Part& part, MovingEffect& moving) {
    if (moving.frames-- > 0) {
        *part.value += moving.step;
        return false;
    }
    *part.value = moving.target;
    if (moving.target == 0) part.effect->set_on(false);
    return true;
}

/// Whether a visible character other than the leader is walking. A cross-fade would show that
/// character twice.
bool others_walk(const GameLib& app, const std::bitset<kFieldCharacters>& seen) {
    for (int num = 0; num < kFieldCharacters; ++num) {
        const bool walks = num != app.plyIdx && seen[num] && !arrived(app, num);
        if (walks && in_view(app, num, app.gchr_x[num], app.gchr_y[num])) return true;
    }
    return false;
}

/// Fades characters in and out when a scene or a conversation makes them appear or disappear. While
/// the screen is covered, this happens immediately. A leader who keeps walking isn't faded.
void dissolve_people(GameLib& app, rt::Object& camera) {
    constexpr int kFrames = 14, kAfterwards = 3;
    Dissolve* dissolve = camera.get<Dissolve>();
    if (!dissolve) return;
    FieldShown& last = app.sys->effects->field;
    FieldShown now{get(app, place::map), get(app, scene_people)};
    for (int num = 0; num < kFieldCharacters; ++num) {
        now.people[num] = gchr_chk_life(app, num);
        now.seen[num] = now.people[num] && app.gchr_image_num[num] > 0 && app.gchr_alpha[num] > 0;
    }
    now.told = app.scr_msg_idx != -1 ? 0 : last.told + 1;
    // Don't start a fade when invisible characters, such as trigger areas, appear or disappear.
    // During a fade, walking characters are visible twice.
    const auto changed = (now.people ^ last.people) & (now.seen | last.seen);
    const bool changes =
        now.scene != last.scene || changed.any() || (last.leapt && !others_walk(app, now.seen));
    if (now.map != last.map || screen_is_closed(app))
        now.frames = 0;
    else if (last.frames > 0)
        now.frames = last.frames - 1;
    else if (changes && now.told <= kAfterwards)
        now.frames = kFrames;
    now.view = now.frames > 0 ? last.view : Vec2(app.scr_x, app.scr_y);
    now.zoom = now.frames > 0 ? last.zoom : app.sys->layer_zoom[1];
    const int leader = app.plyIdx;
    const Vec2 here(app.gchr_x[leader], app.gchr_y[leader]);
    const bool seen = gchr_chk_life(app, leader) && !has(app, leader, flag::hidden) &&
                      app.gchr_alpha[leader] == 100 && !get(app, place::split_view);
    now.leader = now.frames > 0 ? last.leader : here;
    now.led = now.frames > 0 ? last.led : seen;
    last = now;
    const gameSystem& sys = *app.sys;
    const Vec2 dot = Vec2(sys.view_scale, -sys.view_scale) / Vec2(sys.draw->scene->picture);
    const Vec2 view(app.scr_x, app.scr_y), way = (view - now.view) * now.zoom * dot;
    dissolve->moved = rt::Vec4(way, now.zoom / sys.layer_zoom[1], 0);
    // A longer distance means that the leader was moved, not that the leader walked.
    constexpr float kSteps = 2.5F * kCell;
    const Vec2 walk = here - now.leader;
    const float steps = std::hypot(walk.x, walk.y);
    // Only exclude the leader from the fade while walking. If the leader stands still, the excluded
    // area would cut off parts of the characters nearby, such as their heads.
    const bool walks = seen && now.led && steps > 0 && steps < kSteps;
    const Vec2 middle = view + Vec2(sys.screen_width, sys.screen_height) / 2.0F - Vec2(30, 15);
    const auto on_picture = [&](Vec2 at) {
        return Vec2(0.5F) + (at - middle) * sys.layer_zoom[1] * dot;
    };
    dissolve->leader = rt::Vec4(on_picture(here), on_picture(now.leader));
    dissolve->body = walks ? Vec2(34, 48) * sys.layer_zoom[1] * Vec2(dot.x, -dot.y) : Vec2(0);
    dissolve->share = static_cast<float>(now.frames) / kFrames;
    dissolve->set_on(true);
}

}  // namespace

void screen_effects_init(GameLib& app) {
    if (!app.sys->effects) app.sys->effects = std::make_shared<EffectWork>();
    rt::Object* camera = layer_camera(app, 1);
    if (!camera) return;
    if (rt::Machine* machine = camera->scene().machine) {
        app.sys->effects->book = std::make_shared<EffectBook>(machine->resources);
    }
    add<Bloom>(*camera);
    // Has to come before effects that distort, or it would mix two distorted images.
    add<Dissolve>(*camera);
    add<Twirl>(*camera);
    add<Vortex>(*camera);
    add<Vignette>(*camera);
    add<SepiaTone>(*camera);
    add<InvertColor>(*camera);
    add<HeatFog>(*camera);
    add<Trail>(*camera);
    add<WaveFog>(*camera);
    add<WhiteFog>(*camera);
    add<FadeShader>(*camera);
}

void ImageEffect::Request(GameLib& app, ScreenEffect effect, int mode, int target, int frames) {
    rt::Object* camera = layer_camera(app, 1);
    if (!camera || !app.sys->effects) return;
    const Part part = part_of(*camera, effect);
    if (!part.effect) return;
    if (!part.value) return part.effect->set_on(mode != 0);
    if (mode != 0) part.effect->set_on(true);
    float goal = static_cast<float>(target);
    if (effect == ScreenEffect::vignette) {
        EdgesShown& edges = app.sys->effects->edges;
        edges.of_scene = target != 0;
        goal = edges.of_scene ? goal / 100 : edges.intensity;
    }
    if (effect == ScreenEffect::heat || effect == ScreenEffect::trail) goal /= 100;
    const float step = frames > 0 ? (goal - *part.value) / static_cast<float>(frames) : 0;
    // A new request replaces the old one.
    auto& moving = app.sys->effects->moving;
    std::erase_if(moving, [&](const MovingEffect& old) { return old.effect == effect; });
    moving.push_back({effect, goal, step, frames});
}

void ImageEffect::Draw(GameLib& app) {
    rt::Object* camera = layer_camera(app, 1);
    if (!camera || !app.sys->effects) return;
    std::erase_if(app.sys->effects->moving, [&](MovingEffect& moving) {
        return move(part_of(*camera, moving.effect), moving);
    });
    dissolve_people(app, *camera);
}

void ImageEffect::FadeOver(GameLib& app, int num, int x, int y) {
    const int way = std::max(std::abs(x - app.gchr_x[num]), std::abs(y - app.gchr_y[num]));
    const bool shown =
        app.gchr_image_num[num] > 0 && app.gchr_alpha[num] > 0 && !has(app, num, flag::hidden);
    const bool in_sight =
        in_view(app, num, app.gchr_x[num], app.gchr_y[num]) || in_view(app, num, x, y);
    if (!app.sys->effects || !shown || !in_sight || way <= kCell) return;
    FieldShown& field = app.sys->effects->field;
    field.leapt = true;
    if (num == app.plyIdx) field.led = false;  // the leader was moved and didn't walk
}

void ImageEffect::End(GameLib& app) {
    constexpr int kFrames = 20;
    rt::Object* camera = layer_camera(app, 1);
    if (!camera) return;
    for (const ScreenEffect kind : kMoved) {
        const Part part = part_of(*camera, kind);
        if (part.effect && part.effect->on()) Request(app, kind, 1, 0, kFrames);
    }
    Request(app, ScreenEffect::invert, 0, 0, 0);
}

void ImageEffect::ResetImageEfeList(GameLib& app) {
    if (app.sys->effects) app.sys->effects->moving.clear();
}

void ResetVortex(GameLib& app) {
    rt::Object* camera = layer_camera(app, 1);
    if (!camera) return;
    for (const ScreenEffect kind : kMoved)
        if (const Part part = part_of(*camera, kind); part.value) *part.value = 0;
    if (app.sys->effects) app.sys->effects->edges = {};
    for (const auto& component : camera->components()) {
        auto* effect = dynamic_cast<PictureEffect*>(component.get());
        // Keep the bloom, which belongs to the map.
        if (effect && !dynamic_cast<Bloom*>(effect)) effect->set_on(false);
    }
}

}  // namespace seirinki

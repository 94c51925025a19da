#include "effects/screen_effects.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "effects/effect_state.h"
#include "effects/fogs.h"
#include "field/actors/collisions.h"
#include "render/layers.h"
#include "render/render_state.h"
#include "runtime/machine.h"
#include "script/scene_flags.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

template <class T>
void add_disabled(rt::Object& camera) {
    if (!camera.get<T>()) camera.add<T>().set_enabled(false);
}

/// Values for `mode` of `ImageEffect::Request`.
constexpr int kSwitchOff = 0, kKeepOn = 1;

constexpr ScreenEffect kGradualEffects[]{ScreenEffect::twirl, ScreenEffect::vortex,
                                         ScreenEffect::vignette, ScreenEffect::heat,
                                         ScreenEffect::trail};

/// An effect of the camera, and its strength if it can be changed gradually.
struct CameraEffect {
    PostEffect* effect = nullptr;
    float* value = nullptr;
};

CameraEffect camera_effect_of(rt::Object& camera, ScreenEffect kind) {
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

/// Notes whether the scene has its own vignette. Returns the intensity to show: the given one or,
/// if that is 0, the intensity of the map's vignette.
float set_scene_vignette(AppliedVignette& vignette, float intensity) {
    vignette.is_set_by_scene = intensity != 0;
    return vignette.is_set_by_scene ? intensity : vignette.intensity;
}

/// Changes an effect's strength by one step. Returns true when it has reached its target.
bool advance_change(const CameraEffect& camera_effect, ScreenEffectChange& change) {
    if (change.frames > 0) {
        --change.frames;
        *camera_effect.value += change.step;
        return false;
    }
    *camera_effect.value = change.target;
    if (change.target == 0) camera_effect.effect->set_enabled(false);
    return true;
}

/// Whether a visible character other than the leader is walking. A cross-fade would show that
/// character twice.
bool is_anyone_else_walking(const GameLib& app,
                            const std::bitset<kFieldCharacters>& visible_characters) {
    for (int num = 0; num < kFieldCharacters; ++num) {
        const bool is_walking =
            num != app.plyIdx && visible_characters[num] && !has_arrived(app, num);
        if (is_walking && is_in_view(app, num, app.gchr_x[num], app.gchr_y[num])) return true;
    }
    return false;
}

/// Returns the current map, scene and characters. The caller sets the fields for the fade.
FieldSnapshot take_field_snapshot(const GameLib& app) {
    FieldSnapshot field{get(app, saved::map), get(app, scene_cast_id)};
    for (int num = 0; num < kFieldCharacters; ++num) {
        field.present[num] = gchr_chk_life(app, num);
        field.visible[num] =
            field.present[num] && app.gchr_image_num[num] > 0 && app.gchr_alpha[num] > 0;
    }
    const int leader = app.plyIdx;
    const bool is_leader_visible = gchr_chk_life(app, leader) &&
                                   !has_flags(app, leader, character_flag::hidden) &&
                                   app.gchr_alpha[leader] == 100 && !get(app, saved::split_view);
    field.view = {.top_left = Vec2(app.scr_x, app.scr_y),
                  .zoom = app.sys->layer_zoom[kMapLayer],
                  .leader = Vec2(app.gchr_x[leader], app.gchr_y[leader]),
                  .is_leader_visible = is_leader_visible};
    return field;
}

constexpr int kCharacterFadeFrames = 14;

/// Returns how many frames of the characters' fade are left. A fade starts when a scene or a
/// conversation makes characters appear, disappear or jump.
int remaining_fade_frames(const GameLib& app, const FieldSnapshot& previous,
                          const FieldSnapshot& current) {
    constexpr int kMaxMessageAge = 3;
    if (current.map != previous.map || is_screen_covered(app)) return 0;
    if (previous.fade_frames > 0) return previous.fade_frames - 1;
    // Don't start a fade when invisible characters, such as trigger areas, appear or disappear.
    // During a fade, walking characters are visible twice.
    const auto changed =
        (current.present ^ previous.present) & (current.visible | previous.visible);
    const bool has_changed =
        current.scene != previous.scene || changed.any() ||
        (previous.has_character_jumped && !is_anyone_else_walking(app, current.visible));
    return has_changed && current.frames_since_message <= kMaxMessageAge ? kCharacterFadeFrames : 0;
}

bool has_leader_walked(const FieldView& earlier, const FieldView& current) {
    // A longer distance means that the leader was moved, not that the leader walked.
    constexpr float kMaxWalkDistance = 2.5F * kCellSize;
    const Vec2 movement = current.leader - earlier.leader;
    const float distance = std::hypot(movement.x, movement.y);
    return current.is_leader_visible && earlier.is_leader_visible && distance > 0 &&
           distance < kMaxWalkDistance;
}

/// Sets how the view and the leader have moved since the earlier frame from which the image fades.
/// `dissolve` needs positions in the image: from 0 to 1, and from the bottom to the top.
void set_dissolve_positions(const gameSystem& sys, Dissolve& dissolve, const FieldView& earlier,
                            const FieldView& current) {
    const Vec2 pixel_size =  // of a pixel of the map, as part of the image
        Vec2(sys.view_scale, -sys.view_scale) / Vec2(sys.draw->scene->framebuffer_size);
    const Vec2 view_offset = (current.top_left - earlier.top_left) * earlier.zoom * pixel_size;
    dissolve.view_change = rt::Vec4(view_offset, earlier.zoom / current.zoom, 0);
    // From a character's position to the middle of the feet.
    constexpr Vec2 kFeetCentre(30, 15);
    const Vec2 view_centre = current.top_left + Vec2(sys.screen_width, sys.screen_height) / 2.0F;
    const auto feet_in_image = [&](Vec2 character) {
        const Vec2 from_centre = character - (view_centre - kFeetCentre);
        return Vec2(0.5F) + from_centre * current.zoom * pixel_size;
    };
    dissolve.leader = rt::Vec4(feet_in_image(current.leader), feet_in_image(earlier.leader));
    // Only exclude the leader from the fade while walking. If the leader stands still, the excluded
    // area would cut off parts of the characters nearby, such as their heads.
    constexpr Vec2 kLeaderHalfSize(34, 48);
    dissolve.leader_half_size =
        has_leader_walked(earlier, current)
            ? kLeaderHalfSize * current.zoom * Vec2(pixel_size.x, -pixel_size.y)
            : Vec2(0);
}

/// Fades characters in and out when a scene or a conversation makes them appear or disappear. While
/// the screen is covered, this happens immediately. A leader who keeps walking isn't faded.
void update_character_fade(GameLib& app, rt::Object& camera) {
    Dissolve* dissolve = camera.get<Dissolve>();
    if (!dissolve) return;
    FieldSnapshot& previous = app.sys->effects->field_snapshot;
    FieldSnapshot current = take_field_snapshot(app);
    current.frames_since_message = app.scr_msg_idx != -1 ? 0 : previous.frames_since_message + 1;
    current.fade_frames = remaining_fade_frames(app, previous, current);
    const FieldView fade_start = current.fade_frames > 0 ? previous.view : current.view;
    set_dissolve_positions(*app.sys, *dissolve, fade_start, current.view);
    dissolve->previous_opacity = static_cast<float>(current.fade_frames) / kCharacterFadeFrames;
    dissolve->set_enabled(true);
    previous = current;
    previous.view = fade_start;
}

}  // namespace

void screen_effects_init(GameLib& app) {
    if (!app.sys->effects) app.sys->effects = std::make_shared<EffectSystem>();
    rt::Object* camera = layer_camera(app, kMapLayer);
    if (!camera) return;
    if (rt::Machine* machine = camera->scene().machine) {
        app.sys->effects->library = std::make_shared<EffectLibrary>(machine->resources);
    }
    add_disabled<Bloom>(*camera);
    // Has to come before effects that distort, or it would mix two distorted images.
    add_disabled<Dissolve>(*camera);
    add_disabled<Twirl>(*camera);
    add_disabled<Vortex>(*camera);
    add_disabled<Vignette>(*camera);
    add_disabled<SepiaTone>(*camera);
    add_disabled<InvertColor>(*camera);
    add_disabled<HeatFog>(*camera);
    add_disabled<Trail>(*camera);
    add_disabled<WaveFog>(*camera);
    add_disabled<WhiteFog>(*camera);
    add_disabled<FadeShader>(*camera);
}

void ImageEffect::Request(GameLib& app, ScreenEffect effect, int mode, int target, int frames) {
    rt::Object* camera = layer_camera(app, kMapLayer);
    if (!camera || !app.sys->effects) return;
    const CameraEffect camera_effect = camera_effect_of(*camera, effect);
    if (!camera_effect.effect) return;
    const bool is_gradual = camera_effect.value != nullptr;
    if (!is_gradual) return camera_effect.effect->set_enabled(mode != kSwitchOff);
    if (mode != kSwitchOff) camera_effect.effect->set_enabled(true);
    const bool is_angle = effect == ScreenEffect::twirl || effect == ScreenEffect::vortex;
    float target_value = static_cast<float>(target) / (is_angle ? 1 : 100);
    if (effect == ScreenEffect::vignette)
        target_value = set_scene_vignette(app.sys->effects->vignette, target_value);
    const float step =
        frames > 0 ? (target_value - *camera_effect.value) / static_cast<float>(frames) : 0;
    // A new request replaces the old one.
    auto& changes = app.sys->effects->screen_effect_changes;
    std::erase_if(changes, [&](const ScreenEffectChange& old) { return old.effect == effect; });
    changes.push_back({effect, target_value, step, frames});
}

void ImageEffect::Draw(GameLib& app) {
    rt::Object* camera = layer_camera(app, kMapLayer);
    if (!camera || !app.sys->effects) return;
    std::erase_if(app.sys->effects->screen_effect_changes, [&](ScreenEffectChange& change) {
        return advance_change(camera_effect_of(*camera, change.effect), change);
    });
    update_character_fade(app, *camera);
}

void ImageEffect::FadeOver(GameLib& app, int num, int x, int y) {
    const int distance = std::max(std::abs(x - app.gchr_x[num]), std::abs(y - app.gchr_y[num]));
    const bool is_drawn = app.gchr_image_num[num] > 0 && app.gchr_alpha[num] > 0 &&
                          !has_flags(app, num, character_flag::hidden);
    const bool is_on_screen =
        is_in_view(app, num, app.gchr_x[num], app.gchr_y[num]) || is_in_view(app, num, x, y);
    if (!app.sys->effects || !is_drawn || !is_on_screen || distance <= kCellSize) return;
    FieldSnapshot& field = app.sys->effects->field_snapshot;
    field.has_character_jumped = true;
    // The leader was moved and didn't walk.
    if (num == app.plyIdx) field.view.is_leader_visible = false;
}

void ImageEffect::End(GameLib& app) {
    constexpr int kFrames = 20;
    rt::Object* camera = layer_camera(app, kMapLayer);
    if (!camera) return;
    for (const ScreenEffect kind : kGradualEffects) {
        const CameraEffect camera_effect = camera_effect_of(*camera, kind);
        if (camera_effect.effect && camera_effect.effect->is_enabled())
            Request(app, kind, kKeepOn, 0, kFrames);  // switches the effect off at the end
    }
    Request(app, ScreenEffect::invert, kSwitchOff, 0, 0);
}

void ImageEffect::ResetImageEfeList(GameLib& app) {
    if (app.sys->effects) app.sys->effects->screen_effect_changes.clear();
}

void ResetVortex(GameLib& app) {
    rt::Object* camera = layer_camera(app, kMapLayer);
    if (!camera) return;
    for (const ScreenEffect kind : kGradualEffects)
        if (const CameraEffect camera_effect = camera_effect_of(*camera, kind); camera_effect.value)
            *camera_effect.value = 0;
    if (app.sys->effects) app.sys->effects->vignette = {};
    for (const auto& component : camera->components()) {
        auto* effect = dynamic_cast<PostEffect*>(component.get());
        // Keep the bloom, which belongs to the map.
        if (effect && !dynamic_cast<Bloom*>(effect)) effect->set_enabled(false);
    }
}

}  // namespace seirinki

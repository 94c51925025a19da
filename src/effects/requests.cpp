/*
 * Queues effect requests in a fixed table and shows them as clones of library effects.
 * effect_request_sub() fills a free entry, draw_req_effect() counts down the waits and starts what
 * is due, and efe_control() clears the table when no counted effect is left. Entries aren't freed
 * one by one, so an index stays valid until that reset. The counters in gameSystem have to follow
 * each step, because efe_control() decides by them alone.
 */
#include "effects/requests.h"

#include <algorithm>
#include <vector>

#include "battle/positions.h"
#include "data/engine/battle.h"
#include "effects/effect_state.h"
#include "effects/fighters.h"
#include "effects/shown_effect.h"
#include "render/layers.h"
#include "render/models.h"
#include "runtime/effect.h"
#include "runtime/log.h"
#include "runtime/scene.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr float kPersonHeight = 1.2f;      ///< height in scene units
constexpr float kPersonHeightPixels = 78;  ///< in pixels
constexpr float kForwardOffset = 0.2f;     ///< distance towards the camera

EffectSystem* effect_system(const GameLib& app) { return app.sys->effects.get(); }

/// Moves an effect on a fighter to the centre of the body, unless the effect belongs at the feet.
void move_to_body(const GameLib& app, EffectRequest& request) {
    EffectLibrary* library = effect_system(app)->library.get();
    if (!library || request.battler < 0 || !app.battle_flg) return;
    // The settings decide first; if the fighter has no model or no known centre, the requested
    // place stays as it is.
    if (library->settings(request.effect_id).anchor != EffectAnchor::centre) return;
    const rt::Object* model = model_object(app, BtlChrObjIdxGet(app, request.battler));
    const auto middle = model ? battler_centre(app, request.battler) : std::nullopt;
    if (!middle) return;
    // Requests hold whole hundredths of a scene unit, which start_effect() divides by 100 again. A
    // height of 1.234 is stored as 123 and shown at 1.23.
    const Vec3 position = *middle * 100.0f;
    request.x = static_cast<int>(position.x);
    request.y = static_cast<int>(position.y);
    request.z = static_cast<int>(position.z);
}

/// The number of effects that were requested and haven't ended. Looping effects only count until
/// they start. Effects in the background are counted separately.
int& active_effect_count(gameSystem& sys, bool in_background) {
    return in_background ? sys.req_efe_idx2 : sys.req_efe_idx;
}

// Returns the index of the entry, or -1 if the table is full. The counters only rise once an entry
// has been found, so a refused request leaves nothing to count down.
int efe_req(GameLib& app, const EffectRequest& request) {
    auto& requests = effect_system(app)->requests;
    const auto free_entry = std::ranges::find(requests, -1, &QueuedEffect::effect_id);
    if (free_entry == requests.end()) {
        rt::log_once("effects: more than 200 are waiting, so some won't be shown");
        return -1;
    }
    *free_entry = {request, effect_system(app)->actor};
    ++active_effect_count(*app.sys, request.in_background);
    ++app.sys->requestEfectCounter;         // requests that haven't started yet
    ++app.sys->shared_data.effect_req_cnt;  // all requests since the last reset
    return static_cast<int>(free_entry - requests.begin());
}

bool is_mirrored(const GameLib& app, const EffectRequest& request) {
    return request.battler >= 0 && request.battler < app.btl_ply_max &&
           !SYSDAT::efe_non_hanten_tbl.contains(request.effect_id);
}

// `request` has to be the entry in the table and not a copy, because the hit callback keeps a
// reference to it after this function returns.
void start_effect(GameLib& app, QueuedEffect& request, bool is_primary) {
    // Set before the effect is created, so that one that can't be shown isn't tried again at the
    // next call.
    request.has_started = true;
    --app.sys->requestEfectCounter;
    const Vec3 position = Vec3(request.x, request.y, request.z) / 100.0f;
    rt::Object* object = efe_particle_set_sub(
        app, request.effect_id, position,
        {.size = request.size, .is_mirrored = is_mirrored(app, request), .has_sound = is_primary});
    int& active_count = active_effect_count(*app.sys, request.in_background);
    if (!object) {
        // Without an object there is no end callback, so the count has to drop here. Otherwise
        // efe_control() would wait for this effect forever.
        --active_count;
        return;
    }
    EffectPlayer& effect = *object->get<EffectPlayer>();
    effect.actor = request.actor;
    effect.target = request.battler;
    effect.is_miss = request.is_miss;
    // A looping effect would keep the count above zero and block the reset. It is remembered for
    // remove_looping_effects() instead and gets no callbacks.
    if (effect.is_looping()) {
        --active_count;
        effect_system(app)->looping_effects.emplace_back(*object);
        return;
    }
    // If all requests have been cleared in the meantime, this effect must not change the state of
    // requests any more, because it would change newer ones.
    const EffectSystem& system = *effect_system(app);
    // The generation is copied at the start: an effect started in generation 4 finds 5 after a
    // reset and then leaves the entry and the counts alone.
    const auto is_cleared = [&system, generation = system.generation] {
        return generation != system.generation;
    };
    effect.on_hit = [&request, is_cleared] {
        if (!is_cleared()) request.has_hit = true;
    };
    effect.on_end = [&active_count, is_cleared] {
        if (!is_cleared()) --active_count;
    };
}

/// Returns the parent object of all effects in a battle, or null outside battles. Removing it also
/// removes effects that are still running.
rt::Object* effect_parent(GameLib& app, rt::Scene& scene) {
    if (!app.sys->game_btl_flg) return nullptr;
    auto& battle_effects = effect_system(app)->battle_effects;
    if (!battle_effects) battle_effects = scene.create("battle effects");
    return battle_effects.get();
}

rt::Object* show_effect_on_layer(GameLib& app, int layer, int effect_id, const Vec3& at,
                                 const EffectOptions& options) {
    rt::Object* camera = layer_camera(app, layer);
    if (!camera || !effect_system(app) || !effect_system(app)->library) return nullptr;
    const rt::Effect* effect = effect_system(app)->library->effect(effect_id);
    if (!effect) return nullptr;
    rt::Scene& scene = camera->scene();
    rt::Object& object = scene.clone(effect->root(), effect_parent(app, scene));
    object.name = "effect " + std::to_string(effect_id);
    object.set_layer_recursively(layer);
    object.set_rotation(camera->world_rotation());
    // The offset is turned with the camera, so it points towards the viewer from whatever
    // direction the camera looks.
    const Vec3 forward_offset = camera->world_rotation() * Vec3(0, 0, -kForwardOffset);
    constexpr float k2dDepth = 1000;  // in front of the layer's pictures
    object.set_position(options.is_2d ? Vec3(at.x, at.y, k2dDepth) : at + forward_offset);
    // The size is relative to a person: 1.5 gives a scale of 1.8 in the scene and 117 in 2D.
    const float size = options.size * (options.is_2d ? kPersonHeightPixels : kPersonHeight);
    // Only the horizontal axis is negated, so a mirrored effect stays upright.
    object.set_scale({options.is_mirrored ? -size : size, size, size});

    auto* player = object.get<EffectPlayer>();
    if (!player) player = &object.add<EffectPlayer>();
    player->app = &app;
    player->wait = options.wait;
    // A pointer and not a copy, so a change of the game speed also reaches effects that are
    // already running.
    player->time_scale = &app.sys->ply_speed;
    player->is_primary = options.has_sound;
    return &object;
}

}  // namespace

rt::Object* efe_particle_set_sub(GameLib& app, int no, const Vec3& at,
                                 const EffectOptions& options) {
    return show_effect_on_layer(app, std::max(app.sys->cam_layer, 1), no, at, options);
}

// Goes around the queue, so a touch effect takes no entry, isn't counted and doesn't delay
// efe_control().
void make_particle(GameLib& app, int x, int y) {
    if (!effect_system(app) || !effect_system(app)->library) return;
    const int touch_effect = effect_system(app)->library->id_of("touch");
    show_effect_on_layer(app, app.sys->end_cam_layer, touch_effect, {x, y, 0}, {.is_2d = true});
}

// The request is taken by value because move_to_body() may change its position. Negative ids are
// refused, since -1 marks a free entry.
int effect_request_sub(GameLib& app, EffectRequest request) {
    if (!effect_system(app) || request.effect_id < 0) return -1;
    move_to_body(app, request);
    return efe_req(app, request);
}

// Also true for effects that have started or ended, because their entries keep the id until the
// next reset.
bool is_requested(const GameLib& app, int effect_id) {
    return app.sys->effects &&
           std::ranges::count(app.sys->effects->requests, effect_id, &QueuedEffect::effect_id) > 0;
}

void efe_control(GameLib& app) {
    gameSystem& sys = *app.sys;
    const bool are_effects_running = sys.req_efe_idx > 0,
               are_background_effects_running = sys.req_efe_idx2 > 0;
    // The count includes requests that are still waiting, so the table isn't cleared before they
    // have started.
    if (!effect_system(app) || are_effects_running) return;
    if (are_background_effects_running) {
        app.battle_efe_idx = -1;  // the battle doesn't wait for them
        return;
    }
    efe_all_reset(app);
    sys.cam_shake_flg = false;
}

void draw_req_effect(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (!effect_system(app) || sys.requestEfectCounter <= 0) return;
    // Worked out anew here: it ends up true if at least one request was still waiting in this
    // pass.
    app.efe_req_wait_chk = false;
    // If several identical effects start together, only one plays its sound. More would only be
    // louder.
    std::vector<int> started_effects;
    for (QueuedEffect& request : effect_system(app)->requests) {
        if (request.effect_id == -1 || request.has_started) continue;
        if (request.wait > 0) {
            // The step is at least 1, so that waits also run out at speeds below 1. A wait of 5 at
            // speed 2 goes to 3, 1 and -1, and the effect starts at the fourth call.
            request.wait -= std::max(static_cast<int>(sys.ply_speed), 1);
            app.efe_req_wait_chk = true;
            continue;
        }
        const bool is_primary =
            request.is_primary && std::ranges::count(started_effects, request.effect_id) == 0;
        if (is_primary) started_effects.push_back(request.effect_id);
        start_effect(app, request, is_primary);
    }
}

void remove_looping_effects(GameLib& app) {
    if (!effect_system(app)) return;
    // The counts stay as they are, because start_effect() has already taken looping effects out of
    // them.
    for (const auto& effect : effect_system(app)->looping_effects) {
        if (effect) effect->destroy();
    }
    effect_system(app)->looping_effects.clear();
}

// Forgets all requests but doesn't stop effects that are running. The new generation silences
// their callbacks; without it, their ends would push the zeroed counts below zero.
void efe_all_reset(GameLib& app) {
    if (!effect_system(app)) return;
    effect_system(app)->requests.fill({});
    ++effect_system(app)->generation;
    app.sys->requestEfectCounter = 0;
    app.efe_req_wait_chk = false;
    app.sys->shared_data.effect_req_cnt = 0;
    app.sys->req_efe_idx = app.sys->req_efe_idx2 = 0;
}

}  // namespace seirinki

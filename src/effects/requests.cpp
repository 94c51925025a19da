#include "effects/requests.h"

#include <algorithm>
#include <vector>

#include "battle/positions.h"
#include "data/engine/battle.h"
#include "effects/effect_work.h"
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

constexpr float kPersonInBattle = 1.2f;    ///< height in scene units
constexpr float kPersonOnScreen = 78;      ///< in pixels
constexpr float kBeforeTheFighter = 0.2f;  ///< distance towards the camera

EffectWork* work_of(const GameLib& app) { return app.sys->effects.get(); }

/// Moves an effect on a fighter to the centre of the body, unless the effect belongs at the feet.
void move_to_body(const GameLib& app, EffectRequest& request) {
    EffectBook* book = work_of(app)->book.get();
    if (!book || request.battler < 0 || !app.battle_flg) return;
    if (book->plan(request.number).stand != Stand::centre) return;
    const rt::Object* model = model_object(app, BtlChrObjIdxGet(app, request.battler));
    const auto middle = model ? middle_of(app, request.battler) : std::nullopt;
    if (!middle) return;
    const Vec3 place = *middle * 100.0f;
    request.x = static_cast<int>(place.x);
    request.y = static_cast<int>(place.y);
    request.z = static_cast<int>(place.z);
}

int& live_effects(gameSystem& sys, bool aside) {
    return aside ? sys.req_efe_idx2 : sys.req_efe_idx;
}

int efe_req(GameLib& app, const EffectRequest& request) {
    auto& waiting = work_of(app)->requests;
    const auto free = std::ranges::find(waiting, -1, &WaitingEffect::number);
    if (free == waiting.end()) {
        rt::log_once("effects: more than 200 are waiting, so some won't be shown");
        return -1;
    }
    *free = {request, work_of(app)->actor};
    ++live_effects(*app.sys, request.aside);
    ++app.sys->requestEfectCounter;
    ++app.sys->shared_data.effect_req_cnt;
    return static_cast<int>(free - waiting.begin());
}

bool is_mirrored(const GameLib& app, const EffectRequest& request) {
    return request.battler >= 0 && request.battler < app.btl_ply_max &&
           !SYSDAT::efe_non_hanten_tbl.contains(request.number);
}

void show(GameLib& app, WaitingEffect& request, bool leads) {
    request.shown = true;
    --app.sys->requestEfectCounter;
    const Vec3 place = Vec3(request.x, request.y, request.z) / 100.0f;
    rt::Object* object = efe_particle_set_sub(
        app, request.number, place,
        {.size = request.size, .mirrored = is_mirrored(app, request), .sounds = leads});
    int& live = live_effects(*app.sys, request.aside);
    if (!object) {
        --live;
        return;
    }
    ShownEffect& effect = *object->get<ShownEffect>();
    effect.actor = request.actor;
    effect.target = request.battler;
    effect.misses = request.misses;
    if (effect.loops()) {
        --live;
        work_of(app)->marks.emplace_back(*object);
        return;
    }
    // If all requests have been cleared in the meantime, this effect must not change the state of
    // requests any more, because it would change newer ones.
    const auto unless_forgotten = [&work = *work_of(app),
                                   round = work_of(app)->round](auto action) {
        return [&work, round, action] {
            if (round == work.round) action();
        };
    };
    effect.lands = unless_forgotten([&request] { request.landed = true; });
    effect.ends = unless_forgotten([&live] { --live; });
}

/// Returns the parent object of all effects in a battle, or null outside battles. Removing it also
/// removes effects that are still running.
rt::Object* holder(GameLib& app, rt::Scene& scene) {
    if (!app.sys->game_btl_flg) return nullptr;
    auto& of_battle = work_of(app)->of_battle;
    if (!of_battle) of_battle = scene.create("battle effects");
    return of_battle.get();
}

rt::Object* show_on(GameLib& app, int layer, int number, const Vec3& at,
                    const EffectOptions& options) {
    rt::Object* camera = layer_camera(app, layer);
    if (!camera || !work_of(app) || !work_of(app)->book) return nullptr;
    const rt::Effect* effect = work_of(app)->book->effect(number);
    if (!effect) return nullptr;
    rt::Scene& scene = camera->scene();
    rt::Object& object = scene.clone(effect->root(), holder(app, scene));
    object.name = "effect " + std::to_string(number);
    object.set_layer_of_all(layer);
    object.set_rotation(camera->world_rotation());
    const Vec3 nearer = camera->world_rotation() * Vec3(0, 0, -kBeforeTheFighter);
    object.set_position(options.flat ? Vec3(at.x, at.y, 1000) : at + nearer);
    const float size = options.size * (options.flat ? kPersonOnScreen : kPersonInBattle);
    object.set_scale({options.mirrored ? -size : size, size, size});

    auto* shown = object.get<ShownEffect>();
    if (!shown) shown = &object.add<ShownEffect>();
    shown->app = &app;
    shown->wait = options.wait;
    shown->pace = &app.sys->ply_speed;
    shown->leads = options.sounds;
    return &object;
}

}  // namespace

rt::Object* efe_particle_set_sub(GameLib& app, int no, const Vec3& at,
                                 const EffectOptions& options) {
    return show_on(app, std::max(app.sys->cam_layer, 1), no, at, options);
}

void make_particle(GameLib& app, int x, int y) {
    if (!work_of(app) || !work_of(app)->book) return;
    const int touch = work_of(app)->book->number_of("touch");
    show_on(app, app.sys->end_cam_layer, touch, {x, y, 0}, {.flat = true});
}

int effect_request_sub(GameLib& app, EffectRequest request) {
    if (!work_of(app) || request.number < 0) return -1;
    move_to_body(app, request);
    return efe_req(app, request);
}

bool is_requested(const GameLib& app, int number) {
    return app.sys->effects &&
           std::ranges::count(app.sys->effects->requests, number, &WaitingEffect::number) > 0;
}

void efe_control(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (!work_of(app) || sys.req_efe_idx > 0) return;
    if (sys.req_efe_idx2 > 0) {
        app.battle_efe_idx = -1;
        return;
    }
    efe_all_reset(app);
    sys.cam_shake_flg = false;
}

void draw_req_effect(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (!work_of(app) || sys.requestEfectCounter <= 0) return;
    app.efe_req_wait_chk = false;
    // If several identical effects start together, only one plays its sound. More would only be
    // louder.
    std::vector<int> begun;
    for (WaitingEffect& request : work_of(app)->requests) {
        if (request.number == -1 || request.shown) continue;
        if (request.wait > 0) {
            request.wait -= std::max(static_cast<int>(sys.ply_speed), 1);
            app.efe_req_wait_chk = true;
            continue;
        }
        const bool leads = request.primary && std::ranges::count(begun, request.number) == 0;
        if (leads) begun.push_back(request.number);
        show(app, request, leads);
    }
}

void remove_marks(GameLib& app) {
    if (!work_of(app)) return;
    for (const auto& mark : work_of(app)->marks) {
        if (mark) mark->destroy();
    }
    work_of(app)->marks.clear();
}

void efe_all_reset(GameLib& app) {
    if (!work_of(app)) return;
    work_of(app)->requests.fill({});
    ++work_of(app)->round;
    app.sys->requestEfectCounter = 0;
    app.efe_req_wait_chk = false;
    app.sys->shared_data.effect_req_cnt = 0;
    app.sys->req_efe_idx = app.sys->req_efe_idx2 = 0;
}

}  // namespace seirinki

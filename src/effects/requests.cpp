#include "effects/requests.h"

#include <algorithm>

#include "battle/positions.h"
#include "data/engine/battle.h"
#include "effects/effect_work.h"
#include "effects/particles.h"
#include "effects/work_table.h"
#include "platform/sound.h"
#include "render/layers.h"
#include "render/models.h"
#include "runtime/log.h"
#include "runtime/scene.h"
#include "runtime/texture.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr float kPersonInBattle = 1.2f;    ///< height in scene units
constexpr float kPersonOnScreen = 78;      ///< in dots
constexpr float kBeforeTheFighter = 0.2f;  ///< towards the camera
constexpr int kFirstSound = 17;            ///< in front of the numbers of effect sounds

std::shared_ptr<rt::Texture> grains(EffectWork& work) {
    if (!work.grains)
        work.grains = std::make_shared<rt::Texture>(draw_grains(), rt::Filter::smooth);
    return work.grains;
}

EffectWork* work_of(const GameLib& app) { return app.sys->effects.get(); }

/// Fighters' effects belong to the middle of the body, if they have one to show.
void move_to_body(const GameLib& app, EffectRequest& request) {
    if (request.battler < 0 || !app.battle_flg) return;
    if (look_of_effect(request.number).stand != Stand::centre) return;
    const int slot = BtlChrObjIdxGet(app, request.battler);
    const rt::Object* body = ObjBoneTransGet(app, slot, "center");
    if (!body) body = ObjBoneTransGet(app, slot, "body");
    if (!body) return;
    const Vec3 place = body->world_position() * 100.0f;
    request.x = static_cast<int>(place.x);
    request.y = static_cast<int>(place.y);
    request.z = static_cast<int>(place.z);
}

int& live_effects(gameSystem& sys, bool aside) {
    return aside ? sys.req_efe_idx2 : sys.req_efe_idx;
}

int queue(GameLib& app, const EffectRequest& request) {
    auto& waiting = work_of(app)->requests;
    const auto free = std::ranges::find(waiting, -1, &WaitingEffect::number);
    if (free == waiting.end()) {
        rt::log_once("effects: more than 200 wait");
        return -1;
    }
    *free = {request};
    ++live_effects(*app.sys, request.aside);
    ++app.sys->requestEfectCounter;
    ++app.sys->shared_data.effect_req_cnt;
    return static_cast<int>(free - waiting.begin());
}

bool is_mirrored(const GameLib& app, const EffectRequest& request) {
    return request.battler >= 0 && request.battler < app.btl_ply_max &&
           !SYSDAT::efe_non_hanten_tbl.contains(request.number);
}

void show(GameLib& app, WaitingEffect& request) {
    request.shown = true;
    --app.sys->requestEfectCounter;
    const Vec3 place = Vec3(request.x, request.y, request.z) / 100.0f;
    rt::Object* object = efe_particle_set_sub(
        app, request.number, place,
        {.size = request.size, .mirrored = is_mirrored(app, request), .sounds = request.primary});
    int& live = live_effects(*app.sys, request.aside);
    if (!object || look_of_effect(request.number).loops) {
        --live;
        if (object) work_of(app)->marks.emplace_back(*object);
    } else {
        object->get<Particles>()->ends = [&live, &work = *work_of(app),
                                          round = work_of(app)->round] {
            if (round == work.round) --live;
        };
    }
}

/// Effects of a battle go with it, whether they are over or not.
rt::Object* holder(GameLib& app, rt::Scene& scene) {
    if (!app.sys->game_btl_flg) return nullptr;
    auto& of_battle = work_of(app)->of_battle;
    if (!of_battle) of_battle = scene.create("battle effects");
    return of_battle.get();
}

rt::Object* show_on(GameLib& app, int layer, const std::string& name, const EffectLook& look,
                    const Vec3& at, const EffectOptions& options) {
    rt::Object* camera = layer_camera(app, layer);
    if (!camera || !work_of(app)) return nullptr;
    rt::Scene& scene = camera->scene();
    rt::Object& object = scene.create(name, holder(app, scene));
    object.set_layer(layer);
    object.set_rotation(camera->world_rotation());
    const Vec3 nearer = camera->world_rotation() * Vec3(0, 0, -kBeforeTheFighter);
    object.set_position(options.flat ? Vec3(at.x, at.y, 1000) : at + nearer);
    const float size = options.size * (options.flat ? kPersonOnScreen : kPersonInBattle);
    object.set_scale({options.mirrored ? -size : size, size, size});

    Particles& particles = object.add<Particles>(look, grains(*work_of(app)));
    particles.wait = options.wait;
    particles.pace = &app.sys->ply_speed;
    if (options.sounds && look.sound > 0) {
        particles.begins = [&app, &look] {
            snd_req_sub(app, kFirstSound + look.sound, kChannelEffect);
        };
    }
    return &object;
}

}  // namespace

rt::Object* efe_particle_set_sub(GameLib& app, int no, const Vec3& at,
                                 const EffectOptions& options) {
    return show_on(app, std::max(app.sys->cam_layer, 1), "effect " + std::to_string(no),
                   look_of_effect(no), at, options);
}

void make_particle(GameLib& app, int x, int y) {
    static const EffectLook& look = look_named("touch");
    if (app.sys->star_efe_destroy) return;
    show_on(app, app.sys->end_cam_layer, "touch", look, {x, y, 0}, {.flat = true});
}

int effect_request_sub(GameLib& app, EffectRequest request) {
    if (!work_of(app) || request.number < 0) return -1;
    if (request.number < kSkillEffects) {
        move_to_body(app, request);
        return queue(app, request);
    }
    int last = -1;
    for (const WorkEffect& part : work_effects(request.number - kSkillEffects)) {
        EffectRequest one = request;
        one.number = part.number;
        one.wait += part.wait;
        one.size *= part.size;
        move_to_body(app, one);
        last = queue(app, one);
    }
    return last;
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
    for (WaitingEffect& request : work_of(app)->requests) {
        if (request.number == -1 || request.shown) continue;
        if (request.wait > 0) {
            request.wait -= std::max(static_cast<int>(sys.ply_speed), 1);
        } else {
            show(app, request);
        }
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
    app.sys->shared_data.effect_req_cnt = 0;
    app.sys->req_efe_idx = app.sys->req_efe_idx2 = 0;
}

}  // namespace seirinki

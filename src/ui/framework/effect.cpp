#include "ui/framework/effect.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "data/tables/battle_effects.h"
#include "effects/requests.h"
#include "effects/shown_effect.h"
#include "render/layers.h"
#include "render/requests.h"
#include "runtime/material.h"
#include "runtime/ui/image.h"
#include "state/game_system.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/screen_work.h"

namespace seirinki::XdGUI::Bridge::Effect {
namespace {

EffectState& effects(GameLib& app) { return screen_work(app).effects; }

void forget_ended(GameLib& app) {
    std::erase_if(effects(app).shown, [](const auto& effect) { return !effect.object; });
}

void show_layer(GameLib& app, int layer) {
    const rt::Object* camera = layer_camera(app, layer);
    if (!camera || camera->active()) return;
    const int drawing = app.sys->cam_layer;
    g2d_req_init(app, 1, layer);
    req_flush(app, true, 0);
    app.sys->cam_layer = drawing;
}

}  // namespace

rt::Object* Request(GameLib& app, int x, int y, int efeID, bool sePlayFlg, int cam_layer) {
    gameSystem& sys = *app.sys;
    show_layer(app, cam_layer);
    const int layer = std::exchange(sys.cam_layer, cam_layer);
    rt::Object* effect =
        efe_particle_set_sub(app, efeID, Vec3(x + sys.screen_ofx, y + sys.screen_ofy, 0),
                             {.sounds = sePlayFlg, .flat = true});
    sys.cam_layer = layer;
    if (effect)
        effects(app).shown.push_back({*effect, cam_layer, effect->get<ShownEffect>()->loops()});
    return effect;
}

void draw_2d_req(GameLib& app, int x, int y, int efeID, int wait) {
    constexpr int kFirstChain = 5100;
    constexpr std::size_t kMost = 100;
    auto& later = effects(app).later;
    const auto add = [&](int effect, int frames) {
        if (later.size() < kMost) later.push_back({effect, x, y, frames});
    };
    if (efeID < kFirstChain) return add(efeID, wait);
    const auto chain = GDAT::anime_link_tbl[efeID - kFirstChain];
    for (int i = 0; chain[i] != -1; i += 2) add(std::abs(chain[i]), chain[i + 1]);
}

void SetObject(GameLib& app, rt::Object* efeObj) { effects(app).custom = efeObj; }

bool IsSetObject(GameLib& app) { return static_cast<bool>(effects(app).custom); }

bool IsRunning(GameLib& app) {
    forget_ended(app);
    return !effects(app).later.empty() ||
           !std::ranges::all_of(effects(app).shown, &EffectState::Shown::loops);
}

void Destory(GameLib& app) {
    if (effects(app).custom) effects(app).custom->destroy();
    effects(app).custom = nullptr;
}

void MenuEffectAllDestory(GameLib& app) {
    forget_ended(app);
    effects(app).later.clear();
    for (const auto& effect : std::exchange(effects(app).shown, {})) effect.object->destroy();
}

void run(GameLib& app) {
    forget_ended(app);
    std::vector<EffectState::Later> due;
    std::erase_if(effects(app).later, [&](EffectState::Later& effect) {
        if (effect.wait-- > 0) return false;
        due.push_back(effect);
        return true;
    });
    for (const auto& effect : due) Request(app, effect.x, effect.y, effect.effect);
    for (const auto& effect : effects(app).shown) show_layer(app, effect.layer);
}

rt::Rect GetXdObjectPosRect(GameLib& app, rt::ui::Box& rc, bool ofssset) {
    const rt::Camera* camera = Driver::Camera(app);
    rt::ui::Box* screen = camera ? Driver::state(app).parts.get<rt::ui::Box>("Root") : nullptr;
    if (!screen) return {};
    const rt::Rect whole = screen->on_screen(*camera), seen = rc.on_screen(*camera);
    const float scale = static_cast<float>(ScreenWidth(app)) / whole.w;
    rt::Rect place{(seen.x - whole.x) * scale, (whole.y + whole.h - seen.y - seen.h) * scale,
                   seen.w * scale, seen.h * scale};
    if (!ofssset) return place;
    place.x -= static_cast<float>(ScreenOffsetX(app));
    place.y -= static_cast<float>(ScreenOffsetY(app));
    return place;
}

rt::Vec2 GetXdObjectPosVector2(GameLib& app, rt::ui::Box& rc, bool ofssset) {
    const rt::Rect place = GetXdObjectPosRect(app, rc, ofssset);
    return {place.x + place.w / 2, place.y + place.h / 2};
}

rt::Object* UiRequest(GameLib& app, int x, int y, int efeID, bool sePlayFlg, int cam_layer) {
    constexpr int kHeight = 512;
    UiEnd(app);
    show_layer(app, cam_layer);
    EffectImage& image = effects(app).image;
    rt::Object* layer = layer_camera(app, cam_layer);
    image.camera = layer ? layer->get<rt::Camera>() : nullptr;
    if (image.camera) {
        rt::Camera& camera = *image.camera;
        image.kept_target = camera.target;
        image.kept_clear = camera.clear;
        image.kept_background = camera.background;
        image.kept_viewport = std::exchange(camera.viewport, {0, 0, 1, 1});
        const int width = kHeight * ScreenWidth(app) / ScreenHeight(app);
        image.picture = camera.target = rt::Texture::target(width, kHeight);
        camera.clear = rt::Camera::Clear::colour;
        camera.background = {0, 0, 0, 1};
    }
    return Request(app, x, y, efeID, sePlayFlg, cam_layer);
}

void UiImageSet(GameLib& app, rt::Object& object, int index) {
    EffectImage& image = effects(app).image;
    rt::Object& shown = object.scene().create("EffectImage", &object);
    auto& picture = shown.add<rt::ui::TextureImage>();
    picture.texture = image.picture;
    // The image is blended additively, so black is invisible.
    picture.material = std::make_shared<rt::Material>("db1bi1co0");
    Driver::SetRectTransformWindow(app, shown);
    if (index >= 0) shown.set_sibling_index(index);
    image.shown = shown;
}

void UiEnd(GameLib& app) {
    EffectImage& image = effects(app).image;
    if (image.camera) {
        image.camera->target = image.kept_target;
        image.camera->viewport = image.kept_viewport;
        image.camera->clear = image.kept_clear;
        image.camera->background = image.kept_background;
    }
    image.camera = nullptr;
    image.picture = image.kept_target = nullptr;
}

void UiImageEnd(GameLib& app) {
    const Handle<rt::Object>& shown = effects(app).image.shown;
    if (shown) shown->destroy();
}

}  // namespace seirinki::XdGUI::Bridge::Effect

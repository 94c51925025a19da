/*
 * Starts the engine's effects at points of the screen and keeps track of them until they end.
 * `Request` starts an effect at once and records it in `active_effects`, while `draw_2d_req`
 * queues it in `delayed_effects` until `update` has counted down its delay. An effect counts as
 * finished when the handle to its object is empty, so functions that rely on the active list
 * remove such entries first. The `Ui` functions redirect a layer's camera into a texture, show
 * that texture in a screen, and later restore the camera from the settings saved in `EffectImage`.
 */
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
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI::Bridge::Effect {
namespace {

EffectState& effects(GameLib& app) { return screen_state(app).effects; }

void remove_finished_effects(GameLib& app) {
    std::erase_if(effects(app).active_effects, [](const auto& effect) { return !effect.object; });
}

/// Switches on a layer on which the engine draws nothing at the moment.
void activate_layer(GameLib& app, int layer) {
    constexpr float kNormalZoom = 1;
    constexpr bool kFlushesWithoutContent = true;
    constexpr int kSkippedLayers = 0;
    const rt::Object* camera = layer_camera(app, layer);
    // A layer that is already on must not be flushed, as this would clear what it shows.
    if (!camera || camera->active()) return;
    const int previous_layer = app.sys->cam_layer;
    g2d_req_init(app, kNormalZoom, layer);
    req_flush(app, kFlushesWithoutContent, kSkippedLayers);  // clears the layer's old contents
    app.sys->cam_layer = previous_layer;
}

}  // namespace

rt::Object* Request(GameLib& app, int x, int y, int efeID, bool sePlayFlg, int cam_layer) {
    gameSystem& sys = *app.sys;
    activate_layer(app, cam_layer);
    // The layer is changed just for the creation of the effect and then restored, so that later
    // drawing by the caller stays on its own layer.
    const int previous_layer = std::exchange(sys.cam_layer, cam_layer);
    rt::Object* effect =
        efe_particle_set_sub(app, efeID, Vec3(x + sys.screen_ofx, y + sys.screen_ofy, 0),
                             {.has_sound = sePlayFlg, .is_2d = true});
    sys.cam_layer = previous_layer;
    if (effect)
        effects(app).active_effects.push_back(
            {*effect, cam_layer, effect->get<EffectPlayer>()->is_looping()});
    return effect;
}

// Asks for the position with `ofssset` set, because `Request` adds the screen offset itself.
// Fractions of a pixel are cut off.
rt::Object* request_over(GameLib& app, rt::Object& element, int effect, int offset_y) {
    const rt::Vec2 centre = GetXdObjectPosVector2(app, rt::ui::box_of(element), true);
    return Request(app, static_cast<int>(centre.x), static_cast<int>(centre.y) + offset_y, effect);
}

void draw_2d_req(GameLib& app, int x, int y, int efeID, int wait) {
    constexpr int kFirstChain = effect_chain(0);
    constexpr std::size_t kMaxDelayed = 100;
    auto& delayed_effects = effects(app).delayed_effects;
    const auto add = [&](int effect, int frames) {
        // Once 100 effects are waiting, further ones are dropped silently.
        if (delayed_effects.size() < kMaxDelayed) delayed_effects.push_back({effect, x, y, frames});
    };
    if (efeID < kFirstChain) return add(efeID, wait);
    // A chain consists of pairs, an effect and its delay, and ends with -1. Other negative numbers
    // stand for the same effects as positive ones.
    const auto chain = GDAT::anime_link_tbl[efeID - kFirstChain];
    // A row of 7, 0, -8, 10, -1 queues effect 7 without a delay and effect 8 after 10 frames.
    // `wait` isn't used for chains.
    for (int i = 0; chain[i] != -1; i += 2) {
        const int effect = std::abs(chain[i]), delay = chain[i + 1];
        add(effect, delay);
    }
}

void SetObject(GameLib& app, rt::Object* efeObj) { effects(app).dialog_effect = efeObj; }

bool IsSetObject(GameLib& app) { return static_cast<bool>(effects(app).dialog_effect); }

// Waiting effects count even if they will loop, because `is_looping` is only known once an effect
// has started.
bool IsRunning(GameLib& app) {
    remove_finished_effects(app);
    return !effects(app).delayed_effects.empty() ||
           !std::ranges::all_of(effects(app).active_effects,
                                &EffectState::ActiveEffect::is_looping);
}

void Destory(GameLib& app) {
    if (effects(app).dialog_effect) effects(app).dialog_effect->destroy();
    effects(app).dialog_effect = nullptr;
}

// Finished effects are removed first because the loop dereferences the remaining handles.
// `dialog_effect` is not reset here.
void MenuEffectAllDestory(GameLib& app) {
    remove_finished_effects(app);
    effects(app).delayed_effects.clear();
    for (const auto& effect : std::exchange(effects(app).active_effects, {}))
        effect.object->destroy();
}

void update(GameLib& app) {
    remove_finished_effects(app);
    // Takes the whole list out, so that effects which still wait can be added to it during the
    // loop. With a `wait` of 2, two calls count down and the third starts the effect; with 0, the
    // next call starts it.
    for (EffectState::DelayedEffect effect : std::exchange(effects(app).delayed_effects, {})) {
        if (effect.wait > 0) {
            --effect.wait;
            effects(app).delayed_effects.push_back(effect);
        } else {
            Request(app, effect.x, effect.y, effect.effect);
        }
    }
    // Comes after the loop so that the layers of effects started just now are included.
    for (const auto& effect : effects(app).active_effects) activate_layer(app, effect.layer);
}

rt::Rect GetXdObjectPosRect(GameLib& app, rt::ui::Box& rc, bool ofssset) {
    const rt::Camera* camera = Driver::Camera(app);
    rt::ui::Box* screen = camera ? Driver::state(app).elements.get<rt::ui::Box>("Root") : nullptr;
    if (!screen) return {};
    const rt::Rect screen_area = screen->screen_rect(*camera),
                   element_area = rc.screen_rect(*camera);
    // One scale serves both axes. If the screen is 1136 wide and `Root` measures 2272 × 1280 from
    // the origin, the scale is 0.5. An element at (200, 1000) of size 100 × 80 then gets x 100, y
    // (1280 - 1000 - 80) * 0.5 = 100, and size 50 × 40.
    const float scale = static_cast<float>(ScreenWidth(app)) / screen_area.w;
    const float screen_top = screen_area.y + screen_area.h;  // y points up in `screen_rect`
    rt::Rect area{(element_area.x - screen_area.x) * scale,
                  (screen_top - element_area.y - element_area.h) * scale, element_area.w * scale,
                  element_area.h * scale};
    if (!ofssset) return area;
    area.x -= static_cast<float>(ScreenOffsetX(app));
    area.y -= static_cast<float>(ScreenOffsetY(app));
    return area;
}

rt::Vec2 GetXdObjectPosVector2(GameLib& app, rt::ui::Box& rc, bool ofssset) {
    const rt::Rect area = GetXdObjectPosRect(app, rc, ofssset);
    return {area.x + area.w / 2, area.y + area.h / 2};
}

rt::Object* UiRequest(GameLib& app, int x, int y, int efeID, bool sePlayFlg, int cam_layer) {
    constexpr int kTextureHeight = 512;
    // Restores the camera of an earlier request. Otherwise its redirected settings would be saved
    // below as the original ones.
    UiEnd(app);
    activate_layer(app, cam_layer);
    EffectImage& image = effects(app).image;
    rt::Object* layer = layer_camera(app, cam_layer);
    image.camera = layer ? layer->get<rt::Camera>() : nullptr;
    if (image.camera) {
        rt::Camera& camera = *image.camera;
        image.saved_target = camera.target;
        image.saved_clear = camera.clear;
        image.saved_background = camera.background;
        image.saved_viewport = std::exchange(camera.viewport, {0, 0, 1, 1});
        // Gives the texture the proportions of the screen: 512 * 1136 / 640 is 908 after rounding
        // down.
        const int width = kTextureHeight * ScreenWidth(app) / ScreenHeight(app);
        image.texture = camera.target = rt::Texture::create_render_target(width, kTextureHeight);
        camera.clear = rt::Camera::Clear::colour;
        camera.background = {0, 0, 0, 1};
    }
    return Request(app, x, y, efeID, sePlayFlg, cam_layer);
}

// Takes the texture that is current at this moment, so call it after `UiRequest` and before
// `UiEnd`, which resets the texture.
void UiImageSet(GameLib& app, rt::Object& object, int index) {
    EffectImage& image = effects(app).image;
    rt::Object& image_object = object.scene().create("EffectImage", &object);
    auto& texture_image = image_object.add<rt::ui::TextureImage>();
    texture_image.texture = image.texture;
    // The image is blended additively, so black is invisible.
    texture_image.material = std::make_shared<rt::Material>("db1bi1co0");
    Driver::SetRectTransformWindow(app, image_object);
    if (index >= 0) image_object.set_sibling_index(index);
    image.image_object = image_object;
}

void UiEnd(GameLib& app) {
    EffectImage& image = effects(app).image;
    if (image.camera) {
        image.camera->target = image.saved_target;
        image.camera->viewport = image.saved_viewport;
        image.camera->clear = image.saved_clear;
        image.camera->background = image.saved_background;
    }
    // Without a camera, a second call changes nothing. Otherwise it would overwrite the camera's
    // settings with outdated ones.
    image.camera = nullptr;
    image.texture = image.saved_target = nullptr;
}

void UiImageEnd(GameLib& app) {
    const Handle<rt::Object>& image_object = effects(app).image.image_object;
    if (image_object) image_object->destroy();
}

}  // namespace seirinki::XdGUI::Bridge::Effect

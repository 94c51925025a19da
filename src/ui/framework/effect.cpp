#include "ui/framework/effect.h"

#include "render/layers.h"
#include "runtime/material.h"
#include "runtime/ui/image.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/screen_work.h"

namespace seirinki::XdGUI::Bridge::Effect {

rt::Object* Request(GameLib& app, int x, int y, int efeID, bool sePlayFlg, int cam_layer) {
    const EffectPort& effects = screen_work(app).effects;
    return effects.request ? effects.request(x, y, efeID, sePlayFlg, cam_layer) : nullptr;
}

void SetObject(GameLib& app, rt::Object* efeObj) { screen_work(app).dialog_effect = efeObj; }

bool IsSetObject(GameLib& app) { return static_cast<bool>(screen_work(app).dialog_effect); }

bool IsRunning(GameLib& app) {
    const EffectPort& effects = screen_work(app).effects;
    return effects.running && effects.running();
}

void Destory(GameLib& app) {
    const EffectPort& effects = screen_work(app).effects;
    if (screen_work(app).dialog_effect) screen_work(app).dialog_effect->destroy();
    if (effects.destroy) effects.destroy();
}

rt::Object* UiRequest(GameLib& app, int x, int y, int efeID, bool sePlayFlg, int cam_layer) {
    constexpr int kSize = 512;
    UiEnd(app);
    EffectImage& image = screen_work(app).effect_image;
    rt::Object* layer = layer_camera(app, cam_layer);
    image.camera = layer ? layer->get<rt::Camera>() : nullptr;
    if (image.camera) {
        rt::Camera& camera = *image.camera;
        image.kept_target = camera.target;
        image.kept_clear = camera.clear;
        image.kept_background = camera.background;
        image.picture = camera.target = rt::Texture::target(kSize, kSize);
        camera.clear = rt::Camera::Clear::colour;
        camera.background = {0, 0, 0, 1};
    }
    return Request(app, x, y, efeID, sePlayFlg, cam_layer);
}

void UiImageSet(GameLib& app, rt::Object& object, int index) {
    EffectImage& image = screen_work(app).effect_image;
    rt::Object& shown = object.scene().create("EffectImage", &object);
    auto& picture = shown.add<rt::ui::TextureImage>();
    picture.texture = image.picture;
    picture.material = std::make_shared<rt::Material>("db1bi1co0");  // black adds nothing
    Driver::SetRectTransformWindow(app, shown);
    if (index >= 0) shown.set_sibling_index(index);
    image.shown = shown;
}

void UiEnd(GameLib& app) {
    EffectImage& image = screen_work(app).effect_image;
    if (image.camera) {
        image.camera->target = image.kept_target;
        image.camera->clear = image.kept_clear;
        image.camera->background = image.kept_background;
    }
    image.camera = nullptr;
    image.picture = image.kept_target = nullptr;
}

void UiImageEnd(GameLib& app) {
    const Handle<rt::Object>& shown = screen_work(app).effect_image.shown;
    if (shown) shown->destroy();
}

}  // namespace seirinki::XdGUI::Bridge::Effect

#include "ui/framework/effect.h"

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

}  // namespace seirinki::XdGUI::Bridge::Effect

#pragma once

#include <functional>

#include "runtime/scene.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// The engine's 2D effects, as far as screens use them. Whoever makes effects fills this in; until
/// then none ever runs.
struct EffectPort {
    /// Starts effect `number` at a point of the 1136 × 640 screen, y down, on a camera layer.
    std::function<rt::Object*(int x, int y, int number, bool with_sound, int cam_layer)> request;
    std::function<bool()> running;
    std::function<void()> destroy;
};

namespace Bridge::Effect {

inline constexpr int MENU_2D_CAM_LAYER2 = 3;

rt::Object* Request(GameLib& app, int x, int y, int efeID, bool sePlayFlg = true,
                    int cam_layer = MENU_2D_CAM_LAYER2);
/// The effect that a dialog waits for.
void SetObject(GameLib& app, rt::Object* efeObj);
bool IsSetObject(GameLib& app);
bool IsRunning(GameLib& app);
void Destory(GameLib& app);

}  // namespace Bridge::Effect
}  // namespace seirinki::XdGUI

#pragma once

#include <functional>

#include "runtime/camera.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

using rt::Handle;

/// The engine's 2D effects, as far as screens use them. Whoever makes effects fills this in; until
/// then none ever runs.
struct EffectPort {
    /// Starts effect `number` at a point of the 1136 × 640 screen, y down, on a camera layer.
    std::function<rt::Object*(int x, int y, int number, bool with_sound, int cam_layer)> request;
    std::function<bool()> running;
    std::function<void()> destroy;
};

/// An effect that is drawn into a picture, and what its camera did before.
struct EffectImage {
    Handle<rt::Camera> camera;
    std::shared_ptr<rt::Texture> picture, kept_target;
    rt::Camera::Clear kept_clear{};
    rt::Colour kept_background;
    Handle<rt::Object> shown;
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

// An effect inside a screen instead of over it. There is one at a time: begin it, show its picture
// in an object, and end both when it is over.
rt::Object* UiRequest(GameLib& app, int x, int y, int efeID, bool sePlayFlg = true,
                      int cam_layer = MENU_2D_CAM_LAYER2);
/// Covers the screen, as the child number `index` of `object` or, below 0, as the last.
void UiImageSet(GameLib& app, rt::Object& object, int index = -1);
void UiEnd(GameLib& app);
void UiImageEnd(GameLib& app);

}  // namespace Bridge::Effect
}  // namespace seirinki::XdGUI

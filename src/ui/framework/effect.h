#pragma once

#include <vector>

#include "runtime/camera.h"
#include "runtime/ui/box.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

using rt::Handle;

/// An effect that is drawn into a picture, and what its camera did before.
struct EffectImage {
    Handle<rt::Camera> camera;
    std::shared_ptr<rt::Texture> picture, kept_target;
    rt::Rect kept_viewport;
    rt::Camera::Clear kept_clear{};
    rt::Colour kept_background;
    Handle<rt::Object> shown;
};

struct EffectState {
    struct Shown {
        Handle<rt::Object> object;
        int layer = 0;
        bool loops = false;  ///< doesn't end by itself
    };
    std::vector<Shown> shown;
    struct Later {
        int effect, x, y, wait;  ///< frames
    };
    std::vector<Later> later;
    Handle<rt::Object> custom;  ///< the one that a dialog waits for
    EffectImage image;
};

/// The engine's effects, by number, over the screens or inside of them.
namespace Bridge::Effect {

/// The lowest layer that lies over all screens, in a battle too.
inline constexpr int MENU_2D_CAM_LAYER2 = 5;

/// Starts an effect at a point of the 1136 × 640 screen, y down, on a camera layer.
rt::Object* Request(GameLib& app, int x, int y, int efeID, bool sePlayFlg = true,
                    int cam_layer = MENU_2D_CAM_LAYER2);
/// The same after `wait` frames. A number from 5100 on stands for a chain of effects with waits of
/// its own, see `anime_link_tbl`.
void draw_2d_req(GameLib& app, int x, int y, int efeID, int wait = 0);
/// The effect that a dialog waits for.
void SetObject(GameLib& app, rt::Object* efeObj);
bool IsSetObject(GameLib& app);
/// Whether any effect that was asked for here has yet to end.
bool IsRunning(GameLib& app);
/// Ends the dialog's effect.
void Destory(GameLib& app);
void MenuEffectAllDestory(GameLib& app);
/// Begins what was asked for later, and keeps the layers of effects on, which the engine switches
/// off where it draws nothing. After everything else in a frame.
void run(GameLib& app);

/// Where an element of a screen lies for the engine, y down: on the whole screen or, without its
/// margins, in the 1136 × 640 of `Request`.
rt::Rect GetXdObjectPosRect(GameLib& app, rt::ui::Box& rc, bool ofssset);
rt::Vec2 GetXdObjectPosVector2(GameLib& app, rt::ui::Box& rc, bool ofssset);

// An effect inside a screen instead of over it. There is one at a time: begin it, show its picture
// in an object, and end both when it is over.
/// Nobody calls it yet.
rt::Object* UiRequest(GameLib& app, int x, int y, int efeID, bool sePlayFlg = true,
                      int cam_layer = MENU_2D_CAM_LAYER2);
/// Covers the screen, as the child number `index` of `object` or, below 0, as the last.
void UiImageSet(GameLib& app, rt::Object& object, int index = -1);  ///< nobody calls it yet
void UiEnd(GameLib& app);                                           ///< nobody calls it yet
void UiImageEnd(GameLib& app);                                      ///< nobody calls it yet

}  // namespace Bridge::Effect
}  // namespace seirinki::XdGUI

#pragma once

#include <vector>

#include "runtime/camera.h"
#include "runtime/ui/box.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

using rt::Handle;

/// An effect that is drawn into a texture, and the previous settings of the camera that draws it.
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
        int effect, x, y, wait;  ///< `wait` in frames
    };
    std::vector<Later> later;
    Handle<rt::Object> custom;  ///< the effect that a dialog waits for
    EffectImage image;
};

/// The engine's effects, which are requested by number and drawn over the screens or inside them.
namespace Bridge::Effect {

/// The lowest camera layer that lies over all screens, also in a battle.
inline constexpr int MENU_2D_CAM_LAYER2 = 5;

/// Starts an effect at a point of the 1136 × 640 screen, y down, on a camera layer.
rt::Object* Request(GameLib& app, int x, int y, int efeID, bool sePlayFlg = true,
                    int cam_layer = MENU_2D_CAM_LAYER2);
/// The same after `wait` frames. A number from 5100 on stands for a chain of effects with waits of
/// its own, see `anime_link_tbl`.
void draw_2d_req(GameLib& app, int x, int y, int efeID, int wait = 0);
/// Sets the effect that a dialog waits for.
void SetObject(GameLib& app, rt::Object* efeObj);
bool IsSetObject(GameLib& app);
/// Whether any effect that was requested here hasn't ended yet. Effects that loop don't count.
bool IsRunning(GameLib& app);
/// Ends the dialog's effect.
void Destory(GameLib& app);
void MenuEffectAllDestory(GameLib& app);
/// Starts the delayed effects that are due. It also switches the camera layers of effects on again,
/// because the engine switches off layers on which it draws nothing. To be called after everything
/// else in a frame.
void run(GameLib& app);

/// Returns where an element of a screen lies in the engine's coordinates, with y pointing down.
/// With `ofssset` they are those of `Request`, in the 1136 × 640 without margins; otherwise those
/// of the whole screen.
rt::Rect GetXdObjectPosRect(GameLib& app, rt::ui::Box& rc, bool ofssset);
rt::Vec2 GetXdObjectPosVector2(GameLib& app, rt::ui::Box& rc, bool ofssset);

// An effect inside a screen instead of over it. There is only one at a time: `UiRequest` begins it,
// `UiImageSet` shows its picture in an object, and `UiEnd` and `UiImageEnd` end both.
/// Nobody calls it yet.
rt::Object* UiRequest(GameLib& app, int x, int y, int efeID, bool sePlayFlg = true,
                      int cam_layer = MENU_2D_CAM_LAYER2);
/// Shows the effect's picture over the whole screen, as child number `index` of `object` or, below
/// 0, as the last child.
void UiImageSet(GameLib& app, rt::Object& object, int index = -1);  ///< nobody calls it yet
void UiEnd(GameLib& app);                                           ///< nobody calls it yet
void UiImageEnd(GameLib& app);                                      ///< nobody calls it yet

}  // namespace Bridge::Effect
}  // namespace seirinki::XdGUI

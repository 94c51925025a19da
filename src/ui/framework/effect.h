#pragma once

#include <vector>

#include "runtime/camera.h"
#include "runtime/ui/box.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

using rt::Handle;

/// An effect that is drawn into a texture, and the original settings of the camera that draws it.
struct EffectImage {
    Handle<rt::Camera> camera;
    std::shared_ptr<rt::Texture> texture, saved_target;
    rt::Rect saved_viewport;
    rt::Camera::Clear saved_clear{};
    rt::Colour saved_background;
    Handle<rt::Object> image_object;
};

struct EffectState {
    struct ActiveEffect {
        Handle<rt::Object> object;
        int layer = 0;
        bool is_looping = false;  ///< doesn't end by itself
    };
    std::vector<ActiveEffect> active_effects;
    struct DelayedEffect {
        int effect, x, y, wait;  ///< `wait` in frames
    };
    std::vector<DelayedEffect> delayed_effects;
    Handle<rt::Object> dialog_effect;  ///< the effect that a dialog waits for
    EffectImage image;
};

/// The engine's effects. They are requested by number, and drawn above the screens or inside them.
namespace Bridge::Effect {

/// The lowest layer of the engine that is above all screens, even in a battle.
inline constexpr int MENU_2D_CAM_LAYER2 = 5;

/// Starts an effect on a layer of the engine, at a point of the 1136 × 640 screen with y pointing
/// down.
rt::Object* Request(GameLib& app, int x, int y, int efeID, bool sePlayFlg = true,
                    int cam_layer = MENU_2D_CAM_LAYER2);
/// Starts an effect at the centre of a screen element, moved down by `offset_y`.
rt::Object* request_over(GameLib& app, rt::Object& element, int effect, int offset_y = 0);
/// Like `Request`, but starts the effect after `wait` frames. `efeID` can also be an
/// `effect_chain`.
void draw_2d_req(GameLib& app, int x, int y, int efeID, int wait = 0);
/// Returns the number with which `draw_2d_req` starts a chain: several effects with their own
/// delays. `row` is the chain's row in `anime_link_tbl`.
constexpr int effect_chain(int row) { return 5100 + row; }
/// Sets the effect that a dialog waits for.
void SetObject(GameLib& app, rt::Object* efeObj);
bool IsSetObject(GameLib& app);
/// Whether an effect that was requested with these functions is still waiting or running. Looping
/// effects don't count.
bool IsRunning(GameLib& app);
/// Ends the effect that a dialog waits for.
void Destory(GameLib& app);
void MenuEffectAllDestory(GameLib& app);
/// Starts the delayed effects that are due. Also switches the layers with effects back on,
/// because the engine switches off layers on which it draws nothing. Call once per frame, after
/// everything else.
void update(GameLib& app);

/// Returns the position of a screen element in the engine's coordinates, with y pointing down. With
/// `ofssset`, the origin is that of `Request`, the corner of the 1136 × 640 area without margins.
/// Otherwise, it is the corner of the whole screen.
rt::Rect GetXdObjectPosRect(GameLib& app, rt::ui::Box& rc, bool ofssset);
rt::Vec2 GetXdObjectPosVector2(GameLib& app, rt::ui::Box& rc, bool ofssset);

// An effect inside a screen instead of above it. There is only one at a time: `UiRequest` starts
// it, `UiImageSet` shows it in an object, `UiEnd` stops drawing it, and `UiImageEnd` removes it
// from the object.
/// Not called yet.
rt::Object* UiRequest(GameLib& app, int x, int y, int efeID, bool sePlayFlg = true,
                      int cam_layer = MENU_2D_CAM_LAYER2);
/// Shows the effect over the whole screen, as child number `index` of `object`, or as the last
/// child if `index` is negative.
void UiImageSet(GameLib& app, rt::Object& object, int index = -1);  ///< not called yet
void UiEnd(GameLib& app);                                           ///< not called yet
void UiImageEnd(GameLib& app);                                      ///< not called yet

}  // namespace Bridge::Effect
}  // namespace seirinki::XdGUI

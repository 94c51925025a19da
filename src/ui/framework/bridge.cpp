/*
 * Passes requests from the engine and the screens on to the manager and the driver, and adds what
 * these need from the game state: a free layer, the camera depth and the flags of the back key.
 * Functions that take an `EPrefab` first look up its layer with `ContainPrefab`, where a negative
 * number means that the screen isn't open. Functions that take a layer look up its record, which
 * is null when there is none; getters then return a neutral value and setters do nothing. The back
 * key is a set of flags in `Wk`: one pair says which keys are drawn, the other holds presses until
 * `Run` or `RunTitle` consumes them.
 */
#include "ui/framework/bridge.h"

#include <algorithm>

#include "input/keys.h"
#include "runtime/camera.h"
#include "runtime/ui/button.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/screen_state.h"

namespace seirinki {

ScreenState& screen_state(GameLib& app) {
    // Created on first use and owned by `sys`, so callers can ask for the state at any time
    // without a setup step.
    if (!app.sys->screens) app.sys->screens = std::make_shared<ScreenState>();
    return *app.sys->screens;
}

namespace XdGUI::Bridge {
namespace {

Wk& wk(GameLib& app) { return app.sys->wk; }

/// Gives a screen without a layer the lowest free one. Returns false if no layer is free.
bool ensure_layer(GameLib& app, ScreenRequest& screen) {
    // The layer is written into the request itself, so the caller has to pass on this same object
    // afterwards. A layer that is already 0 or more is kept as it is.
    if (screen.layer < 0) screen.layer = Driver::GetFreeLayer(app);
    return screen.layer >= 0;
}

}  // namespace

bool IsKeyInput(const GameLib& app) { return get(app, saved::is_using_buttons) != 0; }
bool IsBattle(const GameLib& app) { return app.battle_flg; }
// The margin appears on both sides, so it counts twice: an offset of 50 gives 1136 + 100 = 1236
// pixels.
int ScreenWidth(const GameLib& app) { return kCanvasWidth + 2 * app.sys->screen_ofx; }
int ScreenHeight(const GameLib& app) { return kCanvasHeight + 2 * app.sys->screen_ofy; }
int ScreenOffsetX(const GameLib& app) { return app.sys->screen_ofx; }
int ScreenOffsetY(const GameLib& app) { return app.sys->screen_ofy; }
int ScreenWidthLimitX(const GameLib& app) {
    return kCanvasWidth + 2 * app.sys->limit_1136_screen_ofx;
}
int ScreenOffsetLimitX(const GameLib& app) { return app.sys->limit_1136_screen_ofx; }

void update_camera_depth(GameLib& app) {
    constexpr float kJustAbove = 0.5F;  // between a layer of the engine and the next one
    // The higher of two depths wins. With `engine_layer` 5 and `below_screens` 7 the result is
    // 7.5, just above layer 7; with `below_screens` 3 it stays 5. `depth_mul` then scales the
    // result.
    const auto default_layer = static_cast<float>(screen_state(app).engine_layer),
               lowest_layer = static_cast<float>(app.sys->below_screens) + kJustAbove;
    if (rt::Camera* camera = Driver::Camera(app))
        camera->depth =
            static_cast<float>(wk(app).depth_mul) * std::max(default_layer, lowest_layer);
}

bool has_screen(GameLib& app, EPrefab screen) {
    const auto index = static_cast<std::size_t>(screen);
    // The range check has to come first, because the name table is read with this index when the
    // factory is looked up.
    return index < std::size(kScreenNames) && screen_state(app).find_factory(kScreenNames[index]);
}

bool XdGUIBegin(GameLib& app, ScreenRequest screen) {
    if (screen.layer < 0) screen.layer = 0;  // this is the first screen, so all layers are free
    if (!Manager::XdGUIBegin(app, std::move(screen))) return false;
    // Set only after the manager has accepted the screen, so a refused request leaves the camera
    // alone. It has to precede `update_camera_depth`, which reads it.
    screen_state(app).engine_layer =
        IsBattle(app) ? ScreenState::kLayerAboveBattle : ScreenState::kLayerAboveField;
    update_camera_depth(app);
    return true;
}

void XdGUIAdd(GameLib& app, ScreenRequest screen) {
    // If no layer is free, the request is dropped and the caller isn't told. The same holds for
    // `XdGUIChange` and `XdGUIStack`.
    if (ensure_layer(app, screen)) Manager::XdGUIAdd(app, std::move(screen));
}

void XdGUIChange(GameLib& app, ScreenRequest screen) {
    if (ensure_layer(app, screen)) Manager::XdGUIChange(app, std::move(screen));
}

void XdGUIStack(GameLib& app, ScreenRequest screen) {
    if (ensure_layer(app, screen)) Manager::XdGUIStack(app, std::move(screen));
}

void XdGUIEndPrefab(GameLib& app, EPrefab screen, ETransition trans, std::function<void()> action) {
    const int layer = ContainPrefab(app, screen);
    // If the screen isn't open, `action` is dropped without being called, so don't put work there
    // that must happen in either case.
    if (layer >= 0) XdGUIEndLayer(app, layer, trans, std::move(action));
}

void XdGUIEnd(GameLib& app, ETransition trans) {
    Manager::XdGUIEnd(app, trans);
    sys_key_work_init(app);
    // Besides hiding the keys, this discards a press that nobody has consumed yet. Otherwise the
    // next screen would receive it.
    BackBtn::End(app);
}

void UiEnd(GameLib& app, ETransition trans) {
    Manager::UiEnd(app, trans);
    sys_key_work_init(app);
    BackBtn::End(app);
}

bool IsEnding(GameLib& app) { return screen_state(app).manager.IsEnding; }

int XdGUISleepPrefab(GameLib& app, EPrefab screen) {
    const int layer = ContainPrefab(app, screen);
    if (layer >= 0) XdGUISleep(app, layer);
    return layer;
}

int XdGUIWakeupPrefab(GameLib& app, EPrefab screen, bool isInteractable) {
    const int layer = ContainPrefab(app, screen);
    if (layer >= 0) XdGUIWakeup(app, layer, isInteractable);
    return layer;
}

bool IsSleepPrefab(GameLib& app, EPrefab screen) {
    const int layer = ContainPrefab(app, screen);
    return layer >= 0 && IsSleepLayer(app, layer);
}

bool IsContainPrefab(GameLib& app, EPrefab screen) { return ContainPrefab(app, screen) >= 0; }

EPrefab GetPrefab(GameLib& app, int layer) {
    const Driver::LayerInfo* info = Driver::layer(app, layer);
    return info ? info->Prefab : EPrefab::None;
}

int GetPhase(GameLib& app, int layer) {
    const Driver::LayerInfo* info = Driver::layer(app, layer);
    // A missing layer gives 0, which a caller can't tell from a screen that is in phase 0.
    return info ? info->Phase : 0;
}

void SetPhase(GameLib& app, int layer, int phase) {
    if (Driver::LayerInfo* info = Driver::layer(app, layer)) info->Phase = phase;
}

// Returns a copy, so changing the result doesn't change the layer. Use `SetParamArray` to store
// new values.
std::vector<int> GetParamArray(GameLib& app, int layer) {
    const Driver::LayerInfo* info = Driver::layer(app, layer);
    return info ? info->Param : std::vector<int>();
}

void SetParamArray(GameLib& app, int layer, std::vector<int> param) {
    if (Driver::LayerInfo* info = Driver::layer(app, layer)) info->Param = std::move(param);
}

bool ChkOverlapLayer(GameLib& app, EPrefab base, EPrefab ignored) {
    return ChkOverlapLayer(app, ContainPrefab(app, base), ContainPrefab(app, ignored));
}

void SetLayerTabMax(GameLib& app, int layer, int max) {
    if (Driver::LayerInfo* info = Driver::layer(app, layer)) info->tab_count = max;
}

int GetLayerTabMax(GameLib& app, int layer) {
    const Driver::LayerInfo* info = Driver::layer(app, layer);
    return info ? info->tab_count : 0;
}

bool IsResult(GameLib& app) { return Driver::state(app).IsResult; }

int Result(GameLib& app) {
    // Only the flag is cleared; the number stays. A second call returns the same number, so check
    // `IsResult` first to learn whether it is new. `Response` works the same way.
    Driver::state(app).IsResult = false;
    return Driver::state(app).Result;
}

bool IsResponse(GameLib& app) { return Driver::state(app).IsResponse; }

int Response(GameLib& app) {
    Driver::state(app).IsResponse = false;
    return Driver::state(app).Response;
}

void SendCommand(GameLib& app, ECommand command, EPrefab screen, int param,
                 const std::vector<int>& paramArray) {
    SendCommand(app, command, ContainPrefab(app, screen), param, paramArray);
}

void SetFadeSpeed(GameLib& app, int steps) { Driver::state(app).FadeSpeed = steps; }

void BackBtn::Init(GameLib& app, bool title_on) {
    // Without `title_on`, a title key that is already shown stays visible; `End` or `ClearTitle`
    // hides it.
    if (title_on) wk(app).menu_soft_key_draw_title = true;
    wk(app).menu_soft_key_draw = true;
    Clear(app);
}

void BackBtn::End(GameLib& app) {
    wk(app).menu_soft_key_draw = wk(app).menu_soft_key_draw_title = false;
    Clear(app);
}

void BackBtn::Clear(GameLib& app) {
    wk(app).menu_soft_key_button = wk(app).menu_soft_key_title = false;
}

void BackBtn::ClearTitle(GameLib& app) {
    // Hides the title key and drops its press together, so a hidden key can't still trigger. The
    // back key isn't affected.
    wk(app).menu_soft_key_draw_title = wk(app).menu_soft_key_title = false;
}

void BackBtn::SetDrawTitle(GameLib& app, bool isDraw) { wk(app).menu_soft_key_draw_title = isDraw; }

bool BackBtn::Run(GameLib& app, bool isRun) {
    // The press is read and cleared in one step, before `isRun` is looked at. A press during
    // `Run(app, false)` is therefore lost and doesn't take effect later, when `isRun` is true
    // again.
    const bool was_pressed = std::exchange(wk(app).menu_soft_key_button, false);
    return was_pressed && isRun;
}

bool BackBtn::RunTitle(GameLib& app, bool isRun) {
    const bool was_pressed = std::exchange(wk(app).menu_soft_key_title, false);
    return was_pressed && isRun;
}

void ButtonTransitionSet(rt::Object& object, int transition) {
    using Transition = rt::ui::Button::Transition;
    const auto new_transition = static_cast<Transition>(transition);
    // The cast accepts numbers that aren't one of the transitions, so the two supported ones are
    // checked by name and the rest leave the buttons unchanged.
    const bool can_be_set =
        new_transition == Transition::tint || new_transition == Transition::swap;
    if (!can_be_set) return;
    for (rt::ui::Button* button : object.all<rt::ui::Button>()) {
        if (button->transition != Transition::animation) button->transition = new_transition;
    }
}

rt::Rect ConvertRect(GameLib& app, const rt::Rect& rect, float width, float height) {
    const rt::Rect window = Driver::WindowRect(app);
    // Each axis has its own scale, so the shape may be distorted. From a window of 1000 × 500 to a
    // space of 500 × 500, x and w are halved while y and h stay the same.
    const float scale_x = width / window.w, scale_y = height / window.h;
    return {rect.x * scale_x, rect.y * scale_y, rect.w * scale_x, rect.h * scale_y};
}

}  // namespace XdGUI::Bridge
}  // namespace seirinki

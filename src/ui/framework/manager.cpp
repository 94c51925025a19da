/*
 * Opens, closes and hides screens on the driver's layers, with a fade or at once. `XdGUIBegin` has
 * to create the driver before `XdGUIAdd` and `XdGUIChange` have an effect. The closing functions
 * notify the screens first, then start the transition, whose callback finishes the work.
 * `m_DicSleepLayer` records which layers were hidden on behalf of a screen, so that `UiSleepPop`
 * can show the same ones again. A component updates the key input flags in each frame and empties
 * the press buffers at its end.
 */
#include "ui/framework/manager.h"

#include <algorithm>

#include "state/game_system.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/effect.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI::Manager {
namespace {

State& state(GameLib& app) { return screen_state(app).manager; }

/// Checks in every frame, before the screens run, whether the player uses touch or keys.
class ManagerUpdater : public rt::Component {
  public:
    explicit ManagerUpdater(GameLib& app) : app_(app) {}
    ManagerUpdater(const ManagerUpdater&) = delete;

  protected:
    int update_order() const override { return -400; }
    void start() override { start_routine(ResourceCache::LoadAsync(app_)); }
    void update() override {
        if (!Driver::IsRunning(app_)) return;
        Driver::State& driver = Driver::state(app_);
        const bool was_key_input = driver.KeyInputFlag;
        // A lock keeps the flag on whatever the player uses. The change flag compares with the
        // previous value, so it is true just for the update in which the flag switches.
        driver.KeyInputFlag = driver.KeyInputLock || Bridge::IsKeyInput(app_);
        driver.isKeyInputFlagChange = driver.KeyInputFlag != was_key_input;
    }

    void late_update() override {
        // The buffers are emptied only after the screens have run their update. Without this, a
        // press would be seen again in the next frame.
        screen_state(app_).buffered_presses = screen_state(app_).buffered_new_presses = 0;
        Bridge::Effect::update(app_);
    }

  private:
    GameLib& app_;
};

constexpr bool kAddScreen = false, kChangeScreen = true;  // for `isChange`

/// Opens a screen with its transition. With `isChange` and `FadeLayer`, the previous screen on the
/// layer fades out first.
void open_screen(GameLib& app, ScreenRequest screen, bool isChange) {
    switch (screen.trans) {
        case ETransition::Fade:
            return Driver::UiChangeFade(app, std::move(screen));
        case ETransition::FadeLayer:
            return Driver::UiChangeFadeLayer(app, std::move(screen), isChange);
        default:
            // Screens queued by `XdGUIStack` are created first, so this one follows them.
            Driver::UiChangeStack(app);
            Driver::UiChange(app, screen);
    }
}

/// Closes a layer, or all layers, with a transition. Without a transition, it only calls
/// `on_finished`, and the caller has to close the layer.
void close_with_transition(GameLib& app, int layer, ETransition trans,
                           std::function<void()> on_finished) {
    if (trans == ETransition::Fade) return Driver::UiDeleteFade(app, layer, std::move(on_finished));
    if (trans == ETransition::FadeLayer) {
        return Driver::UiDeleteFadeLayer(app, layer, std::move(on_finished));
    }
    if (on_finished) on_finished();
}

bool has_no_transition(ETransition trans) {
    return trans != ETransition::Fade && trans != ETransition::FadeLayer;
}

/// Destroys the driver. By now, all screens have been removed, or they are destroyed together with
/// the driver in this frame.
void end_driver(GameLib& app) {
    state(app).IsEnding = false;
    Driver::Delete(app);
    // The driver's state outlives its object, so it can still be written here; `XdGUIBegin` also
    // reads it before a driver exists.
    Driver::state(app).m_XdGUIEndWait = Driver::END_WAIT_TIME;
}

}  // namespace

void add_updater(GameLib& app, rt::Object& object) { object.add<ManagerUpdater>(app); }

bool XdGUIBegin(GameLib& app, ScreenRequest screen) {
    const Handle<rt::Object>& driver = Driver::state(app).object;
    // A driver that is about to be destroyed still counts as present. The caller gets false and
    // can try again once it is gone.
    if (Driver::IsRunning(app) || (driver && driver->is_destroy_pending())) return false;
    // The updater skips frames without a running screen, so the flag may be out of date and is
    // read anew for the first screen.
    Driver::state(app).KeyInputFlag = Bridge::IsKeyInput(app);
    Driver::create(app);
    // `create` returns nothing, so its success is checked here, before any screen is opened.
    if (!Driver::IsActive(app)) return false;
    state(app).m_DicSleepLayer.clear();
    open_screen(app, std::move(screen), kAddScreen);
    return true;
}

void XdGUIAdd(GameLib& app, ScreenRequest screen) {
    if (Driver::IsRunning(app)) open_screen(app, std::move(screen), kAddScreen);
}

void XdGUIChange(GameLib& app, ScreenRequest screen) {
    if (Driver::IsRunning(app)) open_screen(app, std::move(screen), kChangeScreen);
}

void XdGUIStack(GameLib& app, ScreenRequest screen) {
    Driver::LayerStackAdd(app, std::move(screen));
}

void XdGUIEndLayer(GameLib& app, int layer, ETransition trans, std::function<void()> action) {
    if (!Driver::IsRunning(app)) return;
    Driver::UiEndStart(app, layer);
    // This has to come before the transition: without a fade, the callback runs at once and resets
    // the flag, which would otherwise stay set.
    state(app).IsEnding = true;
    close_with_transition(app, layer, trans, [&app, action = std::move(action)] {
        if (action) action();
        state(app).IsEnding = false;
    });
    constexpr bool kTabsKeepFocus = true;
    // Without a transition, `action` has already run at this point, while the screen was still on
    // its layer.
    if (has_no_transition(trans)) Driver::EndLayer(app, layer, kTabsKeepFocus);
}

void XdGUIEnd(GameLib& app, ETransition trans) {
    if (!Driver::IsActive(app)) return;
    InputFocus::FocusClear(app);
    Driver::UiEndStart(app, kAllLayers);
    state(app).m_DicSleepLayer.clear();
    state(app).IsEnding = true;
    close_with_transition(app, kAllLayers, trans, [&app] { end_driver(app); });
}

// Unlike `XdGUIEndLayer`, this leaves `IsEnding` alone. `action` isn't called if no screen is
// running or the layer doesn't exist, so callers can't rely on it in these cases.
void UiDelete(GameLib& app, int layer, ETransition trans, std::function<void()> action) {
    if (!Driver::IsRunning(app) || !Driver::layer(app, layer)) return;
    Driver::UiEndStart(app, layer);
    close_with_transition(app, layer, trans, std::move(action));
    if (has_no_transition(trans)) Driver::EndLayer(app, layer);
}

// Unlike `XdGUIEnd`, this doesn't clear the focus, and without a transition it also calls
// `EndLayer` for all layers.
void UiEnd(GameLib& app, ETransition trans) {
    if (!Driver::IsActive(app)) return;
    Driver::UiEndStart(app, kAllLayers);
    state(app).m_DicSleepLayer.clear();
    state(app).IsEnding = true;
    close_with_transition(app, kAllLayers, trans, [&app] { end_driver(app); });
    if (has_no_transition(trans)) Driver::EndLayer(app, kAllLayers);
}

void SetLayerActive(GameLib& app, int layer, bool active, bool isInteractable) {
    if (!Driver::IsRunning(app)) return;
    if (isInteractable) InputFocus::SetSpecialKeyDisable(app, layer, !active);
    Driver::SetLayerActive(app, layer, active);
}

void XdGUISleep(GameLib& app, int layer) {
    if (!Driver::IsRunning(app)) return;
    SetLayerActive(app, layer, false);
    Bridge::BackBtn::Clear(app);
}

void XdGUIWakeup(GameLib& app, int layer, bool isInteractable) {
    if (!Driver::IsRunning(app)) return;
    SetLayerActive(app, layer, true, isInteractable);
    // This call comes after the layer is active again. `UiSleepPop` shows layers without it.
    Driver::WakeupEnd(app, layer);
    Bridge::BackBtn::Clear(app);
}

bool UiSleepPush(GameLib& app, EPrefab screen, const std::vector<int>& notSleepLayer) {
    bool has_hidden_screens = false;
    for (const int layer : Driver::GetActiveLayerList(app)) {
        if (std::ranges::find(notSleepLayer, layer) != notSleepLayer.end()) continue;
        // Bit n stands for layer n, so hiding layers 0 and 2 stores 5. A second push for the same
        // screen adds its bits to the first. Layers that are already asleep aren't in the list, so
        // they stay with the screen that hid them.
        state(app).m_DicSleepLayer[screen] |= std::uint64_t{1} << layer;
        SetLayerActive(app, layer, false);
        has_hidden_screens = true;
    }
    if (has_hidden_screens) Bridge::BackBtn::Clear(app);
    return has_hidden_screens;
}

bool UiSleepPop(GameLib& app, EPrefab screen) {
    if (!Driver::IsRunning(app)) return false;
    // Extracting removes the entry, so one pop undoes all earlier pushes for this screen, and
    // another pop returns false.
    const auto sleeping_layers = state(app).m_DicSleepLayer.extract(screen);
    if (sleeping_layers.empty()) return false;
    for (int layer = 0; layer < LAYER_MAX; ++layer) {
        if (sleeping_layers.mapped() >> layer & 1) SetLayerActive(app, layer, true);
    }
    Bridge::BackBtn::Clear(app);
    return true;
}

}  // namespace seirinki::XdGUI::Manager

#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "ui/framework/layers.h"

/// Opens, replaces and closes screens, with transitions. Requests are ignored while no screen is
/// open, unless their comments say otherwise.
namespace seirinki::XdGUI::Manager {

struct State {
    bool IsEnding = false;  ///< one or all screens are closing
    /// The layers that `UiSleepPush` has put to sleep, one bit per layer. The key of the map is the
    /// screen for which `UiSleepPush` was called.
    std::map<EPrefab, std::uint64_t> m_DicSleepLayer;
};

/// Adds the component that updates the framework's own state once per frame.
void add_updater(GameLib& app, rt::Object& object);

/// Opens the first screen. Returns false and does nothing if a screen is already open.
bool XdGUIBegin(GameLib& app, ScreenRequest screen);
void XdGUIAdd(GameLib& app, ScreenRequest screen);
/// Like `XdGUIAdd`, but with `FadeLayer`, the previous screen on the layer fades out first.
void XdGUIChange(GameLib& app, ScreenRequest screen);
/// Queues a screen, which is created just before the next screen. Also works while no screen is
/// open.
void XdGUIStack(GameLib& app, ScreenRequest screen);

/// Closes the screen on a layer. `action` is called when the screen has been removed or, without a
/// transition, just before.
void XdGUIEndLayer(GameLib& app, int layer, ETransition trans = ETransition::None,
                   std::function<void()> action = {});
/// Closes all screens and destroys the driver.
void XdGUIEnd(GameLib& app, ETransition trans = ETransition::None);

/// Closes the screen on a layer while other screens stay open. Unlike `XdGUIEndLayer`, it doesn't
/// change `IsEnding`.
void UiDelete(GameLib& app, int layer, ETransition trans = ETransition::None,
              std::function<void()> action = {});

/// Shows or hides the screen on a layer. With `isInteractable`, its special keys are switched on or
/// off as well.
void SetLayerActive(GameLib& app, int layer, bool active, bool isInteractable = true);
void XdGUISleep(GameLib& app, int layer);
/// Shows the screen on a layer again and notifies it (`WakeupEnd`).
void XdGUIWakeup(GameLib& app, int layer, bool isInteractable = true);
/// Hides the screens on all layers that are awake, except `notSleepLayer`, and stores these layers
/// under `screen`. `UiSleepPop` shows them again. Both functions return false if there were no such
/// layers.
bool UiSleepPush(GameLib& app, EPrefab screen, const std::vector<int>& notSleepLayer = {});
bool UiSleepPop(GameLib& app, EPrefab screen);

// Not called yet.

/// Closes all screens like `XdGUIEnd`, but calls `DestroyBegin` on each screen even without a
/// transition.
void UiEnd(GameLib& app, ETransition trans = ETransition::None);

}  // namespace seirinki::XdGUI::Manager

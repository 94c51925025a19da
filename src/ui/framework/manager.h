#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "ui/framework/layers.h"

/// Opens, changes and ends screens with their transitions. Requests do nothing while no screen
/// runs, unless they say otherwise.
namespace seirinki::XdGUI::Manager {

struct State {
    bool IsEnding = false;  ///< a screen, or all of them, was asked to end and hasn't ended yet
    /// Layers that `UiSleepPush` has put to sleep, by the screen it was called for. Each layer is
    /// one bit.
    std::map<EPrefab, std::uint64_t> m_DicSleepLayer;
};

/// Adds the component that updates the framework's own state in every frame.
void add_update(GameLib& app, rt::Object& object);

/// Opens the first screen. False, and nothing happens, while others run.
bool XdGUIBegin(GameLib& app, Opening screen);
void XdGUIAdd(GameLib& app, Opening screen);
/// Like `XdGUIAdd`, but with `FadeLayer` the screen that the layer held fades out first.
void XdGUIChange(GameLib& app, Opening screen);
/// Queues a screen: it is built just before the next one. This works at any time.
void XdGUIStack(GameLib& app, Opening screen);

/// Ends a layer's screen. `action` runs when it has gone; without a transition, just before.
void XdGUIEndLayer(GameLib& app, int layer, ETransition trans = ETransition::None,
                   std::function<void()> action = {});
/// Ends all screens and destroys the driver.
void XdGUIEnd(GameLib& app, ETransition trans = ETransition::None);

/// Ends one layer's screen while others go on. Unlike `XdGUIEndLayer` it doesn't change `IsEnding`.
void UiDelete(GameLib& app, int layer, ETransition trans = ETransition::None,
              std::function<void()> action = {});

/// Hides or shows a layer's screen. With `isInteractable` its special keys are switched off or on
/// as well.
void SetLayerActive(GameLib& app, int layer, bool active, bool isInteractable = true);
void XdGUISleep(GameLib& app, int layer);
/// Shows a layer's screen again and tells it so (`WakeupEnd`).
void XdGUIWakeup(GameLib& app, int layer, bool isInteractable = true);
/// Hides the screens of all layers that are awake, except `notSleepLayer`, and remembers the layers
/// for `screen`; `UiSleepPop` shows them again. Both return whether any layer was remembered.
bool UiSleepPush(GameLib& app, EPrefab screen, const std::vector<int>& notSleepLayer = {});
bool UiSleepPop(GameLib& app, EPrefab screen);

// Nobody calls these yet; each says what it is for.

/// Ends all screens like `XdGUIEnd`, but tells each one before it is removed even without a
/// transition.
void UiEnd(GameLib& app, ETransition trans = ETransition::None);

}  // namespace seirinki::XdGUI::Manager

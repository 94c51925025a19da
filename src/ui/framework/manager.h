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
    bool IsEnding = false;  ///< an end was asked for and is not finished
    /// Layers that were put to sleep on behalf of a screen, a bit for each.
    std::map<EPrefab, std::uint64_t> m_DicSleepLayer;
};

/// Makes the component that watches over all screens.
void add_update(GameLib& app, rt::Object& object);

/// Opens the first screen. False, and nothing happens, while others run.
bool XdGUIBegin(GameLib& app, Opening screen);
void XdGUIAdd(GameLib& app, Opening screen);
/// The same; with FadeLayer, what the layer held fades out first.
void XdGUIChange(GameLib& app, Opening screen);
/// Keeps a screen until the next one is built, and builds it just before. Works at any time.
void XdGUIStack(GameLib& app, Opening screen);

/// Ends a layer's screen. `action` runs when it has gone; without a transition, just before.
void XdGUIEndLayer(GameLib& app, int layer, ETransition trans = ETransition::None,
                   std::function<void()> action = {});
/// Ends all screens, and the driver with them.
void XdGUIEnd(GameLib& app, ETransition trans = ETransition::None);

/// Takes one layer's screen away while others go on; `IsEnding` stays as it is.
void UiDelete(GameLib& app, int layer, ETransition trans = ETransition::None,
              std::function<void()> action = {});

/// Hides or shows a layer's screen; its special keys follow when `isInteractable`.
void SetLayerActive(GameLib& app, int layer, bool active, bool isInteractable = true);
void XdGUISleep(GameLib& app, int layer);
/// Wakes a layer and tells its screen.
void XdGUIWakeup(GameLib& app, int layer, bool isInteractable = true);
/// Puts all layers that are awake to sleep, some left out, and remembers them under a screen's
/// name. The results tell whether any layer changed.
bool UiSleepPush(GameLib& app, EPrefab screen, const std::vector<int>& notSleepLayer = {});
bool UiSleepPop(GameLib& app, EPrefab screen);

// Nobody calls these yet; each says what it is for.

/// Ends all screens and tells each before it goes, also without a transition.
void UiEnd(GameLib& app, ETransition trans = ETransition::None);

}  // namespace seirinki::XdGUI::Manager

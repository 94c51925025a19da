#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "ui/framework/config.h"

namespace rt {
class Camera;
class Object;
class Routine;
struct Rect;
}  // namespace rt

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {
class ControllerBase;
class ViewBase;
}  // namespace seirinki::XdGUI

/// The driver manages the layers that hold the screens: 0 to 7 for screens, 8 for the dialog. It is
/// created when the first screen opens and destroyed when `XdGUIEnd` closes all screens.
namespace seirinki::XdGUI::Driver {

struct LayerInfo;
struct State;

// Durations of fades in steps. A fade makes one step per frame.
inline constexpr int FadeSpd = 5, FadeSpdEnd = 8, FADE_DEFAULT_SPEED = 10, FADE_SPD_DIALOG = 5;
inline constexpr int END_WAIT_TIME = 5;

/// Adds the view and the controller of a screen to its object and returns both.
using ScreenFactory = std::function<std::pair<ViewBase*, ControllerBase*>(GameLib&, rt::Object&)>;

/// The state shared by the screens, the focus and the functions in the namespace `Bridge`. Defined
/// in driver.h.
State& state(GameLib& app);

// The driver

void create(GameLib& app);
void Delete(GameLib& app);
/// Whether the driver exists.
bool IsActive(GameLib& app);
/// Whether any layer holds a screen or is fading.
bool IsRunning(GameLib& app);
rt::Camera* Camera(GameLib& app);
void SetEnabled(GameLib& app, bool enabled);
/// Returns the rectangle of the whole window in pixels.
rt::Rect WindowRect(GameLib& app);
int FrameCount(GameLib& app);
void FrameCountInit(GameLib& app);
/// Starts a routine that stops when the driver is destroyed. It keeps running while the driver is
/// hidden.
void start_routine(GameLib& app, rt::Routine routine);
void SetResult(GameLib& app, int result);      ///< not called yet
void SetResponse(GameLib& app, int response);  ///< not called yet

// Layers. If a layer doesn't exist, queries treat it as empty and changes do nothing.

LayerInfo* layer(GameLib& app, int layer);
rt::Object* LayerRoot(GameLib& app, int layer);
int GetParam(GameLib& app, int layer, int index);
void SetParam(GameLib& app, int layer, int index, int value);
bool IsLayerRunning(GameLib& app, int layer);
bool IsLayerInStack(GameLib& app, int layer);
/// Returns the lowest layer on which a screen is open, or -1 if it isn't open.
int ContainPrefab(GameLib& app, EPrefab screen);
/// Returns the lowest layer that a screen can use, or -1 if there is none.
int GetFreeLayer(GameLib& app);
/// Returns the layers that hold a screen or are fading, except layers that are asleep and the layer
/// of the dialog.
std::vector<int> GetActiveLayerList(GameLib& app);
/// Whether a layer is asleep, which means that it holds a hidden screen.
bool IsSleepLayer(GameLib& app, int layer);
bool ChkLayer(GameLib& app, int layer);
/// Whether a dialog is open, or an enabled screen is on a layer above `base`. The layer `ignored`
/// is ignored.
bool ChkOverlapLayer(GameLib& app, int base, int ignored);
void SetDisableLayer(GameLib& app, int layer, bool disable);
void SetDisableOtherLayer(GameLib& app, int layer, bool disable);
void SetDisableNotDialogLayer(GameLib& app, bool disable);
void SetLayerActive(GameLib& app, int layer, bool active);
void WakeupEnd(GameLib& app, int layer);

// Opening and closing screens

/// Creates a screen on its layer, in place of the previous one. Returns the layer, or -1 if the
/// layer, the template or the screen's classes don't exist.
int UiChange(GameLib& app, const ScreenRequest& screen);
/// Puts a copy of the template `prefab` on a layer and adds the screen's view and controller to it.
void attach_screen(GameLib& app, int layer, const rt::Object& prefab, const ScreenFactory& factory);
void LayerStackAdd(GameLib& app, ScreenRequest screen);
/// Creates the screens that `LayerStackAdd` has queued. `action` is called with the layer of each
/// screen before the screen is created.
void UiChangeStack(GameLib& app, const std::function<void(int)>& action = {});
/// Notifies the screen on a layer, or all screens with -1, that it is about to close.
void UiEndStart(GameLib& app, int layer);
/// Removes the screen on a layer, or all screens with -1.
void EndLayer(GameLib& app, int layer, bool isCallEndLayer = false);

// Commands. Disabled controllers don't receive them.

void SendCommand(GameLib& app, ECommand command, int layer, int param,
                 const std::vector<int>& paramArray = {});
/// Sends a command to every screen except the one on `ownLayer` (-1 = no exception). With
/// `isSleepChk`, hidden screens don't receive it either.
void SendCommandActive(GameLib& app, ECommand command, int param,
                       const std::vector<int>& paramArray = {}, int ownLayer = -1,
                       bool isSleepChk = false);

}  // namespace seirinki::XdGUI::Driver

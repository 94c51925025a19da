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

/// The driver holds the layers on which screens live: 0 to 7 for screens, 8 for the dialog. It
/// exists from the first screen to the end of the last.
namespace seirinki::XdGUI::Driver {

struct LayerInfo;
struct State;

// Steps in which screens fade in and out.
inline constexpr int FadeSpd = 5, FadeSpdEnd = 8, FADE_DEFAULT_SPEED = 10, FADE_SPD_DIALOG = 5;
inline constexpr int END_WAIT_TIME = 5;

/// Gives a screen's object its two components.
using MakeClasses = std::function<std::pair<ViewBase*, ControllerBase*>(GameLib&, rt::Object&)>;

/// What screens, bridge and focus share (driver.h).
State& state(GameLib& app);

// The driver

void create(GameLib& app);
void Delete(GameLib& app);
/// It exists.
bool IsActive(GameLib& app);
/// Some layer holds a screen or fades.
bool IsRunning(GameLib& app);
rt::Camera* Camera(GameLib& app);
void SetEnabled(GameLib& app, bool enabled);
/// The whole picture in pixels.
rt::Rect WindowRect(GameLib& app);
int FrameCount(GameLib& app);
void FrameCountInit(GameLib& app);
/// Lets a routine run that ends with the driver. It goes on while the driver is hidden.
void go_on(GameLib& app, rt::Routine routine);
void SetResult(GameLib& app, int result);      ///< nobody calls it yet
void SetResponse(GameLib& app, int response);  ///< nobody calls it yet

// Layers. A layer that does not exist holds nothing and takes nothing.

LayerInfo* layer(GameLib& app, int layer);
rt::Object* LayerRoot(GameLib& app, int layer);
int GetParam(GameLib& app, int layer, int index);
void SetParam(GameLib& app, int layer, int index, int value);
bool IsLayerRunning(GameLib& app, int layer);
bool IsLayerInStack(GameLib& app, int layer);
/// The lowest layer on which this screen runs; -1 when there is none.
int ContainPrefab(GameLib& app, EPrefab screen);
int GetFreeLayer(GameLib& app, bool isExcludeDialog, bool fromTop);
/// Layers that run and are awake.
std::vector<int> GetActiveLayerList(GameLib& app, bool isExcludeDialog);
/// Its screen is hidden.
bool IsSleepLayer(GameLib& app, int layer);
bool ChkLayer(GameLib& app, int layer);
/// Whether something runs above a layer, one layer left out, or a dialog is open.
bool ChkOverlapLayer(GameLib& app, int base, int without);
void SetDisableLayer(GameLib& app, int layer, bool disable);
void SetDisableOtherLayer(GameLib& app, int layer, bool disable);
void SetDisableNotDialogLayer(GameLib& app, bool disable);
void SetLayerActive(GameLib& app, int layer, bool active);
void WakeupEnd(GameLib& app, int layer);

// Screens come and go

/// Builds a screen in the place of what the layer holds. The result is the layer, or -1.
int UiChange(GameLib& app, const Opening& screen);
/// Puts a copy of a template on a layer and gives it its components.
void attach(GameLib& app, int layer, const rt::Object& made, const MakeClasses& classes);
void LayerStackAdd(GameLib& app, Opening screen);
/// Builds the waiting screens and tells the layer of each before.
void UiChangeStack(GameLib& app, const std::function<void(int)>& action = {});
/// Tells a layer's screen, or all with -1, that its end is coming.
void UiEndStart(GameLib& app, int layer);
/// Ends a layer's screen, or all with -1.
void EndLayer(GameLib& app, int layer, bool isCallEndLayer);

// Commands reach controllers that are not disabled.

void SendCommand(GameLib& app, ECommand command, int layer, int param,
                 const std::vector<int>& paramArray = {});
/// To every running screen but that on `ownLayer`.
void SendCommandActive(GameLib& app, ECommand command, int param,
                       const std::vector<int>& paramArray, int ownLayer, bool isSleepChk);

}  // namespace seirinki::XdGUI::Driver

#pragma once

#include <functional>
#include <string>
#include <vector>

#include "state/engine_canvas.h"
#include "ui/framework/manager.h"

namespace rt::ui {
class Button;
}

/// The only interface between the engine and the screens. The engine opens, changes and ends
/// screens here, sends them commands and gets their results back. Screens use it for the back key
/// and the size of the engine's picture.
///
/// A screen to open is written like this:
/// `XdGUIAdd(app, {.screen = EPrefab::Option00, .phase = 2, .trans = ETransition::Fade})`. Without
/// a layer it takes the lowest free one. Requests do nothing while no screen runs.
namespace seirinki::XdGUI::Bridge {

// The engine's state and picture size

/// Whether the player uses keys or a pad instead of touch.
bool IsKeyInput(const GameLib& app);
bool IsBattle(const GameLib& app);
/// The size of the virtual screen, 1136 × 640 plus its margins, and the width of the margins.
int ScreenWidth(const GameLib& app);
int ScreenHeight(const GameLib& app);
int ScreenOffsetX(const GameLib& app);
int ScreenOffsetY(const GameLib& app);
/// The same with the margins that menus use.
int ScreenWidthLimitX(const GameLib& app);   ///< nobody calls it yet
int ScreenOffsetLimitX(const GameLib& app);  ///< nobody calls it yet
inline constexpr int ScreenCenterX = kMiddleX, ScreenCenterY = kMiddleY;

// Opening and ending screens

/// Whether the classes of a screen exist; some screens still have to be written.
bool has_screen(GameLib& app, EPrefab screen);
/// Opens the first screen; false while others run.
bool XdGUIBegin(GameLib& app, Opening screen);
void XdGUIAdd(GameLib& app, Opening screen);
void XdGUIChange(GameLib& app, Opening screen);
void XdGUIStack(GameLib& app, Opening screen);
using Manager::XdGUIEndLayer;
void XdGUIEndPrefab(GameLib& app, EPrefab screen, ETransition trans = ETransition::None,
                    std::function<void()> action = {});
using Manager::UiDelete;
/// Closes all screens and hides the back key.
void XdGUIEnd(GameLib& app, ETransition trans = ETransition::None);
/// Like `XdGUIEnd`, but every screen is told before it is removed.
void UiEnd(GameLib& app, ETransition trans = ETransition::None);  ///< nobody calls it yet
bool IsEnding(GameLib& app);
/// Places the screens between the engine's layers, as the last engine pass has drawn them.
void place_camera(GameLib& app);

// Hiding screens and showing them again

using Manager::UiSleepPop;
using Manager::UiSleepPush;
using Manager::XdGUISleep;
using Manager::XdGUIWakeup;
// For a screen instead of a layer. The first two return the screen's layer, or -1 if it isn't open.
int XdGUISleepPrefab(GameLib& app, EPrefab screen);
/// Nobody calls it yet.
int XdGUIWakeupPrefab(GameLib& app, EPrefab screen, bool isInteractable = true);
bool IsSleepPrefab(GameLib& app, EPrefab screen);  ///< nobody calls it yet

// What is open

using Driver::ChkLayer;
using Driver::ContainPrefab;
using Driver::GetParam;
using Driver::IsActive;
using Driver::IsLayerRunning;
using Driver::IsRunning;
using Driver::IsSleepLayer;
using Driver::SetParam;
bool IsContainPrefab(GameLib& app, EPrefab screen);
EPrefab GetPrefab(GameLib& app, int layer);
int GetPhase(GameLib& app, int layer);
void SetPhase(GameLib& app, int layer, int phase);
std::vector<int> GetParamArray(GameLib& app, int layer);
void SetParamArray(GameLib& app, int layer, std::vector<int> param);  ///< nobody calls it yet
using Driver::ChkOverlapLayer;
/// The same for screens instead of layers; `without` may be None.
bool ChkOverlapLayer(GameLib& app, EPrefab base, EPrefab without);

/// The number of tabs in the bar of tabs on a layer. The screen beside that bar reads it.
void SetLayerTabMax(GameLib& app, int layer, int max);
int GetLayerTabMax(GameLib& app, int layer);

/// The result and the response that a screen has set. Reading one clears its `Is…` flag.
bool IsResult(GameLib& app);
int Result(GameLib& app);
bool IsResponse(GameLib& app);
int Response(GameLib& app);

// Commands

using Driver::SendCommand;
using Driver::SendCommandActive;
void SendCommand(GameLib& app, ECommand command, EPrefab screen, int param,
                 const std::vector<int>& paramArray = {});

/// Sets the number of steps of the next fade.
void SetFadeSpeed(GameLib& app, int steps);

/// The back key on the screen. A press is reported only once, even if several screens ask in the
/// same frame.
namespace BackBtn {
void Init(GameLib& app, bool title_on);
void End(GameLib& app);
void Clear(GameLib& app);
void ClearTitle(GameLib& app);
void SetDrawTitle(GameLib& app, bool isDraw);  ///< nobody calls it yet
/// Returns whether the back key was pressed, and clears the press. With `isRun` false the press is
/// lost. The framework asks first, before the screens run, and calls `go_back`.
bool Run(GameLib& app, bool isRun);
bool RunTitle(GameLib& app, bool isRun);
}  // namespace BackBtn

// Nobody calls these yet; each says what it is for.

/// Sets how buttons show that they are held, except those that are animated.
void ButtonTransitionSet(rt::Object& object, int transition);
/// Converts a rectangle from pixels of the picture to a space of `width` × `height`.
rt::Rect ConvertRect(GameLib& app, const rt::Rect& rect, float width, float height);

}  // namespace seirinki::XdGUI::Bridge

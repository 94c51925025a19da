#pragma once

#include <functional>
#include <string>
#include <vector>

#include "state/engine_canvas.h"
#include "ui/framework/manager.h"

namespace rt::ui {
class Button;
}

/// The one door between the engine and the screens. The engine opens, changes and ends screens
/// here, sends them commands and gets their results back; screens find the back key and the
/// engine's measures.
///
/// A screen to open is written like this:
/// `XdGUIAdd(app, {.screen = EPrefab::Option00, .phase = 2, .trans = ETransition::Fade})`. Without
/// a layer it takes the lowest free one. Requests do nothing while no screen runs.
namespace seirinki::XdGUI::Bridge {

// The engine's measures

/// Keys or a pad are in use, not fingers.
bool IsKeyInput(const GameLib& app);
bool IsBattle(const GameLib& app);
/// The virtual screen of 1136 × 640 with its margins.
int ScreenWidth(const GameLib& app);
int ScreenHeight(const GameLib& app);
int ScreenOffsetX(const GameLib& app);
int ScreenOffsetY(const GameLib& app);
/// The same with the margins that menus use.
int ScreenWidthLimitX(const GameLib& app);   ///< nobody calls it yet
int ScreenOffsetLimitX(const GameLib& app);  ///< nobody calls it yet
inline constexpr int ScreenCenterX = kMiddleX, ScreenCenterY = kMiddleY;

// Screens come and go

/// Whether the game has a screen; some are still being made.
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
/// Closes all screens and the back key with them.
void XdGUIEnd(GameLib& app, ETransition trans = ETransition::None);
/// The same, but every screen is told before it goes.
void UiEnd(GameLib& app, ETransition trans = ETransition::None);  ///< nobody calls it yet
bool IsEnding(GameLib& app);
/// Puts the screens between the engine's layers, as each pass has drawn them.
void place_camera(GameLib& app);

// Sleep

using Manager::UiSleepPop;
using Manager::UiSleepPush;
using Manager::XdGUISleep;
using Manager::XdGUIWakeup;
// By screen; the result is its layer or -1.
int XdGUISleepPrefab(GameLib& app, EPrefab screen);
/// Nobody calls it yet.
int XdGUIWakeupPrefab(GameLib& app, EPrefab screen, bool isInteractable = true);
bool IsSleepPrefab(GameLib& app, EPrefab screen);  ///< nobody calls it yet

// What runs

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
/// Screens by name instead of layers; None leaves nothing out.
bool ChkOverlapLayer(GameLib& app, EPrefab base, EPrefab without);

/// How many tabs the bar of tabs on a layer has, for the screen that it serves.
void SetLayerTabMax(GameLib& app, int layer, int max);
int GetLayerTabMax(GameLib& app, int layer);

/// What a screen has to say, once: reading takes it.
bool IsResult(GameLib& app);
int Result(GameLib& app);
bool IsResponse(GameLib& app);
int Response(GameLib& app);

// Commands

using Driver::SendCommand;
using Driver::SendCommandActive;
void SendCommand(GameLib& app, ECommand command, EPrefab screen, int param,
                 const std::vector<int>& paramArray = {});

/// Steps of the next fade.
void SetFadeSpeed(GameLib& app, int steps);

/// The back key on the screen. A press is seen by one question only, even when several screens ask
/// in the same frame.
namespace BackBtn {
void Init(GameLib& app, bool title_on);
void End(GameLib& app);
void Clear(GameLib& app);
void ClearTitle(GameLib& app);
void SetDrawTitle(GameLib& app, bool isDraw);  ///< nobody calls it yet
/// Whether it was pressed; asking takes the press, and the framework asks first (`go_back`). One
/// while `isRun` is false is lost.
bool Run(GameLib& app, bool isRun);
bool RunTitle(GameLib& app, bool isRun);
}  // namespace BackBtn

// Nobody calls these yet; each says what it is for.

/// Sets how buttons show that they are held, except those that are animated.
void ButtonTransitionSet(rt::Object& object, int transition);
/// Where a picture's pixels lie in a space of another size.
rt::Rect ConvertRect(GameLib& app, const rt::Rect& rect, float width, float height);

}  // namespace seirinki::XdGUI::Bridge

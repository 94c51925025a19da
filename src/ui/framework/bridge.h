#pragma once

#include <functional>
#include <string>
#include <vector>

#include "state/engine_canvas.h"
#include "ui/framework/manager.h"

namespace rt::ui {
class Button;
}

/// The interface between the engine and the screens. The engine uses it to open, replace and close
/// screens, to send them commands and to read their results. Screens use it, too, for example to
/// open other screens.
///
/// To open a screen, write `XdGUIAdd(app, {.screen = EPrefab::Option00, .phase = 2, .trans =
/// ETransition::Fade})`. Without a layer, the screen gets the lowest free one. While no screen
/// is open, all requests are ignored except `XdGUIBegin`, and `XdGUIStack` with a layer.
namespace seirinki::XdGUI::Bridge {

// The state of the engine and the size of its virtual screen

/// Whether the player currently uses the keyboard or a gamepad instead of touch.
bool IsKeyInput(const GameLib& app);
bool IsBattle(const GameLib& app);
/// The size of the virtual screen in pixels, and the width of its margins. Without margins, the
/// screen has 1136 × 640 pixels. A wider or taller window shows margins around this area.
int ScreenWidth(const GameLib& app);
int ScreenHeight(const GameLib& app);
int ScreenOffsetX(const GameLib& app);
int ScreenOffsetY(const GameLib& app);
/// Like `ScreenWidth` and `ScreenOffsetX`, but without margins if the window is wider than 16:9.
int ScreenWidthLimitX(const GameLib& app);   ///< not called yet
int ScreenOffsetLimitX(const GameLib& app);  ///< not called yet
inline constexpr int ScreenCenterX = kCentreX, ScreenCenterY = kCentreY;

// Opening and closing screens

/// Whether the classes of a screen exist. Some screens aren't implemented yet.
bool has_screen(GameLib& app, EPrefab screen);
/// Opens the first screen. Returns false if another screen is already open.
bool XdGUIBegin(GameLib& app, ScreenRequest screen);
void XdGUIAdd(GameLib& app, ScreenRequest screen);
void XdGUIChange(GameLib& app, ScreenRequest screen);
void XdGUIStack(GameLib& app, ScreenRequest screen);
using Manager::XdGUIEndLayer;
void XdGUIEndPrefab(GameLib& app, EPrefab screen, ETransition trans = ETransition::None,
                    std::function<void()> action = {});
using Manager::UiDelete;
/// Closes all screens and hides the back key.
void XdGUIEnd(GameLib& app, ETransition trans = ETransition::None);
/// Like `XdGUIEnd`, but calls `DestroyBegin` on every screen even without a transition.
void UiEnd(GameLib& app, ETransition trans = ETransition::None);  ///< not called yet
bool IsEnding(GameLib& app);
/// Sets the depth of the camera that draws the screens. The screens have to cover all engine layers
/// up to the one that `raise_ui_screens` has stored.
void update_camera_depth(GameLib& app);

// Hiding screens and showing them again

using Manager::UiSleepPop;
using Manager::UiSleepPush;
using Manager::XdGUISleep;
using Manager::XdGUIWakeup;
// These functions take a screen instead of a layer. The first two return the screen's layer, or -1
// if the screen isn't open.
int XdGUISleepPrefab(GameLib& app, EPrefab screen);
/// Not called yet.
int XdGUIWakeupPrefab(GameLib& app, EPrefab screen, bool isInteractable = true);
bool IsSleepPrefab(GameLib& app, EPrefab screen);  ///< not called yet

// Information about open screens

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
void SetParamArray(GameLib& app, int layer, std::vector<int> param);  ///< not called yet
using Driver::ChkOverlapLayer;
/// Whether a dialog is open, or an enabled screen is on a layer above the screen `base`. The screen
/// `ignored` is ignored; it may be `None`.
bool ChkOverlapLayer(GameLib& app, EPrefab base, EPrefab ignored);

/// The number of tabs in the tab bar on a layer. The screen beside the tab bar reads it.
void SetLayerTabMax(GameLib& app, int layer, int max);
int GetLayerTabMax(GameLib& app, int layer);

/// Two numbers that a screen can set for the code that has opened it. Both work in the same way:
/// reading a number clears its `Is…` flag.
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

/// The on-screen back key. A press is reported only once, even if several screens check for it in
/// the same frame.
namespace BackBtn {
/// Shows the back key. With `title_on`, also shows the key that returns to the title.
void Init(GameLib& app, bool title_on = false);
void End(GameLib& app);
void Clear(GameLib& app);
void ClearTitle(GameLib& app);
void SetDrawTitle(GameLib& app, bool isDraw);  ///< not called yet
/// Returns whether the back key was pressed, and clears the press. With `isRun` false, it discards
/// the press and returns false. The framework calls this function before the screens run, and calls
/// `go_back` if the key was pressed.
bool Run(GameLib& app, bool isRun);
bool RunTitle(GameLib& app, bool isRun);
}  // namespace BackBtn

// Not called yet.

/// Sets how the buttons in `object` look while they are held. Animated buttons don't change.
void ButtonTransitionSet(rt::Object& object, int transition);
/// Converts a rectangle from window pixels to a coordinate space of `width` × `height`.
rt::Rect ConvertRect(GameLib& app, const rt::Rect& rect, float width, float height);

}  // namespace seirinki::XdGUI::Bridge

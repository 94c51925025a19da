#pragma once

#include "ui/framework/bases.h"
#include "ui/framework/layers.h"

namespace seirinki::XdGUI::Driver {

/// The contents of a layer.
struct LayerInfo {
    EPrefab Prefab = EPrefab::None;  ///< None for an empty layer and for dialogs
    int Phase = 0;                   ///< selects what the screen shows; the screen may change it
    std::vector<int> Param;
    Handle<rt::Object> Obj;
    Handle<ViewBase> View;
    Handle<ControllerBase> Controller;
    bool IsFade = false;  ///< a transition is running
    double since = 0;     ///< time at which the screen was created, on the unscaled clock
    int tabs = 0;         ///< number of tabs, if the screen is a tab bar
};

/// The state shared by the screens, the bridge and the focus. It outlives the driver.
struct State {
    std::vector<LayerInfo> layers;          ///< one per layer while the driver exists
    std::vector<Handle<rt::Object>> roots;  ///< "Layer_0" … "Layer_7", "Layer_Dialog"
    std::vector<Opening> LayerStackList;  ///< queued screens, created together with the next screen

    bool IsResult = false, IsResponse = false;
    int Result = 0, Response = 0;
    bool KeyInputFlag = false;          ///< the player uses the keyboard or a gamepad, not touch
    bool KeyInputLock = false;          ///< keeps `KeyInputFlag` true
    bool isKeyInputFlagChange = false;  ///< `KeyInputFlag` has changed in this frame
    int m_FrameCount = 0;    ///< frame counter for the pulse of cursors; a new cursor resets it
    int m_XdGUIEndWait = 0;  ///< frames left to wait after all screens have been closed
    int FadeSpeed = 0;       ///< number of steps of the next transition
    float FadeSpeedRate = 1;

    std::function<void(int)> m_Decision;  ///< receives the result of the open dialog

    /// Set by a screen that returns to the menu; the menu reads and clears it.
    bool isMenuBack = false;
    bool isTabLock = false;      ///< the tabs can't be switched or get the focus
    bool isXdCameraOff = false;  ///< the engine has switched the screens' camera off
    /// Whether a press began on the backdrop outside the window and hasn't left the backdrop since.
    bool m_isNextSelect = false;

    int m_NotFlipCount = 0;           ///< frames left to show the captured frame, plus one
    Handle<rt::Object> m_NotFlipObj;  ///< shows the captured frame above all screens

    Handle<rt::Object> object;  ///< the driver's own object
    Mapper parts;
};

}  // namespace seirinki::XdGUI::Driver

#pragma once

#include "ui/framework/bases.h"
#include "ui/framework/layers.h"

namespace seirinki::XdGUI::Driver {

/// What a layer holds.
struct LayerInfo {
    EPrefab Prefab = EPrefab::None;  ///< None on an empty layer, and for dialogs
    int Phase = 0;                   ///< tells the screen what to show; the screen may change it
    std::vector<int> Param;
    Handle<rt::Object> Obj;
    Handle<ViewBase> View;
    Handle<ControllerBase> Controller;
    bool IsFade = false;  ///< a transition is running
    double since = 0;     ///< when the screen was built, on the unscaled clock
    int tabs = 0;         ///< number of tabs, if the screen is a bar of tabs
};

/// The state that the screens, the bridge and the focus share. It outlives the driver.
struct State {
    std::vector<LayerInfo> layers;          ///< one for each layer while the driver exists
    std::vector<Handle<rt::Object>> roots;  ///< "Layer_0" … "Layer_7", "Layer_Dialog"
    std::vector<Opening> LayerStackList;    ///< queued screens, built together with the next one

    bool IsResult = false, IsResponse = false;
    int Result = 0, Response = 0;
    bool KeyInputFlag = false;          ///< the player uses keys or a pad, not fingers
    bool KeyInputLock = false;          ///< keeps `KeyInputFlag` true
    bool isKeyInputFlagChange = false;  ///< `KeyInputFlag` has changed in this frame
    int m_FrameCount = 0;    ///< frame counter for the pulse of cursors; a new cursor resets it
    int m_XdGUIEndWait = 0;  ///< frames left to wait after all screens have ended
    int FadeSpeed = 0;       ///< steps of the next transition
    float FadeSpeedRate = 1;

    std::function<void(int)> m_Decision;  ///< gets the result of the open dialog

    bool isMenuBack = false;     ///< a screen returns to the menu, which reads and clears this
    bool isTabLock = false;      ///< the tabs can't be switched or get the focus
    bool isXdCameraOff = false;  ///< the engine has switched the screens' camera off
    /// A press began on the backdrop beside the window and hasn't left it.
    bool m_isNextSelect = false;

    int m_NotFlipCount = 0;           ///< frames for which the still picture stays, plus one
    Handle<rt::Object> m_NotFlipObj;  ///< the object with the still picture, over all screens

    Handle<rt::Object> object;  ///< the driver's own object
    Mapper parts;
};

}  // namespace seirinki::XdGUI::Driver

#pragma once

#include "ui/framework/bases.h"
#include "ui/framework/layers.h"

namespace seirinki::XdGUI::Driver {

/// What a layer holds.
struct LayerInfo {
    EPrefab Prefab = EPrefab::None;  ///< None on an empty layer, and for dialogs
    int Phase = 0;                   ///< the caller's and the screen's own
    std::vector<int> Param;
    Handle<rt::Object> Obj;
    Handle<ViewBase> View;
    Handle<ControllerBase> Controller;
    bool IsFade = false;  ///< a transition is going on
    double since = 0;     ///< when it came into sight, on the clock that nothing scales
    int tabs = 0;         ///< how many it has, when it is a bar of tabs
};

/// What screens, bridge and focus share. It stays when the driver goes.
struct State {
    std::vector<LayerInfo> layers;          ///< one for each layer while the driver exists
    std::vector<Handle<rt::Object>> roots;  ///< "Layer_0" … "Layer_7", "Layer_Dialog"
    std::vector<Opening> LayerStackList;    ///< built together with the next screen

    bool IsResult = false, IsResponse = false;
    int Result = 0, Response = 0;
    bool KeyInputFlag = false;          ///< the player uses keys or a pad, not fingers
    bool KeyInputLock = false;          ///< … and that stays so
    bool isKeyInputFlagChange = false;  ///< it changed in this frame
    int m_FrameCount = 0;               ///< for cursors; screens may set it back
    int m_XdGUIEndWait = 0;             ///< frames to go after everything has ended
    int FadeSpeed = 0;                  ///< steps of the next transition
    float FadeSpeedRate = 1;

    std::function<void(int)> m_Decision;  ///< gets the result of the open dialog

    bool isMenuBack = false;      ///< a screen returns to the menu, which takes note and clears it
    bool isTabLock = false;       ///< tabs are out of reach
    bool isXdCameraOff = false;   ///< the engine has switched the screens' camera off
    bool m_isNextSelect = false;  ///< a press began outside the window

    int m_NotFlipCount = 0;           ///< frames left of the still picture, and one
    Handle<rt::Object> m_NotFlipObj;  ///< … which lies over everything

    Handle<rt::Object> object;  ///< the driver itself
    Mapper parts;
};

}  // namespace seirinki::XdGUI::Driver

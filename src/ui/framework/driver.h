#pragma once

#include "ui/framework/layers.h"
#include "ui/framework/screen_base.h"

namespace seirinki::XdGUI::Driver {

/// The contents of a layer.
struct LayerInfo {
    EPrefab Prefab = EPrefab::None;  ///< None for an empty layer and for dialogs
    int Phase = 0;                   ///< selects what the screen shows; the screen may change it
    std::vector<int> Param;
    Handle<rt::Object> Obj;
    Handle<ViewBase> View;
    Handle<ControllerBase> Controller;
    bool IsFade = false;    ///< a transition is running
    double created_at = 0;  ///< time at which the screen was created, on the unscaled clock
    int tab_count = 0;      ///< 0 if the screen isn't a tab bar
};

/// The state shared by the screens, the focus and the functions in the namespace `Bridge`. It
/// outlives the driver.
struct State {
    std::vector<LayerInfo> layers;  ///< one per layer while the driver exists
    /// The objects "Layer_0" to "Layer_7" and "Layer_Dialog".
    std::vector<Handle<rt::Object>> roots;
    std::vector<ScreenRequest>
        LayerStackList;  ///< queued screens, created together with the next screen

    bool IsResult = false, IsResponse = false;
    int Result = 0, Response = 0;
    bool KeyInputFlag = false;          ///< the player uses the keyboard or a gamepad, not touch
    bool KeyInputLock = false;          ///< keeps `KeyInputFlag` true
    bool isKeyInputFlagChange = false;  ///< `KeyInputFlag` has changed in this frame
    int m_FrameCount = 0;    ///< frame counter for the pulse of cursors; a new cursor resets it
    int m_XdGUIEndWait = 0;  ///< counts down after all screens have been closed; not read
    int FadeSpeed = 0;       ///< number of steps of the next transition
    float FadeSpeedRate = 1;

    std::function<void(int)> m_Decision;  ///< receives the result of the open dialog

    bool isMenuBack = false;     ///< not used yet
    bool isTabLock = false;      ///< the tabs can't be switched or get the focus
    bool isXdCameraOff = false;  ///< the engine has switched the screens' camera off
    /// Whether a press began on the backdrop outside the window and hasn't left the backdrop since.
    bool m_isNextSelect = false;

    /// While screens are being rebuilt, a copy of the last frame covers them. This is the number of
    /// frames left until the copy is removed, plus one.
    int m_NotFlipCount = 0;
    Handle<rt::Object> m_NotFlipObj;  ///< shows this copy above all screens

    Handle<rt::Object> object;  ///< the driver's own object
    Mapper elements;
};

}  // namespace seirinki::XdGUI::Driver

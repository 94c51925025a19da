#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

#include "runtime/math.h"
#include "ui/framework/config.h"
#include "ui/framework/selectable.h"

namespace seirinki::XdGUI {

/// A widget that the focus can reach.
struct FocusInfo {
    int Layer = 0;
    Handle<ISelectable> Selectable;
    rt::Vec2 Pos{0};  ///< its middle when it was registered, in pixels from the top left
    rt::Rect m_Rect;
    std::function<void(bool)>
        ActionSelected;  ///< true when it gets the focus, false when it loses it
    std::function<void(bool)> ActionDecided;  ///< true on confirm, false on cancel
    bool IsScrollV = false;                   ///< a list that moves its own selection
};

/// What a key does on a layer, whatever has the focus.
struct SpecialKeyAction {
    int layer = 0;
    int keyType = 0;
    std::function<void()> action;
    bool isKeyOff = false;
    bool gives_way = false;   ///< to whatever else the key does on this layer
    Handle<rt::Object> mark;  ///< on the button that does the same; may be none
};

/// Everything that the focus knows of the nine layers.
struct FocusState {
    struct LayerFocus {
        Handle<ISelectable> remembered;                ///< where the focus comes back to
        bool isReturnFocusForced = false;              ///< … also when the player uses fingers
        int tabNum = 0;                                ///< from 2 on the layer has a row of tabs
        std::function<void(bool)> cursorActiveAction;  ///< shows or hides the list's cursor
        bool isNonListData = false;  ///< the list is empty: the tabs keep the focus
        bool isTabMoveMode = false;  ///< the row of tabs has the focus
    };

    std::array<LayerFocus, AllLayerCount> layers;
    LayerFocus nowhere;  ///< for layers that don't exist
    std::vector<SpecialKeyAction> specialKeys;
    std::vector<FocusInfo> infos;
    int selected = 0;     ///< among `infos`
    bool active = false;  ///< there is a driver
    bool Disabled = false;
    bool isTabMoveModeLock = false;  ///< a switch of tabs is going on; the mode outlives it
    int cursorMoveWait = 0;          ///< frames in which keys rest
    int tabChageWait = 0;            ///< frames in which tabs are neither entered nor left
    int uiChangeWait = 0;            ///< frames after a change of screens without any input
    /// Pressed while a screen comes in, from the first arrow on: they count afterwards, one a
    /// frame.
    std::vector<std::int64_t> early_keys;
    int early_frames = 0;     ///< for which they still count
    bool slides_in = false;   ///< a screen that takes keys as soon as it is in place
    bool by_confirm = false;  ///< the confirm key has opened it all, and may be pressed twice
    bool builds_tab = false;  ///< an arrow has asked for another tab, which is on its way
    bool held = false;  ///< the arrow of this frame only repeats, and stops at the end of a list
    bool had_keys = false;  ///< the player used keys when the focus last looked
    /// The player takes up keys, and hasn't seen yet where their cursor is.
    bool takes_up_keys = false;
    int decided_on = -1;     ///< the layer on which the confirm key was heard last …
    double decided_at = -1;  ///< … and when, on the clock that nothing scales; -1 after an arrow
    bool IsFocusMove = false;  ///< in this frame the focus moved or its widget took the key
    struct {
        Handle<ISelectable> widget;
        ESelectableDir dir{};
    } request;  ///< a step of a list that is still to be made
};

}  // namespace seirinki::XdGUI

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
    /// Called with true when the widget gets the focus, with false when it loses it.
    std::function<void(bool)> ActionSelected;
    std::function<void(bool)> ActionDecided;  ///< called with true on confirm, with false on cancel
    bool IsScrollV = false;                   ///< a list that moves its own selection
};

/// The action of a special key on a layer. It works whichever widget has the focus.
struct SpecialKeyAction {
    int layer = 0;
    int keyType = 0;
    std::function<void()> action;
    bool isKeyOff = false;
    bool gives_way = false;   ///< removed once the layer gives the key another action
    Handle<rt::Object> mark;  ///< the key's letter on the button with the same action; may be none
};

/// The state of the focus on all nine layers.
struct FocusState {
    struct LayerFocus {
        Handle<ISelectable> remembered;  ///< the widget to which the focus returns
        /// The focus returns there even if the player uses touch.
        bool isReturnFocusForced = false;
        int tabNum = 0;  ///< number of tabs; only with 2 or more can they take the focus
        std::function<void(bool)> cursorActiveAction;  ///< shows or hides the list's cursor
        bool isNonListData = false;  ///< the list is empty: the tabs keep the focus
        bool isTabMoveMode = false;  ///< the row of tabs has the focus
    };

    std::array<LayerFocus, AllLayerCount> layers;
    LayerFocus nowhere;  ///< stands in for any layer that doesn't exist
    std::vector<SpecialKeyAction> specialKeys;
    std::vector<FocusInfo> infos;
    int selected = 0;     ///< index of the focused widget in `infos`
    bool active = false;  ///< whether the driver exists
    bool Disabled = false;
    /// The tab is being switched: `isTabMoveMode` survives the end of the old list.
    bool isTabMoveModeLock = false;
    int cursorMoveWait = 0;  ///< frames for which the focus doesn't react to keys yet
    int tabChageWait = 0;    ///< frames for which the focus can neither enter nor leave the tabs
    int uiChangeWait = 0;    ///< frames for which nothing takes input after a change of screens
    /// Keys pressed while a screen was still opening, beginning with the first arrow key. They are
    /// handled afterwards, one press per frame.
    std::vector<std::int64_t> early_keys;
    int early_frames = 0;    ///< frames until `early_keys` are discarded
    bool slides_in = false;  ///< the menu is sliding in and takes keys as soon as it is in place
    /// The confirm key has opened the screens: a second press may be a double press.
    bool by_confirm = false;
    bool builds_tab = false;  ///< an arrow key has switched tabs, and the new tab isn't built yet
    /// The arrow key is held down and only repeats: it stops at the end of a list.
    bool held = false;
    bool had_keys = false;  ///< whether the player used keys in the previous frame
    /// The player has just switched to keys or a pad, and the cursor hasn't been shown yet.
    bool takes_up_keys = false;
    int decided_on = -1;     ///< the layer of the last press of the confirm key
    double decided_at = -1;  ///< its time on the unscaled clock; -1 after an arrow key
    /// The focus has moved in this frame, or its widget has used the key.
    bool IsFocusMove = false;
    struct {
        Handle<ISelectable> widget;
        ESelectableDir dir{};
    } request;  ///< a step that a list was asked to make, done in the next update
};

}  // namespace seirinki::XdGUI

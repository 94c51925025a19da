#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

#include "runtime/math.h"
#include "ui/framework/config.h"
#include "ui/framework/selectable.h"

namespace seirinki::XdGUI {

/// A widget that can get the focus.
struct FocusInfo {
    int Layer = 0;
    Handle<ISelectable> Selectable;
    rt::Vec2 Pos{0};  ///< centre when it was registered, in pixels from the top left
    rt::Rect m_Rect{};
    /// Called with true when the widget gets the focus, and with false when it loses the focus.
    std::function<void(bool)> ActionSelected;
    std::function<void(bool)> ActionDecided;  ///< called with true on confirm, with false on cancel
    bool IsScrollV = false;                   ///< a list, which handles the arrow keys itself
};

/// The action of a special key on a layer. It works no matter which widget has the focus.
struct SpecialKeyAction {
    int layer = 0;
    int keyType = 0;
    std::function<void()> action;
    bool isKeyOff = false;
    bool is_replaceable = false;  ///< removed once the layer assigns another action to the key
    Handle<rt::Object>
        key_letter;  ///< the key's letter on the button with the same action; may be null
};

/// The state of the focus on all nine layers.
struct FocusState {
    struct LayerFocus {
        Handle<ISelectable> return_target;  ///< the widget to which the focus returns
        /// Whether the focus returns to `return_target` even if the player uses touch.
        bool isReturnFocusForced = false;
        int tabNum = 0;  ///< number of tabs; with fewer than 2, they can't get the focus
        std::function<void(bool)> cursorActiveAction;  ///< shows or hides the list's cursor
        bool isNonListData = false;  ///< the list is empty, so the tabs keep the focus
        bool isTabMoveMode = false;  ///< the tab bar has the focus
    };

    std::array<LayerFocus, AllLayerCount> layers;
    LayerFocus fallback_layer;  ///< fallback for layers that don't exist
    std::vector<SpecialKeyAction> specialKeys;
    std::vector<FocusInfo> infos;
    int focused_index = 0;  ///< in `infos`
    bool active = false;    ///< whether the driver of the screens exists (layers.h)
    bool Disabled = false;
    /// Set while a tab is being switched. `isTabMoveMode` then stays set when the old list is
    /// removed.
    bool is_switching_tabs = false;
    int cursorMoveWait = 0;  ///< frames left in which the focus ignores keys
    int tabChageWait = 0;    ///< frames left in which the focus can't enter or leave the tabs
    int uiChangeWait = 0;  ///< frames left in which all input is ignored after a change of screens
    /// Keys pressed while a screen was still opening. They are handled once the screen takes input,
    /// one press per frame. Presses that were probably meant for the previous screen aren't stored
    /// (see `buffer_early_keys`).
    std::vector<std::int64_t> early_keys;
    int early_key_frames = 0;  ///< frames until `early_keys` are discarded
    /// The menu is sliding in and handles keys as soon as it is in place.
    bool is_menu_sliding_in = false;
    /// The screens were opened with the confirm key, so a second press may be an accidental double
    /// press.
    bool opened_by_confirm = false;
    /// An arrow key has switched tabs, and the new tab hasn't been built yet.
    bool is_building_tab = false;
    /// The arrow key is held down and repeats. The selection then stops at the end of a list
    /// instead of wrapping around.
    bool is_key_repeating = false;
    bool had_key_input = false;  ///< whether the player used keys in the previous frame
    /// The player has just switched to the keyboard or a gamepad, and the cursor hasn't been shown
    /// yet.
    bool switched_to_keys = false;
    int last_confirm_layer = -1;  ///< the layer on which the confirm key was last pressed
    /// Time of that press on the unscaled clock, or -1 after an arrow key.
    double last_confirm_time = -1;
    /// Whether an arrow key has moved the focus in this frame, or led back to the focused widget.
    /// Not read.
    bool IsFocusMove = false;
    struct {
        Handle<ISelectable> widget;
        ESelectableDir dir{};
    } requested_move;  ///< a step within a list, requested by `FocusMove` and made in the next
                       ///< update
};

}  // namespace seirinki::XdGUI

#pragma once

#include <functional>
#include <vector>

#include "ui/framework/focus_state.h"

namespace seirinki {
struct GameLib;
}

/// Handles keyboard and gamepad input on screens. A screen registers its widgets. Arrow keys move
/// the focus along the links between the widgets, and the functions of the focused widget are
/// called. Touch input isn't handled here.
namespace seirinki::XdGUI::InputFocus {

inline constexpr int SPECIAL_KEY_ARRAY_MAX = 48;
enum SpecialKey : int {
    SPECIAL_KEY_X,
    SPECIAL_KEY_Y,
    SPECIAL_KEY_L,
    SPECIAL_KEY_R,
    SPECIAL_KEY_PLUS,
    SPECIAL_KEY_START,
};

// Called by the driver

void Begin(GameLib& app);
void End(GameLib& app);
/// Handles the keys of a frame. Call once per frame.
void Update(GameLib& app);
/// Blocks all input for 5 frames after screens have changed.
void UiChangeEnd(GameLib& app);
/// Removes the widgets of a layer. The focus returns to the highest layer that still has a widget.
/// With `isCallEndLayer`, the layer's tabs keep the focus if they have it.
void FocusRemove(GameLib& app, int layer, bool isCallEndLayer = false);
void FocusClear(GameLib& app);
/// Freezes the look of the widgets on the focused layer while a dialog covers them, or ends the
/// freeze.
void SetFocusSetSkip(GameLib& app, bool skip);

// Registering. With `isScrollV`, the widget is a list, which handles the arrow keys itself.

inline constexpr bool kIsList = true;  ///< for `isScrollV`

void FocusAdd(GameLib& app, int layer, ISelectable& widget, std::function<void(bool)> on_selected,
              std::function<void(bool)> on_decided, bool isScrollV = false);
/// Registers a widget, to which the focus also returns when a layer above it is closed. The confirm
/// key calls `action`.
void SetFocusAdd(GameLib& app, int layer, ISelectable& widget, std::function<void()> action,
                 bool isScrollV = false);
/// Registers several widgets. Each widget shows its cursor only while it has the focus. When a
/// widget gets the focus, its index is passed to `selectAction`. The confirm key works like a tap.
void SetFocusAdd(GameLib& app, int layer, const std::vector<ISelectable*>& widgets,
                 std::function<void(int)> selectAction = {});
void ISelectableListSet(GameLib& app, int layer, ISelectable* widget);
void ISelectableListDelete(GameLib& app, int layer);
void SetReturnFocusForced(GameLib& app, int layer);

// Moving

/// Gives the focus to a widget. Screens pass `KeyInputFlag` as `isSetSelectedActive`, so that no
/// cursor appears while the player uses touch. The widget is then only remembered: when the player
/// starts to use keys, the focus starts at this widget and not in the tabs.
void FocusSet(GameLib& app, ISelectable* widget, bool isSetSelectedActive = true);
/// Returns the index of a widget among all registered widgets, or -1 if it isn't registered.
int FindFocus(GameLib& app, const ISelectable* widget);
/// Moves the focus as if an arrow key had been pressed on this widget. Not called yet.
void FocusMove(GameLib& app, ISelectable& widget, ESelectableDir dir);
/// Returns the widget with the focus, or null if there is none.
ISelectable* Focused(GameLib& app);

// Lists with a tab bar. The tabs can get the focus.

void SetTabChageData(GameLib& app, int layer, int tabNum,
                     std::function<void(bool)> cursorActiveAction, bool isNonListData = false);
/// Call when the player has pressed a button by touch or with the mouse. If the button's widget is
/// registered, keys then continue from that widget.
void remember_pressed_button(GameLib& app, const Handle<rt::ui::Button>& button);
/// Stores whether the layer's list is empty. If it is, the tabs get the focus.
void SetNonListDataMode(GameLib& app, int layer, bool isNonListData);
void SetTabSelectMode(GameLib& app, int layer, bool isTabMode);
/// Gives the focus to the layer's tabs. Returns false if there are no tabs or they already have the
/// focus. The back key does this before it closes a page.
bool SetTryTabSelectMode(GameLib& app, int layer);
bool GetIsTabMode(GameLib& app, int layer);
/// Selects the tab that is `add` tabs after the selected one.
void SendCommandTabCursorAdd(GameLib& app, int add);

// Special keys. They work no matter which widget has the focus.

/// Assigns an action to a special key on a layer. `button` is the button with the same action.
/// While the player uses the keyboard or a gamepad, the button's child "key" shows the letter of
/// the key.
void SetSpecialKeyActionSet(GameLib& app, std::function<void()> action, int keyType, int layer,
                            rt::Object* button = nullptr);
/// Makes L and R turn pages, unless the layer has other actions for these keys. `turn` is called
/// with -1 or 1.
void SetPageKeys(GameLib& app, int layer, const std::function<void(int)>& turn);
/// Removes the special keys of a layer, or of all layers with -1.
void SpecialKeyDelete(GameLib& app, int layer);
void SetSpecialKeyDisable(GameLib& app, int layer, bool isDisable);
bool IsSelectKey(GameLib& app, int keyType);

/// Returns the index that is `step` entries after `current` in a list of `count` entries. It wraps
/// around at the ends, unless the arrow key is held down.
int next_list_index(GameLib& app, int current, int step, int count);

}  // namespace seirinki::XdGUI::InputFocus

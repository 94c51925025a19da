#pragma once

#include <functional>
#include <vector>

#include "ui/framework/focus_state.h"

namespace seirinki {
struct GameLib;
}

/// Handles keys and pads on screens. A screen registers its widgets; the focus moves along their
/// links and calls their functions. Touches don't pass through here.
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
/// Handles the keys of a frame. To be called once per frame.
void Update(GameLib& app);
/// Blocks all input for 5 frames after screens have changed.
void UiChangeEnd(GameLib& app);
/// Removes a layer's widgets; the focus returns to the highest layer that still has one.
void FocusRemove(GameLib& app, int layer, bool isCallEndLayer);
void FocusClear(GameLib& app);
/// Freezes how the widgets of the focused layer look while a dialog lies over them, or ends that.
void SetFocusSetSkip(GameLib& app, bool skip);

// Registering

void FocusAdd(GameLib& app, int layer, ISelectable& widget, std::function<void(bool)> selected,
              std::function<void(bool)> decided, bool isScrollV = false);
/// Registers one widget: the confirm key runs `action` on it, and the focus returns to it.
void SetFocusAdd(GameLib& app, int layer, ISelectable& widget, std::function<void()> action,
                 bool isScrollV = false);
/// Registers several widgets. Each shows its cursor only while it has the focus, and passes its
/// index to `selectAction` when it gains it. The confirm key works like a tap.
void SetFocusAdd(GameLib& app, int layer, const std::vector<ISelectable*>& widgets,
                 std::function<void(int)> selectAction = {});
void ISelectableListSet(GameLib& app, int layer, ISelectable* widget);
void ISelectableListDelete(GameLib& app, int layer);
void SetReturnFocusForced(GameLib& app, int layer);

// Moving

/// Gives the focus to a widget. Screens pass `KeyInputFlag` as `isSetSelectedActive`, so that no
/// cursor appears while the player uses touch: the widget is then only remembered, and keys begin
/// there, not in the tabs, as soon as they are used.
void FocusSet(GameLib& app, ISelectable* widget, bool isSetSelectedActive = true);
/// Returns the index of a widget among all registered ones; -1 if it isn't registered.
int FindFocus(GameLib& app, const ISelectable* widget);
/// Moves the focus as if an arrow key had been pressed on this widget. Nobody calls it yet.
void FocusMove(GameLib& app, ISelectable& widget, ESelectableDir dir);
/// Returns the widget with the focus; null if there is none.
ISelectable* Focused(GameLib& app);

// Lists with a row of tabs: the tabs can take the focus.

void SetTabChageData(GameLib& app, int layer, int tabNum,
                     std::function<void(bool)> cursorActiveAction, bool isNonListData = false);
/// Makes keys continue from the widget of a button that a finger or the mouse has pressed, if that
/// widget is registered.
void follow_pointer(GameLib& app, const Handle<rt::ui::Button>& button);
/// Notes whether the layer's list is empty. If it is, the tabs take the focus.
void SetNonListDataMode(GameLib& app, int layer, bool isNonListData);
void SetTabSelectMode(GameLib& app, int layer, bool isTabMode);
/// Gives the focus to the layer's tabs. Returns false if there are none or they already have it.
/// The back key tries this first.
bool SetTryTabSelectMode(GameLib& app, int layer);
bool GetIsTabMode(GameLib& app, int layer);
void SendCommandTabCursorAdd(GameLib& app, int add, bool isSleepChk);

// Special keys: they work whichever widget has the focus

/// Gives a special key an action on a layer. `button` is the button with the same action: while
/// keys or a pad are in use, its part "key" shows the letter of the key.
void SetSpecialKeyActionSet(GameLib& app, std::function<void()> action, int keyType, int layer,
                            rt::Object* button = nullptr);
/// Makes L and R turn pages, unless the layer uses them for something else. `turn` gets -1 or 1.
void SetPageKeys(GameLib& app, int layer, const std::function<void(int)>& turn);
/// Removes the special keys of a layer, or of all layers with -1.
void SpecialKeyDelete(GameLib& app, int layer);
void SetSpecialKeyDisable(GameLib& app, int layer, bool isDisable);
bool IsSelectKey(GameLib& app, int keyType);

/// Returns the index that lies `step` after `now` among `count` entries. It wraps at the ends,
/// unless the arrow key is held down.
int next_value(GameLib& app, int now, int step, int count);

}  // namespace seirinki::XdGUI::InputFocus

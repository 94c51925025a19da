#pragma once

#include <functional>
#include <vector>

#include "ui/framework/focus_state.h"

namespace seirinki {
struct GameLib;
}

/// Keys and pads on screens. A screen registers its widgets; the focus moves along their links and
/// calls them. Fingers never pass through here.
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

// The driver's calls

void Begin(GameLib& app);
void End(GameLib& app);
/// Once a frame.
void Update(GameLib& app);
/// Screens have changed: for 5 frames nothing takes input.
void UiChangeEnd(GameLib& app);
/// A layer's widgets are gone; the focus returns to the layer below.
void FocusRemove(GameLib& app, int layer, bool isCallEndLayer);
void FocusClear(GameLib& app);
/// Below a dialog the look of the focused layer is frozen.
void SetFocusSetSkip(GameLib& app, bool skip);

// Registering

void FocusAdd(GameLib& app, int layer, ISelectable& widget, std::function<void(bool)> selected,
              std::function<void(bool)> decided, bool isScrollV = false);
/// One widget whose confirm runs `action`; it is where the focus comes back to.
void SetFocusAdd(GameLib& app, int layer, ISelectable& widget, std::function<void()> action,
                 bool isScrollV = false);
/// A list of widgets: they show and hide their cursors, tell `selectAction` their place, and
/// confirm works like a tap.
void SetFocusAdd(GameLib& app, int layer, const std::vector<ISelectable*>& widgets,
                 std::function<void(int)> selectAction = {});
void ISelectableListSet(GameLib& app, int layer, ISelectable* widget);
void ISelectableListDelete(GameLib& app, int layer);
void SetReturnFocusForced(GameLib& app, int layer);

// Moving

/// Gives the focus to a widget. Screens pass the key mode as `isSetSelectedActive`, so that fingers
/// never see a cursor; keys begin there as soon as they are used, and not in the tabs.
void FocusSet(GameLib& app, ISelectable* widget, bool isSetSelectedActive = true);
/// Place of a widget among all that are registered; -1 when it isn't.
int FindFocus(GameLib& app, const ISelectable* widget);
/// As if a key had been pressed on this widget. Nobody calls it yet.
void FocusMove(GameLib& app, ISelectable& widget, ESelectableDir dir);
/// The widget with the focus; or none.
ISelectable* Focused(GameLib& app);

// Lists with a row of tabs: the tabs can take the focus.

void SetTabChageData(GameLib& app, int layer, int tabNum,
                     std::function<void(bool)> cursorActiveAction, bool isNonListData = false);
/// A finger or a mouse presses this button: keys go on from its widget, if the focus knows it.
void follow_pointer(GameLib& app, const Handle<rt::ui::Button>& button);
/// A list has run empty, so that the tabs take the focus, or has something again.
void SetNonListDataMode(GameLib& app, int layer, bool isNonListData);
void SetTabSelectMode(GameLib& app, int layer, bool isTabMode);
/// Goes to the tabs when there are any and they don't have the focus yet: what back does first.
bool SetTryTabSelectMode(GameLib& app, int layer);
bool GetIsTabMode(GameLib& app, int layer);
void SendCommandTabCursorAdd(GameLib& app, int add, bool isSleepChk);

// Keys that work wherever the focus is

/// `button` does the same; while keys or a pad are used, the mark "key" on it tells which one it
/// is.
void SetSpecialKeyActionSet(GameLib& app, std::function<void()> action, int keyType, int layer,
                            rt::Object* button = nullptr);
/// L and R turn pages, unless the layer uses them for something else.
void SetPageKeys(GameLib& app, int layer, const std::function<void(int)>& turn);
/// -1 for all layers.
void SpecialKeyDelete(GameLib& app, int layer);
void SetSpecialKeyDisable(GameLib& app, int layer, bool isDisable);
bool IsSelectKey(GameLib& app, int keyType);

/// The place `step` further among `count`, round the end; an arrow that is held stops there.
int next_value(GameLib& app, int now, int step, int count);

}  // namespace seirinki::XdGUI::InputFocus

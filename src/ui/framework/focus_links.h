#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/framework/selectable.h"

/// Links whole lists of widgets for the focus. Directions that a function doesn't mention keep
/// their links.
namespace seirinki::XdGUI::InputFocus {

using Widgets = std::vector<ISelectable*>;

/// Converts a list of any kind of widgets.
template <class List>
Widgets widgets_of(const List& list) {
    Widgets widgets;
    for (const auto& widget : list) widgets.push_back(&*widget);
    return widgets;
}

/// Returns the buttons of a list of elements, each of which has a function `GetUibutton`.
template <class List>
/// Nobody calls it yet.
Widgets GetUiButtonArray(const List& list) {
    Widgets buttons;
    for (const auto& holder : list) buttons.push_back(&holder->GetUibutton());
    return buttons;
}

/// Links a row. `isReverse`: the first widget stands on the right. `isBesideLoopOff`: the ends are
/// not joined.
void ButtonKeyConnectLR(const Widgets& row, bool isReverse = false, bool isBesideLoopOff = false);
/// Links a column and joins its ends.
void ButtonKeyConnectUD(const Widgets& column);
/// Links a grid that is listed row by row, `listMaxX` widgets in each; an incomplete last row is
/// left out.
void ButtonKeyConnectAll(const Widgets& grid, int listMaxX, bool isBesideLoopOff = false);
/// Links widgets by a table: for each one the indices of its neighbours above, below, to the left
/// and to the right.
void ButtonKeyConnect(const Widgets& list, const std::vector<std::vector<int>>& keyConnectIdxTbl);
void ButtonKeyDeleteUD(const Widgets& list);  ///< nobody calls it yet

// Actions that arrow keys run on a widget, instead of moving the focus or before it moves. Each
// call replaces the widget's earlier action.

using Action = std::function<void()>;
using IndexAction = std::function<void(int)>;

void ButtonKeyActionL(ISelectable& button, Action action);
void ButtonKeyActionR(ISelectable& button, Action action);
void ButtonKeyActionLR(const Widgets& buttons, Action action);
/// Runs `action` on left and right; the focus stays.
void ButtonKeyFuncDirLR(const Widgets& buttons, Action action);
void ButtonKeyFuncDirUD(const Widgets& buttons, Action action);  ///< nobody calls it yet
/// Runs `action` with the widget's index on left and right; the focus moves as usual.
void ButtonKeyFuncDirLR(const Widgets& list, IndexAction action);
void ButtonKeyFuncDirUD(const Widgets& list, IndexAction action);  ///< nobody calls it yet
/// Nobody calls it yet.
void ButtonKeyFuncDirUD(const Widgets& list, Action actionU, Action actionD, bool isMoveAction);
/// Nobody calls it yet.
void ButtonKeyFuncDirUDR(const Widgets& list, Action actionU, Action actionD, Action actionR,
                         bool isMoveUDAction, bool isMoveRAction);
/// Calls `action` on left (with false) and on right (with true); the focus stays on the widget. If
/// `action` returns true, left can still lead to the tabs.
void ButtonKeyFuncDirChkLR(const Widgets& list, std::function<bool(bool)> action);

// Nobody calls these yet; each says what it is for.

/// Links a grid that is listed column by column, `listMaxY` widgets in each.
void ButtonKeyConnectAllY(const Widgets& grid, int listMaxY, bool isBesideLoopOff = false);

}  // namespace seirinki::XdGUI::InputFocus

#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/framework/selectable.h"

/// Functions that link lists of widgets, so that arrow keys move the focus between them. Directions
/// that a function doesn't mention keep their links.
namespace seirinki::XdGUI::InputFocus {

using Widgets = std::vector<ISelectable*>;

/// Converts a list of pointers to any type of widget.
template <class List>
Widgets widgets_of(const List& list) {
    Widgets widgets;
    for (const auto& widget : list) widgets.push_back(&*widget);
    return widgets;
}

/// Returns the buttons of a list of elements, each of which has a function `GetUibutton`.
/// Not called yet.
template <class List>
Widgets GetUiButtonArray(const List& list) {
    Widgets buttons;
    for (const auto& holder : list) buttons.push_back(&holder->GetUibutton());
    return buttons;
}

/// Links the widgets of a row. With `isReverse`, the first widget is on the right. With
/// `isBesideLoopOff`, the focus doesn't wrap around at the ends.
void ButtonKeyConnectLR(const Widgets& row, bool isReverse = false, bool isBesideLoopOff = false);
/// Links the widgets of a column. The focus wraps around at the ends.
void ButtonKeyConnectUD(const Widgets& column);
/// Links a grid that is listed row by row, with `listMaxX` widgets in each row. An incomplete last
/// row isn't linked.
void ButtonKeyConnectAll(const Widgets& grid, int listMaxX, bool isBesideLoopOff = false);
/// Links widgets with a table that contains, for each widget, the indices of its neighbours above,
/// below, to the left and to the right.
void ButtonKeyConnect(const Widgets& list, const std::vector<std::vector<int>>& keyConnectIdxTbl);
void ButtonKeyDeleteUD(const Widgets& list);  ///< not called yet

// Actions that arrow keys run on a widget. Some run instead of moving the focus, others before it
// moves. Each call replaces the widget's earlier action.

using Action = std::function<void()>;
using IndexAction = std::function<void(int)>;

void ButtonKeyActionL(ISelectable& button, Action action);
void ButtonKeyActionR(ISelectable& button, Action action);
void ButtonKeyActionLR(const Widgets& buttons, Action action);
/// Runs `action` on left and right. The focus doesn't move.
void ButtonKeyFuncDirLR(const Widgets& buttons, Action action);
void ButtonKeyFuncDirUD(const Widgets& buttons, Action action);  ///< not called yet
/// Runs `action` with the widget's index on left and right. The focus moves as usual.
void ButtonKeyFuncDirLR(const Widgets& list, IndexAction action);
void ButtonKeyFuncDirUD(const Widgets& list, IndexAction action);  ///< not called yet
/// Not called yet.
void ButtonKeyFuncDirUD(const Widgets& list, Action actionU, Action actionD, bool isMoveAction);
/// Not called yet.
void ButtonKeyFuncDirUDR(const Widgets& list, Action actionU, Action actionD, Action actionR,
                         bool isMoveUDAction, bool isMoveRAction);
/// Calls `action` with false on left and with true on right. Neither key moves the focus to another
/// widget. If `action` returns true for the left key and there are tabs, the focus moves to the
/// tabs.
void ButtonKeyFuncDirChkLR(const Widgets& list, std::function<bool(bool)> action);

// Not called yet.

/// Links a grid that is listed column by column, with `listMaxY` widgets in each column.
void ButtonKeyConnectAllY(const Widgets& grid, int listMaxY, bool isBesideLoopOff = false);

}  // namespace seirinki::XdGUI::InputFocus

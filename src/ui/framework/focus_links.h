#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/framework/selectable.h"

/// Links whole lists of widgets for the focus. What an operation does not name keeps its links.
namespace seirinki::XdGUI::InputFocus {

using Widgets = std::vector<ISelectable*>;

/// A list of any kind of widgets.
template <class List>
Widgets widgets_of(const List& list) {
    Widgets widgets;
    for (const auto& widget : list) widgets.push_back(&*widget);
    return widgets;
}

/// The buttons of a list of elements, each of which names its own with `GetUibutton`.
template <class List>
/// Nobody calls it yet.
Widgets GetUiButtonArray(const List& list) {
    Widgets buttons;
    for (const auto& holder : list) buttons.push_back(&holder->GetUibutton());
    return buttons;
}

/// A row. `isReverse`: the first stands on the right. `isBesideLoopOff`: the ends are not joined.
void ButtonKeyConnectLR(const Widgets& row, bool isReverse = false, bool isBesideLoopOff = false);
/// A column, its ends joined.
void ButtonKeyConnectUD(const Widgets& column);
/// A grid, row by row; what does not fill a row is left out.
void ButtonKeyConnectAll(const Widgets& grid, int listMaxX, bool isBesideLoopOff = false);
/// By a table: for each widget the numbers of those above, below, to the left and to the right.
void ButtonKeyConnect(const Widgets& list, const std::vector<std::vector<int>>& keyConnectIdxTbl);
void ButtonKeyDeleteUD(const Widgets& list);  ///< nobody calls it yet

// What keys do on a widget instead of moving the focus, or before. Each replaces what was there.

using Action = std::function<void()>;
using IndexAction = std::function<void(int)>;

void ButtonKeyActionL(ISelectable& button, Action action);
void ButtonKeyActionR(ISelectable& button, Action action);
void ButtonKeyActionLR(const Widgets& buttons, Action action);
/// Runs on left and right; the focus stays.
void ButtonKeyFuncDirLR(const Widgets& buttons, Action action);
void ButtonKeyFuncDirUD(const Widgets& buttons, Action action);  ///< nobody calls it yet
/// Gets the widget's place in the list, and the focus moves on.
void ButtonKeyFuncDirLR(const Widgets& list, IndexAction action);
void ButtonKeyFuncDirUD(const Widgets& list, IndexAction action);  ///< nobody calls it yet
/// Nobody calls it yet.
void ButtonKeyFuncDirUD(const Widgets& list, Action actionU, Action actionD, bool isMoveAction);
/// Nobody calls it yet.
void ButtonKeyFuncDirUDR(const Widgets& list, Action actionU, Action actionD, Action actionR,
                         bool isMoveUDAction, bool isMoveRAction);
/// Asked on left (false) and right (true) whether the key goes on.
void ButtonKeyFuncDirChkLR(const Widgets& list, std::function<bool(bool)> action);

// Nobody calls these yet; each says what it is for.

/// A grid, column by column.
void ButtonKeyConnectAllY(const Widgets& grid, int listMaxY, bool isBesideLoopOff = false);

}  // namespace seirinki::XdGUI::InputFocus

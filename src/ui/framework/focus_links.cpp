/*
 * Stores focus links and arrow-key hooks in the `Move` member of widgets. The connect functions
 * break rows, columns and grids down into lines, which `link_in_order` links in both directions.
 * The action functions store a callback in `FuncDir`, whose result decides whether the focus may
 * move. `move_focus` in input_focus.cpp reads the link first and gives up if there is none, so a
 * hook runs only in directions that have a link. That is why some functions link widgets to
 * themselves before they set the hook. Widgets registered as scrolling lists use `FuncDirScroll`
 * instead of this hook.
 */
#include "ui/framework/focus_links.h"

namespace seirinki::XdGUI::InputFocus {
namespace {

using Dir = ESelectableDir;

/// Links neighbouring widgets in both directions. With `wraps`, the first and the last widget are
/// linked as well, so that the focus wraps around.
void link_in_order(const Widgets& widgets, Dir back, Dir forward, bool wraps) {
    const std::size_t count = widgets.size();
    for (std::size_t i = 0; i < count; ++i) {
        // Adding `count` before subtracting 1 keeps the unsigned index from going below zero: with
        // three widgets, widget 0 leads back to (0 + 3 - 1) % 3 = 2. A single widget that wraps is
        // linked to itself. Without `wraps`, the outer links of both ends stay as they were and
        // aren't cleared.
        if (i > 0 || wraps) widgets[i]->Move.link(back, widgets[(i + count - 1) % count]);
        if (i + 1 < count || wraps) widgets[i]->Move.link(forward, widgets[(i + 1) % count]);
    }
}

// A link to itself gives `move_focus` a target, so the hook is asked although there is no
// neighbour. A repeating key gets through as well, because a distance of zero doesn't count as
// wrapping around.
void link_to_itself(const Widgets& widgets, std::initializer_list<Dir> directions) {
    for (ISelectable* widget : widgets) {
        for (const Dir dir : directions) widget->Move.link(dir, widget);
    }
}

// What a direction hook returns.
constexpr bool kFocusMoves = true, kFocusStays = false;

/// Sets the function that is called for an arrow key before the focus moves from a widget.
void set_direction_hook(const Widgets& widgets, const std::function<bool(Dir)>& hook) {
    // Each widget gets its own copy of the hook, so values captured in it aren't shared between
    // widgets.
    for (ISelectable* widget : widgets) widget->Move.FuncDir = hook;
}

bool is_horizontal(Dir dir) { return dir == Dir::Left || dir == Dir::Right; }
bool is_vertical(Dir dir) { return dir == Dir::Up || dir == Dir::Down; }

/// Returns a line of a grid: `count` widgets, starting at index `first`. Their indices differ by
/// `step`.
Widgets grid_line(const Widgets& grid, int first, int step, int count) {
    Widgets line;
    for (int i = 0; i < count; ++i) {
        // With six widgets in lines of three, `first` 1, `step` 3 and `count` 2 give the indices 1
        // and 4. The caller has to keep the last index within the grid.
        line.push_back(grid[first + i * step]);
    }
    return line;
}

/// Links a grid that is listed line by line. `inner` contains the two directions within a line,
/// `outer` the two directions from line to line.
void connect_grid(const Widgets& grid, int line_length, std::pair<Dir, Dir> inner, bool inner_wraps,
                  std::pair<Dir, Dir> outer, bool outer_wraps) {
    // Also prevents a division by zero in the next step.
    if (line_length < 1) return;
    // The division drops an incomplete last line: seven widgets in lines of three give two lines,
    // and widget 6 gets no links here.
    const int line_count = static_cast<int>(grid.size()) / line_length;
    for (int i = 0; i < line_count; ++i) {
        const Widgets line = grid_line(grid, i * line_length, 1, line_length);
        link_in_order(line, inner.first, inner.second, inner_wraps);
    }
    for (int i = 0; i < line_length && line_count > 0; ++i) {
        const Widgets crossing_line = grid_line(grid, i, line_length, line_count);
        link_in_order(crossing_line, outer.first, outer.second, outer_wraps);
    }
}

constexpr std::pair kLeftAndRight{Dir::Left, Dir::Right}, kUpAndDown{Dir::Up, Dir::Down};

}  // namespace

void ButtonKeyConnectLR(const Widgets& row, bool isReverse, bool isBesideLoopOff) {
    // In a reversed row, the next widget in the list is the one to the left, so the directions are
    // swapped and the list keeps its order.
    const Dir back = isReverse ? Dir::Right : Dir::Left,
              forward = isReverse ? Dir::Left : Dir::Right;
    link_in_order(row, back, forward, !isBesideLoopOff);
}

void ButtonKeyConnectUD(const Widgets& column) { link_in_order(column, Dir::Up, Dir::Down, true); }

void ButtonKeyConnectAll(const Widgets& grid, int listMaxX, bool isBesideLoopOff) {
    connect_grid(grid, listMaxX, kLeftAndRight, !isBesideLoopOff, kUpAndDown, true);
}

// A line is a column here, so up and down are the inner directions. `isBesideLoopOff` still
// concerns left and right, which now lead from line to line.
void ButtonKeyConnectAllY(const Widgets& grid, int listMaxY, bool isBesideLoopOff) {
    connect_grid(grid, listMaxY, kUpAndDown, true, kLeftAndRight, !isBesideLoopOff);
}

void ButtonKeyConnect(const Widgets& list, const std::vector<std::vector<int>>& keyConnectIdxTbl) {
    constexpr Dir kOrder[] = {Dir::Up, Dir::Down, Dir::Left, Dir::Right};
    for (std::size_t i = 0; i < keyConnectIdxTbl.size() && i < list.size(); ++i) {
        const std::vector<int>& row = keyConnectIdxTbl[i];
        for (std::size_t k = 0; k < std::size(kOrder) && k < row.size(); ++k) {
            // A negative index such as -1 becomes a huge unsigned number and fails the check
            // below, so that link stays unchanged.
            const auto target = static_cast<std::size_t>(row[k]);
            if (target < list.size()) list[i]->Move.link(kOrder[k], list[target]);
        }
    }
}

// Without a link, `move_focus` stops before it asks the hook, so an action set for up or down no
// longer runs either.
void ButtonKeyDeleteUD(const Widgets& list) {
    for (ISelectable* widget : list) {
        widget->Move.link(Dir::Up, nullptr);
        widget->Move.link(Dir::Down, nullptr);
    }
}

void ButtonKeyActionL(ISelectable& button, Action action) {
    link_to_itself({&button}, {Dir::Left});
    set_direction_hook({&button}, [action = std::move(action)](Dir dir) {
        if (dir != Dir::Left) return kFocusMoves;
        action();
        // This result ends `move_focus` before it reaches the tabs, so left doesn't lead to them
        // either.
        return kFocusStays;
    });
}

void ButtonKeyActionR(ISelectable& button, Action action) {
    link_to_itself({&button}, {Dir::Right});
    set_direction_hook({&button}, [action = std::move(action)](Dir dir) {
        if (dir != Dir::Right) return kFocusMoves;
        action();
        return kFocusStays;
    });
}

void ButtonKeyActionLR(const Widgets& buttons, Action action) {
    // Replaces any earlier left and right neighbours.
    link_to_itself(buttons, {Dir::Left, Dir::Right});
    ButtonKeyFuncDirLR(buttons, std::move(action));
}

// Sets no links, unlike `ButtonKeyActionLR`, so `action` runs only where a widget already has a
// link to the left or right.
void ButtonKeyFuncDirLR(const Widgets& buttons, Action action) {
    set_direction_hook(buttons, [action = std::move(action)](Dir dir) {
        if (!is_horizontal(dir)) return kFocusMoves;
        action();
        return kFocusStays;
    });
}

void ButtonKeyFuncDirUD(const Widgets& buttons, Action action) {
    set_direction_hook(buttons, [action = std::move(action)](Dir dir) {
        if (!is_vertical(dir)) return kFocusMoves;
        action();
        return kFocusStays;
    });
}

void ButtonKeyFuncDirLR(const Widgets& list, IndexAction action) {
    for (std::size_t i = 0; i < list.size(); ++i) {
        // The hook runs before the move, so `i` is the widget that the focus is about to leave.
        // The index differs per widget, so one common hook wouldn't do.
        list[i]->Move.FuncDir = [action, i](Dir dir) {
            if (is_horizontal(dir)) action(static_cast<int>(i));
            return kFocusMoves;
        };
    }
}

void ButtonKeyFuncDirUD(const Widgets& list, IndexAction action) {
    for (std::size_t i = 0; i < list.size(); ++i) {
        list[i]->Move.FuncDir = [action, i](Dir dir) {
            if (is_vertical(dir)) action(static_cast<int>(i));
            return kFocusMoves;
        };
    }
}

void ButtonKeyFuncDirUD(const Widgets& list, Action actionU, Action actionD, bool isMoveAction) {
    // The empty action and `kFocusMoves` leave the right key with its usual effect.
    ButtonKeyFuncDirUDR(list, std::move(actionU), std::move(actionD), {}, isMoveAction,
                        kFocusMoves);
}

void ButtonKeyFuncDirUDR(const Widgets& list, Action actionU, Action actionD, Action actionR,
                         bool isMoveUDAction, bool isMoveRAction) {
    // Captures copies, because the hook lives on in the widgets after this call.
    set_direction_hook(list, [=](Dir dir) {
        switch (dir) {
            case Dir::Up:
                // An empty action is skipped, but the flag still decides whether the focus moves.
                if (actionU) actionU();
                return isMoveUDAction;
            case Dir::Down:
                if (actionD) actionD();
                return isMoveUDAction;
            case Dir::Right:
                if (actionR) actionR();
                return isMoveRAction;
            default:
                return kFocusMoves;
        }
    });
}

void ButtonKeyFuncDirChkLR(const Widgets& list, std::function<bool(bool)> action) {
    link_to_itself(list, {Dir::Left, Dir::Right});
    set_direction_hook(list, [action = std::move(action)](Dir dir) {
        if (!is_horizontal(dir)) return kFocusMoves;
        const bool is_right = dir == Dir::Right;
        return action(is_right);
    });
}

}  // namespace seirinki::XdGUI::InputFocus

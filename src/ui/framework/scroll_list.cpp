#include "ui/framework/scroll_list.h"

#include <algorithm>

#include "ui/framework/driver.h"
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI {
namespace {

/// Returns the first visible row after scrolling in steps of `stride` rows until `row` is visible.
int first_visible_for(const ListState& list, int from, int row, int stride) {
    if (list.selects_first_visible) return std::clamp(row, 0, list.max_first_visible());
    const int step = row < from ? -stride : stride;
    int first_row = from;
    while (row < first_row || row >= first_row + list.visible_rows) first_row += step;
    return std::clamp(first_row, 0, list.max_first_visible());
}

/// Wraps an index beyond one end to the other end.
int wrap_index(int index, int last) {
    if (index < 0) return last;
    return index > last ? 0 : index;
}

/// The row to which a move leads. If the move jumps to an end of the list, `end` says to which one.
struct MoveTarget {
    enum End { none, top, bottom };
    int row;
    End end = none;
};

int last_selectable_row(const ListState& list) {
    return list.selects_first_visible ? list.max_first_visible() : list.last_selectable;
}

MoveTarget end_of_list(const ListState& list, MoveTarget::End end) {
    return {end == MoveTarget::top ? list.first_selectable : last_selectable_row(list), end};
}

/// Stops a move beyond an end of the list at that end. If the selection is already there, the move
/// wraps around to the other end, unless the key is held down.
MoveTarget clamp_or_wrap(const ListState& list, int row) {
    const int last_row = last_selectable_row(list);
    if (row <= list.first_selectable) {
        const bool is_at_top = list.selected == list.first_selectable && list.first_visible == 0;
        const bool wraps = is_at_top && !list.is_key_repeating;
        return end_of_list(list, wraps ? MoveTarget::bottom : MoveTarget::top);
    }
    if (row >= last_row) {
        const bool is_at_bottom =
            list.selected == last_row && list.first_visible == list.max_first_visible();
        const bool wraps = is_at_bottom && !list.is_key_repeating;
        return end_of_list(list, wraps ? MoveTarget::top : MoveTarget::bottom);
    }
    return {row};
}

/// Continues a move in the direction `step` (-1 or 1) until it reaches a row that can be selected,
/// or an end of the list.
MoveTarget skip_disabled_rows(const ListState& list, MoveTarget target, int step) {
    while (list.can_select && !list.can_select(target.row)) {
        target.row += step;
        if (target.row <= list.first_selectable) return end_of_list(list, MoveTarget::top);
        if (target.row >= last_selectable_row(list)) return end_of_list(list, MoveTarget::bottom);
    }
    return target;
}

/// Returns the direction in which a move skips rows: away from the end to which it has jumped.
int skip_direction(const MoveTarget& target, int move) {
    if (target.end == MoveTarget::none) return move < 0 ? -1 : 1;
    return target.end == MoveTarget::top ? 1 : -1;
}

/// Whether a row is in view. If the selected row is always the first one in view, all rows that
/// would be visible below it have to be in view.
bool is_in_view(const ListState& list, int row) {
    const int last_needed_row = list.selects_first_visible ? row + list.visible_rows - 1 : row;
    return row >= list.first_visible && last_needed_row < list.first_visible + list.visible_rows;
}

/// Stores the padding and spacing of the rows in their parent, where `VirtualList` reads them.
void set_row_spacing(rt::Object& parent, const rt::ui::Arrangement& spacing) {
    auto* arrangement = parent.get<rt::ui::Arrangement>();
    if (!arrangement) arrangement = &parent.add<rt::ui::Arrangement>();
    arrangement->set_enabled(false);  // `VirtualList` positions the rows
    arrangement->padding = spacing.padding;
    arrangement->spacing = spacing.spacing;
}

}  // namespace

ListSelection selection_after_move(const ListState& list, int move) {
    MoveTarget target = clamp_or_wrap(list, list.selected + move);
    target = skip_disabled_rows(list, target, skip_direction(target, move));
    if (target.row == list.selected) return {list.selected, list.first_visible};
    if (target.end == MoveTarget::none && is_in_view(list, target.row))
        return {target.row, list.first_visible};
    int first_row = list.first_visible;
    if (target.end == MoveTarget::top) first_row = 0;
    if (target.end == MoveTarget::bottom) first_row = list.max_first_visible();
    const bool is_page_move = std::abs(move) >= 2;
    const int stride = is_page_move ? list.visible_rows : 1;
    return {target.row, first_visible_for(list, first_row, target.row, stride)};
}

UiScrollList::UiScrollList(GameLib& app, const Mapper& mapper, rt::Object& row, int inView,
                           bool spacePack, const ListPaths& paths)
    : ScrollBar(app), app(app), row_(row) {
    const ListMetrics metrics = SetupScrollList(mapper, inView, rt::ui::box_of(row).size().y,
                                                paths.scroll, paths.layout, spacePack);
    ItemInView = metrics.ItemInView;
    view_ = metrics.view;
    if (!view_ || !view_->content) return;
    if (metrics.group) set_row_spacing(view_->content->object(), *metrics.group);
    if (rt::Object* bar = mapper.find(paths.bar)) ScrollBar.Initialize(Mapper(*bar));
    if (ScrollBar.bar()) view_->attach_bar(*ScrollBar.bar());
    ScrollBar.SetButtonAction([this](int direction) { scroll_by_page(direction); });
    view_->auto_hides_bar = true;
    Snap = view_->object().add<SnapScroll>();
    constexpr int kInitialRows = 1, kFirstRow = 0;  // `make_rows` sets the real number of rows
    Snap->Setup(kInitialRows, ItemInView, kFirstRow);
    constexpr int kKeyDelayFrames = 10;  // before keys can move the selection in the new list
    screen_state(app).focus.cursorMoveWait = kKeyDelayFrames;
}

void UiScrollList::set_visible(bool active) {
    if (view_) view_->object().set_active(active);
    if (ScrollBar.Root()) ScrollBar.Root()->set_active(active);
}

void UiScrollList::scroll_by_page(int direction) {
    if (IsScroll && Snap)
        Snap->SetIndex(first_visible_row() + direction * ItemInView, SnapScroll::kCallsActionDrag);
}

void UiScrollList::DestroyList() {
    if (!list_) return;
    list_->clear();
    list_->destroy();
    list_ = nullptr;
}

void UiScrollList::make_rows(int itemMax, int scrollPos, rt::ui::VirtualList::Fill fill) {
    DestroyList();
    ItemMax = itemMax;
    if (!view_ || !row_) return;
    list_ = view_->object().add<rt::ui::VirtualList>();
    list_->rebuild(*row_, itemMax, std::move(fill));
    Snap->SetItemMax(itemMax, scrollPos);
    list_->refresh();
}

rt::Object* UiScrollList::row(int index) const {
    if (!list_) return nullptr;
    const auto found = std::ranges::find(list_->rows(), index, &rt::ui::VirtualList::Row::index);
    return found == list_->rows().end() ? nullptr : found->object.get();
}

int UiScrollList::first_visible_row() const {
    return std::clamp(Snap->m_Index, 0, std::max(0, ItemMax - ItemInView));
}

ListState UiScrollList::list_state() const {
    ListState state;
    state.first_visible = first_visible_row();
    state.selected = m_FuncGetSelected ? m_FuncGetSelected() : state.first_visible;
    state.rows = ItemMax;
    state.visible_rows = ItemInView;
    state.first_selectable = m_GetTopListSelected ? m_GetTopListSelected() : 0;
    state.last_selectable = m_GetBottomListSelected ? m_GetBottomListSelected() : ItemMax - 1;
    state.selects_first_visible = m_IsAlwaysScroll || !m_FuncGetSelected || !m_ActionSelected;
    state.can_select = m_EnableListSelected;
    state.is_key_repeating = screen_state(app).focus.is_key_repeating;
    return state;
}

bool UiScrollList::move_by_key(int move) {
    if (ItemMax < 1 || !Snap) return false;
    const ListState before = list_state();
    const ListSelection after = selection_after_move(before, move);
    if (after.selected == before.selected) return false;
    const bool scrolls = after.first_visible != before.first_visible;
    if (scrolls) Snap->SetIndex(after.first_visible);
    if (m_ActionSelected) m_ActionSelected(after.selected);
    return scrolls;
}

/// Moves the selection by one page, but not beyond the ends. Does nothing if all rows are visible.
bool UiScrollList::page_by_key(int direction) {
    if (!Snap || ItemMax <= ItemInView) return false;
    const ListState state = list_state();
    if (state.selects_first_visible) return scroll_by(direction * ItemInView);
    const auto can_select = [&](int row) { return !state.can_select || state.can_select(row); };
    int row = std::clamp(state.selected + direction * ItemInView, state.first_selectable,
                         state.last_selectable);
    while (row > state.first_selectable && row < state.last_selectable && !can_select(row))
        row += direction;
    if (row == state.selected) return false;
    Snap->SetIndex(
        std::clamp(state.first_visible + direction * ItemInView, 0, state.max_first_visible()));
    m_ActionSelected(row);
    return true;
}

/// Scrolls the view as with touch: the selection only moves if its row is no longer visible.
bool UiScrollList::scroll_by(int move) {
    if (!Snap || Snap->IsNotScroll()) return false;
    Snap->SetIndex(first_visible_row() + move, SnapScroll::kCallsActionDrag);
    return true;
}

bool UiScrollList::MoveScrollPos(int move, bool isPage) {
    if (!IsScroll) return false;
    const bool uses_keys = Driver::state(app).KeyInputFlag;
    if (!isPage) return uses_keys ? move_by_key(move) : scroll_by(move);
    const bool has_own_action = m_FuncGetSelected && m_ActionLeftRight;
    if (has_own_action) {
        m_ActionLeftRight(m_FuncGetSelected());
        return false;
    }
    const int direction = move < 0 ? -1 : 1;
    return uses_keys ? page_by_key(direction) : scroll_by(direction * ItemInView);
}

bool UiScrollList::is_row_in_view(int index) const {
    const int first = first_visible_row();
    return index >= first && index < first + ItemInView;
}

/// Scrolls a list in which no row can be selected. Returns whether the list has moved.
bool UiScrollList::scroll_without_selection(int move) {
    const int first = first_visible_row();
    const int next = wrap_index(first + move, std::max(0, ItemMax - ItemInView));
    if (next == first) return false;
    const bool calls_action_drag = !is_row_in_view(next);
    Snap->SetIndex(next, calls_action_drag);
    return true;
}

bool UiScrollList::MoveScrollSelect(int move) {
    if (Driver::state(app).KeyInputFlag) return MoveScrollPos(move, !kByPage);
    if (!IsScroll || !Snap) return false;
    if (m_ScrollNoSelected) return scroll_without_selection(move);
    if (!m_FuncGetSelected || !m_ActionSelected || ItemMax < 1) return false;
    const int selected = m_FuncGetSelected();
    const int next = wrap_index(selected + move, ItemMax - 1);
    if (selected == -1 || next == selected) return false;
    if (!is_row_in_view(next)) scroll_by(next - selected);
    m_ActionSelected(next);
    return true;
}

}  // namespace seirinki::XdGUI

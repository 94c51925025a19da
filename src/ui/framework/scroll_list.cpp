#include "ui/framework/scroll_list.h"

#include <algorithm>

#include "ui/framework/driver.h"
#include "ui/framework/screen_work.h"

namespace seirinki::XdGUI {
namespace {

/// Returns the first visible row after scrolling in steps of `stride` rows until `row` is visible.
int window_for(const ListPlace& list, int from, int row, int stride) {
    if (list.window_mode) return std::clamp(row, 0, list.last_window());
    const int step = row < from ? -stride : stride;
    int window = from;
    while (row < window || row >= window + list.in_view) window += step;
    return std::clamp(window, 0, list.last_window());
}

/// Wraps an index beyond one end to the other end.
int around(int place, int last) { return place < 0 ? last : place > last ? 0 : place; }

}  // namespace

ListStep step_by_key(const ListPlace& list, int move) {
    const int last = list.last_window();
    const int bottom = list.window_mode ? last : list.bottom;
    int row = list.selected + move, window = list.window, step = move < 0 ? -1 : 1;
    bool jumped = false;
    const auto jump = [&](bool to_top) {
        row = to_top ? list.top : bottom;
        window = to_top ? 0 : last;
        step = to_top ? 1 : -1;
        jumped = true;
    };
    if (row <= list.top) {
        const bool wraps = list.selected == list.top && list.window == 0;
        jump(!wraps || list.held);
    } else if (row >= bottom) {
        const bool wraps = list.selected == bottom && list.window == last;
        jump(wraps && !list.held);
    }
    while (list.enabled && !list.enabled(row)) {
        row += step;
        if (row > list.top && row < bottom) continue;
        jump(row <= list.top);
        break;
    }
    if (row == list.selected) return {list.selected, list.window};
    const int shown = list.window_mode ? row + list.in_view - 1 : row;
    const bool in_view = row >= list.window && shown < list.window + list.in_view;
    if (!jumped && in_view) return {row, list.window};
    const int stride = std::abs(move) >= 2 ? list.in_view : 1;
    return {row, window_for(list, window, row, stride)};
}

UiScrollList::UiScrollList(GameLib& app, const Mapper& mapper, rt::Object& row, int inView,
                           bool spacePack, const ListPaths& paths)
    : ScrollBar(app), app(app), row_(row) {
    const ListMeasure measure = SetupScrollList(mapper, inView, rt::ui::box_of(row).size().y,
                                                paths.scroll, paths.layout, spacePack);
    ItemInView = measure.ItemInView;
    view_ = measure.view;
    if (!view_ || !view_->content) return;
    if (measure.group) {
        // The rows are children of the view's content, which therefore gets the group's padding and
        // spacing.
        auto* lends = view_->content->object().get<rt::ui::Arrangement>();
        if (!lends) lends = &view_->content->object().add<rt::ui::Arrangement>();
        lends->set_on(false);
        lends->padding = measure.group->padding;
        lends->spacing = measure.group->spacing;
    }
    if (rt::Object* bar = mapper.maybe(paths.bar)) ScrollBar.Initialize(Mapper(*bar));
    if (ScrollBar.bar()) view_->use_bar(*ScrollBar.bar());
    ScrollBar.SetButtonAction([this](int direction) { page(direction); });
    view_->bar_hides = true;
    Snap = view_->object().add<SnapScroll>();
    Snap->Setup(1, ItemInView, 0);
    constexpr int kRest = 10;  // frames before keys can move the selection in the new list
    screen_work(app).focus.cursorMoveWait = kRest;
}

void UiScrollList::show(bool active) {
    if (view_) view_->object().set_active(active);
    if (ScrollBar.Root()) ScrollBar.Root()->set_active(active);
}

void UiScrollList::page(int direction) {
    if (IsScroll && Snap) Snap->SetIndex(window() + direction * ItemInView, true);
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
    list_->make(*row_, itemMax, std::move(fill));
    Snap->SetItemMax(itemMax, scrollPos);
    list_->refresh();
}

rt::Object* UiScrollList::row(int index) const {
    if (!list_) return nullptr;
    const auto found = std::ranges::find(list_->rows(), index, &rt::ui::VirtualList::Row::index);
    return found == list_->rows().end() ? nullptr : found->object.get();
}

int UiScrollList::window() const {
    return std::clamp(Snap->m_Index, 0, std::max(0, ItemMax - ItemInView));
}

ListPlace UiScrollList::place() const {
    ListPlace place;
    place.window = window();
    place.selected = m_FuncGetSelected ? m_FuncGetSelected() : place.window;
    place.rows = ItemMax;
    place.in_view = ItemInView;
    place.top = m_GetTopListSelected ? m_GetTopListSelected() : 0;
    place.bottom = m_GetBottomListSelected ? m_GetBottomListSelected() : ItemMax - 1;
    place.window_mode = m_IsAlwaysScroll || !m_FuncGetSelected || !m_ActionSelected;
    place.enabled = m_EnableListSelected;
    place.held = screen_work(app).focus.held;
    return place;
}

bool UiScrollList::move_by_key(int move) {
    if (ItemMax < 1 || !Snap) return false;
    const ListPlace before = place();
    const ListStep step = step_by_key(before, move);
    if (step.selected == before.selected) return false;
    const bool scrolls = step.window != before.window;
    if (scrolls) Snap->SetIndex(step.window);
    if (m_ActionSelected) m_ActionSelected(step.selected);
    return scrolls;
}

/// Moves the selection by one page, but not beyond the ends. Does nothing if all rows are visible.
bool UiScrollList::page_by_key(int direction) {
    if (!Snap || ItemMax <= ItemInView) return false;
    const ListPlace now = place();
    if (now.window_mode) return scroll_by(direction * ItemInView);
    const auto allowed = [&](int row) { return !now.enabled || now.enabled(row); };
    int row = std::clamp(now.selected + direction * ItemInView, now.top, now.bottom);
    while (row > now.top && row < now.bottom && !allowed(row)) row += direction;
    if (row == now.selected) return false;
    Snap->SetIndex(std::clamp(now.window + direction * ItemInView, 0, now.last_window()));
    m_ActionSelected(row);
    return true;
}

/// Scrolls the view as with touch: the selection only moves if its row is no longer visible.
bool UiScrollList::scroll_by(int move) {
    if (!Snap || Snap->IsNotScroll()) return false;
    Snap->SetIndex(window() + move, true);
    return true;
}

bool UiScrollList::MoveScrollPos(int move, bool isPage) {
    if (!IsScroll) return false;
    if (isPage && m_FuncGetSelected && m_ActionLeftRight) {
        m_ActionLeftRight(m_FuncGetSelected());
        return false;
    }
    const bool keys = Driver::state(app).KeyInputFlag;
    if (isPage && keys) return page_by_key(move < 0 ? -1 : 1);
    if (isPage) move = move < 0 ? -ItemInView : ItemInView;
    return keys ? move_by_key(move) : scroll_by(move);
}

bool UiScrollList::MoveScrollSelect(int move) {
    if (Driver::state(app).KeyInputFlag) return MoveScrollPos(move, false);
    if (!IsScroll || !Snap) return false;
    const int first = window();
    const auto in_view = [&](int row) { return row >= first && row < first + ItemInView; };
    if (m_ScrollNoSelected) {
        const int next = around(first + move, std::max(0, ItemMax - ItemInView));
        if (next == first) return false;
        Snap->SetIndex(next, !in_view(next));
        return true;
    }
    if (!m_FuncGetSelected || !m_ActionSelected || ItemMax < 1) return false;
    const int selected = m_FuncGetSelected();
    const int next = around(selected + move, ItemMax - 1);
    if (selected == -1 || next == selected) return false;
    if (!in_view(next)) scroll_by(next - selected);
    m_ActionSelected(next);
    return true;
}

}  // namespace seirinki::XdGUI

#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "runtime/ui/list.h"
#include "ui/framework/scroll_bars.h"
#include "ui/framework/snap_scroll.h"

namespace seirinki::XdGUI {

/// The scroll position and the selection of a list, and the limits for moves by key.
struct ListState {
    int first_visible = 0;  ///< the first row in view
    int selected = 0;
    int rows = 0, visible_rows = 1;
    int first_selectable = 0, last_selectable = 0;
    bool selects_first_visible = false;   ///< the selected row is always the first one in view
    std::function<bool(int)> can_select;  ///< if empty, all rows can be selected
    /// The key is held down and repeats, so the selection stops at the ends.
    bool is_key_repeating = false;

    int max_first_visible() const { return rows > visible_rows ? rows - visible_rows : 0; }
};

/// The selected row and the first visible row after a key has moved the selection by `move` rows. A
/// move beyond an end first stops at that end, and only the next move wraps around to the other
/// end. Rows that can't be selected are skipped.
struct ListSelection {
    int selected, first_visible;
};
ListSelection selection_after_move(const ListState& list, int move);

/// The paths of a list's elements in the template.
struct ListPaths {
    std::string scroll = "DataList";  ///< the scroll view
    /// The element whose spacing and padding the rows use; may be empty.
    std::string layout = "DataList/list/select";
    std::string bar = "scrollbar";
};

/// The scrolling list that all screens use. Derived classes define what the rows show. For the
/// focus, the list is a single widget: keys move the selection inside it, and touch scrolls it by
/// whole rows.
class UiScrollList : public ISelectable {
  public:
    /// `row` is the element that is copied for each row. `inView` is the number of visible rows, or
    /// -1 for as many as fit.
    UiScrollList(GameLib& app, const Mapper& mapper, rt::Object& row, int inView = -1,
                 bool spacePack = false, const ListPaths& paths = {});
    ~UiScrollList() override { DestroyList(); }

    rt::Object* Root() const override { return view_ ? &view_->object() : nullptr; }
    int ItemMax = 0, ItemInView = 1;
    /// If false, neither keys nor the buttons of the scroll bar move the list.
    bool IsScroll = true;
    Handle<SnapScroll> Snap;
    UiScrollBarV ScrollBar;

    // Functions with which the screen stores the selection.
    std::function<int()> m_FuncGetSelected;     ///< returns the selected row, or -1
    std::function<void(int)> m_ActionSelected;  ///< selects a row
    /// Called with the selected row on left and right. If empty, these keys turn pages.
    std::function<void(int)> m_ActionLeftRight;
    std::function<bool(int)> m_EnableListSelected;  ///< whether a row can be selected
    std::function<int()> m_GetTopListSelected, m_GetBottomListSelected;
    bool m_ScrollNoSelected = false;  ///< there is no selection, so moves only scroll
    bool m_IsAlwaysScroll = false;    ///< the selected row is always the first one in view

    void Show() { set_visible(true); }
    void Hide() { set_visible(false); }
    void DestroyList();
    /// Returns the object that shows a row, or null while the row is out of view.
    rt::Object* row(int index) const;

    bool MoveScrollPos(int move, bool isPage) override;
    bool MoveScrollSelect(int move) override;

  protected:
    /// Creates the rows, in place of the old ones. `fill` is called for each row that comes into
    /// view, with the row's position in `VirtualList::rows`.
    void make_rows(int itemMax, int scrollPos, rt::ui::VirtualList::Fill fill);
    const rt::ui::VirtualList* virtual_list() const { return list_.get(); }

    GameLib& app;

  private:
    void set_visible(bool active);
    void scroll_by_page(int direction);
    int first_visible_row() const;  ///< the first row in view
    bool is_row_in_view(int index) const;
    bool scroll_without_selection(int move);
    bool move_by_key(int move);
    bool page_by_key(int direction);
    bool scroll_by(int move);
    ListState list_state() const;

    Handle<rt::Object> row_;
    Handle<rt::ui::ScrollView> view_;
    Handle<rt::ui::VirtualList> list_;
};

/// A list whose rows are bound to `T`, a `UiElementsBaseList`.
template <class T>
class UiScrollListV : public UiScrollList {
  public:
    using UiScrollList::UiScrollList;

    /// Creates `itemMax` rows. `action` fills a row for its index each time the row comes into
    /// view.
    void Make(int itemMax, std::function<void(T&, int)> action, int scrollPos = 0) {
        elements_.clear();
        make_rows(itemMax, scrollPos, [this, action = std::move(action)](int slot) {
            const rt::ui::VirtualList::Row& row = virtual_list()->rows()[slot];
            T& element = element_at(slot, *row.object);
            element.Deactivate();
            element.Id = row.index;
            action(element, row.index);
            element.Activate();
        });
    }

    /// Calls `action` for every row that currently exists.
    void for_each_row(const std::function<void(T&)>& action) {
        if (!virtual_list()) return;
        for (std::size_t i = 0; i < elements_.size(); ++i) {
            if (elements_[i] && virtual_list()->rows()[i].index >= 0) action(*elements_[i]);
        }
    }

  private:
    T& element_at(int slot, rt::Object& object) {
        const auto index = static_cast<std::size_t>(slot);
        if (index >= elements_.size()) elements_.resize(index + 1);
        if (!elements_[index]) {
            elements_[index] = std::make_unique<T>(app);
            elements_[index]->Initialize(Mapper(object));
        }
        return *elements_[index];
    }

    std::vector<std::unique_ptr<T>> elements_;  ///< indexed by slot
};

}  // namespace seirinki::XdGUI

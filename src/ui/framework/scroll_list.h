#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "runtime/ui/list.h"
#include "ui/framework/scroll_bars.h"
#include "ui/framework/snap_scroll.h"

namespace seirinki::XdGUI {

/// Where a list stands, and what a key may do there.
struct ListPlace {
    int window = 0;  ///< the first row in view
    int selected = 0;
    int rows = 0, in_view = 1;
    int top = 0, bottom = 0;           ///< the first and last row that can be selected
    bool window_mode = false;          ///< no selection, or the view goes with it
    std::function<bool(int)> enabled;  ///< whether a row can be selected; none for all
    bool held = false;                 ///< the key only repeats: it stops at the ends

    int last_window() const { return rows > in_view ? rows - in_view : 0; }
};

/// The row and the view after a step of `move` rows by key. Beyond an end it wraps, but only from
/// the very end; rows that can't be selected are passed over.
struct ListStep {
    int selected, window;
};
ListStep step_by_key(const ListPlace& list, int move);

/// Parts of a list's template.
struct ListPaths {
    std::string scroll = "DataList";              ///< the scroll view
    std::string layout = "DataList/list/select";  ///< lends spacing and padding; may be empty
    std::string bar = "scrollbar";
};

/// The list of all screens, apart from what its rows are: one widget for the focus, in which keys
/// move a selection and fingers scroll whole rows.
class UiScrollList : public ISelectable {
  public:
    /// `row` is the element that is copied. -1 rows in view: as many as fit.
    UiScrollList(GameLib& app, const Mapper& mapper, rt::Object& row, int inView = -1,
                 bool spacePack = false, const ListPaths& paths = {});
    ~UiScrollList() override { DestroyList(); }

    rt::Object* Root() const override { return view_ ? &view_->object() : nullptr; }
    int ItemMax = 0, ItemInView = 1;
    bool IsScroll = true;  ///< off: nothing moves it
    Handle<SnapScroll> Snap;
    UiScrollBarV ScrollBar;

    // What the screen does with its selection.
    std::function<int()> m_FuncGetSelected;         ///< the selected row, -1 for none
    std::function<void(int)> m_ActionSelected;      ///< selects a row
    std::function<void(int)> m_ActionLeftRight;     ///< left and right act on the row
    std::function<bool(int)> m_EnableListSelected;  ///< whether a row can be selected
    std::function<int()> m_GetTopListSelected, m_GetBottomListSelected;
    bool m_ScrollNoSelected = false;  ///< there is nothing to select: moves only scroll
    bool m_IsAlwaysScroll = false;    ///< the view goes with the selection

    void Show() { show(true); }
    void Hide() { show(false); }
    void DestroyList();
    /// What shows a row; none while it is out of view.
    rt::Object* row(int index) const;

    bool MoveScrollPos(int move, bool isPage) override;
    bool MoveScrollSelect(int move) override;

  protected:
    /// Makes the rows anew; `fill` gets the slot of each that comes into view.
    void make_rows(int itemMax, int scrollPos, rt::ui::VirtualList::Fill fill);
    const rt::ui::VirtualList* rows() const { return list_.get(); }

    GameLib& app;

  private:
    void show(bool active);
    void page(int direction);
    int window() const;  ///< the first row in view
    bool move_by_key(int move);
    bool page_by_key(int direction);
    bool scroll_by(int move);
    ListPlace place() const;

    Handle<rt::Object> row_;
    Handle<rt::ui::ScrollView> view_;
    Handle<rt::ui::VirtualList> list_;
};

/// A list whose rows are bound to `T`, a `UiElementsBaseList`.
template <class T>
class UiScrollListV : public UiScrollList {
  public:
    using UiScrollList::UiScrollList;

    /// `action` fills a row for its place in the list, each time it comes into view.
    void Make(int itemMax, std::function<void(T&, int)> action, int scrollPos = 0) {
        rows_.clear();
        make_rows(itemMax, scrollPos, [this, action = std::move(action)](int slot) {
            const rt::ui::VirtualList::Row& row = rows()->rows()[slot];
            T& element = element_at(slot, *row.object);
            element.Deactivate();
            element.Id = row.index;
            action(element, row.index);
            element.Activate();
        });
    }

    /// Calls `use` for every row that exists now.
    void each(const std::function<void(T&)>& use) {
        if (!rows()) return;
        for (std::size_t i = 0; i < rows_.size(); ++i) {
            if (rows_[i] && rows()->rows()[i].index >= 0) use(*rows_[i]);
        }
    }

  private:
    T& element_at(int slot, rt::Object& object) {
        const auto place = static_cast<std::size_t>(slot);
        if (place >= rows_.size()) rows_.resize(place + 1);
        if (!rows_[place]) {
            rows_[place] = std::make_unique<T>(app);
            rows_[place]->Initialize(Mapper(object));
        }
        return *rows_[place];
    }

    std::vector<std::unique_ptr<T>> rows_;  ///< by slot
};

}  // namespace seirinki::XdGUI

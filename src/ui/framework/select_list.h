#pragma once

#include <functional>
#include <memory>
#include <string>

#include "ui/framework/common.h"
#include "ui/framework/scroll_list.h"
#include "ui/framework/tabs.h"

namespace seirinki::XdGUI {

class ControllerBase;
class UiSoftButton;

/// The names of a list's elements in its template. The defaults are the names used in the shared
/// template parts blocks/list.xml and blocks/empty_list.xml.
struct ListParts {
    std::string inside{};  ///< the element that contains the list, if the screen has several lists
    std::string row = "item_BTN";
    std::string empty = "empty_item_tex";
    int in_view = -1;      ///< number of visible rows, or -1 for as many as fit
    bool is_read = false;  ///< no row can be selected, so touch and keys only scroll
};

/// A list in which one row is selected. A tap on another row selects that row. A tap on the
/// selected row, or the confirm key, confirms it. If the list opens with the selected row at the
/// point that the player has just pressed, the first tap on this row doesn't confirm it yet,
/// because it may be the second half of a double click. When the selected row scrolls out of view,
/// the nearest visible row is selected instead. If there are tabs beside the screen, the focus
/// starts in the tabs, and stays there while the list is empty.
class SelectListBase {
  public:
    // Set these before `show`, as far as the screen needs them.
    /// Called with the selected row when the selection changes or the list is rebuilt. The row is
    /// -1 if the list is empty.
    std::function<void(int)> on_select;
    std::function<void(int)> on_decide;  ///< called when the selected row is confirmed
    /// Whether a row can be selected. The selection skips the other rows.
    std::function<bool(int)> can_select;
    /// Called for each arrow key before the list handles it. Returns false if the list must not
    /// handle the key any more.
    std::function<bool(ESelectableDir)> on_key;
    bool acts_at_once = false;  ///< the first tap on a row also confirms it
    /// While the player uses touch or a mouse, no row is highlighted at first, and the first tap on
    /// a row only highlights it.
    bool opens_unmarked = false;
    /// The texts of an empty list: what it will contain, and how the player can fill it.
    std::string empty_text, how_to_fill;

    int selected() const { return count_ > 0 && !parts_.is_read ? selected_ : -1; }
    int count() const { return count_; }
    bool untouched() const { return unmarked_; }
    int first_in_view() const;
    void select(int row);
    void scroll_to(int row);  ///< makes `row` the first visible row
    /// Stores the scroll position and the selection for `Tab::GetStoredInfo`. They are discarded
    /// when the next tab bar is created.
    void keep_place(ETabType tab) const;
    /// Gives the focus to the list. Call in `Setup` or later, and again whenever the list has been
    /// rebuilt for another tab.
    void take_focus();
    /// Makes L and R turn the pages of the list. Call in `Setup` or later.
    void take_page_keys();
    /// Links the list with a button beside it. Right moves the focus from the list to the button,
    /// left and up move it back. Call after `take_focus`.
    void lead_to(UiSoftButton& button);
    /// Moves the focus back to the list from the button that was passed to `lead_to`. Call when the
    /// back key is pressed. Returns false if the back key still has to be handled, because the
    /// focus wasn't on the button or the player doesn't use keys.
    bool come_back();

  protected:
    SelectListBase(ControllerBase& screen, ListParts parts);
    virtual ~SelectListBase() = default;

    /// Update the look of the rows: `mark` highlights the selected row, and `pulse` animates its
    /// cursor.
    virtual void mark(bool cursor) = 0;
    virtual void pulse() = 0;
    GameLib& app() const;
    rt::ui::Mapper mapper() const;
    void set_up(UiScrollList& list);
    void shown(int count, int selected);

    ControllerBase& screen_;
    const ListParts parts_;
    /// Whether the selected row shows its cursor; false while the tabs or a button beside the list
    /// have the focus.
    bool cursor_ = true;
    /// The player hasn't used the list since it opened, so no row is highlighted.
    bool unmarked_ = false;

    bool shows_selected() const { return cursor_ && !unmarked_; }

    void press(int row);

  private:
    void move_to(int row);
    void show_mark();
    void decide();

    UiScrollList* list_ = nullptr;
    ISelectable* beside_ = nullptr;
    int selected_ = 0, count_ = 0;
    bool takes_keys_ = false;
};

/// A list whose rows are of class `Row`, which derives from `UiElementsBaseList`.
/// `UiElementsBaseList` itself is enough if `fill` writes directly into the row's template.
template <class Row = UiElementsBaseList>
class SelectList : public SelectListBase {
  public:
    explicit SelectList(ControllerBase& screen, ListParts parts = {})
        : SelectListBase(screen, std::move(parts)) {}

    /// Rebuilds the list with `count` rows. `fill` writes a row each time it comes into view.
    /// `first` is the first visible row; with -1, the list scrolls to the selected row.
    void show(int count, std::function<void(Row&, int)> fill, int selected = 0, int first = -1);
    /// Rebuilds the list with another number of rows. The selection and the scroll position don't
    /// change.
    void show_again(int count) { show(count, std::move(fill_), selected(), first_in_view()); }
    /// Calls `use` for every row that currently exists.
    void each(const std::function<void(Row&)>& use) {
        if (rows_) rows_->each(use);
    }
    /// Rewrites the visible rows.
    void refresh() {
        each([this](Row& row) { write(row, row.Id); });
    }

  private:
    void write(Row& row, int index);
    void mark(bool cursor) override {
        each([&](Row& row) { row.SetSelected(cursor && !unmarked_ && row.Id == selected()); });
    }
    void pulse() override {
        each([](Row& row) { row.Run(); });
    }

    std::function<void(Row&, int)> fill_;
    std::unique_ptr<UiScrollListV<Row>> rows_;
};

template <class Row>
void SelectList<Row>::show(int count, std::function<void(Row&, int)> fill, int selected,
                           int first) {
    fill_ = std::move(fill);
    if (!rows_) {
        rows_ = std::make_unique<UiScrollListV<Row>>(app(), mapper(), *mapper().object(parts_.row),
                                                     parts_.in_view);
        set_up(*rows_);
    }
    shown(count, selected);
    const int view = Common::CalcScrollPos(std::max(0, this->selected()), rows_->ItemInView, count);
    rows_->Make(
        count, [this](Row& row, int index) { write(row, index); }, first < 0 ? view : first);
}

template <class Row>
void SelectList<Row>::write(Row& row, int index) {
    fill_(row, index);
    row.SetSelected(shows_selected() && index == selected());
    row.SetOnClickAction([this](int id) { press(id); });
}

}  // namespace seirinki::XdGUI

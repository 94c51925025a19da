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
struct ListOptions {
    std::string
        container{};  ///< the element that contains the list, if the screen has several lists
    std::string row = "item_BTN";
    std::string empty = "empty_item_tex";
    int visible_rows = -1;      ///< number of visible rows, or -1 for as many as fit
    bool is_read_only = false;  ///< no row can be selected, so touch and keys only scroll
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
    std::function<void(int)> on_confirm;  ///< called when the selected row is confirmed
    /// Whether a row can be selected. The selection skips the other rows.
    std::function<bool(int)> can_select;
    /// Called for each arrow key before the list handles it. Returns false if the list must not
    /// handle the key any more.
    std::function<bool(ESelectableDir)> on_key;
    bool confirms_on_first_tap = false;  ///< the first tap on a row also confirms it
    /// While the player uses touch or a mouse, no row is highlighted at first, and the first tap on
    /// a row only highlights it.
    bool starts_without_highlight = false;
    /// The texts of an empty list: what it will contain, and how the player can fill it.
    std::string empty_text, empty_hint;

    int selected() const { return count_ > 0 && !options_.is_read_only ? selected_ : -1; }
    int count() const { return count_; }
    bool is_highlight_hidden() const { return is_highlight_hidden_; }
    int first_visible_row() const;
    void select(int row);
    void scroll_to(int row);  ///< makes `row` the first visible row
    /// Stores the scroll position and the selection for `Tab::GetStoredInfo`. They are discarded
    /// when the next tab bar is created.
    void save_position(ETabType tab) const;
    /// Gives the focus to the list. Call in `Setup` or later, and again whenever the list has been
    /// rebuilt for another tab.
    void take_focus();
    /// Makes L and R turn the pages of the list. Call in `Setup` or later.
    void enable_page_keys();
    /// Links the list with a button beside it. Right moves the focus from the list to the button,
    /// left and up move it back. Call after `take_focus`.
    void link_to_button(UiSoftButton& button);
    /// Moves the focus back to the list from the button that was passed to `link_to_button`. Call
    /// when the back key is pressed. Returns false if the back key still has to be handled, because
    /// the focus wasn't on the button or the player doesn't use keys.
    bool return_from_button();

  protected:
    SelectListBase(ControllerBase& screen, ListOptions options);
    virtual ~SelectListBase() = default;

    /// Update the look of the rows: `update_highlight` highlights the selected row if
    /// `shows_highlight` returns true, and `pulse` animates its cursor.
    virtual void update_highlight() = 0;
    virtual void pulse() = 0;
    GameLib& app() const;
    rt::ui::Mapper mapper() const;
    void set_up(UiScrollList& list);
    void on_rows_changed(int count, int selected);

    ControllerBase& screen_;
    const ListOptions options_;
    /// Whether the selected row shows its cursor; false while the tabs or a button beside the list
    /// have the focus.
    bool has_cursor_ = true;
    /// The player hasn't used the list since it opened, so no row is highlighted.
    bool is_highlight_hidden_ = false;

    bool shows_highlight() const { return has_cursor_ && !is_highlight_hidden_; }

    void handle_press(int row);

  private:
    void set_has_cursor(bool has_cursor);
    void show_empty_text(bool shown);
    void move_to(int row);
    void select_in_view(int first, int last);
    void show_highlight();
    void hide_highlight_under_press();
    void confirm_selection();

    UiScrollList* list_ = nullptr;
    ISelectable* linked_button_ = nullptr;
    int selected_ = 0, count_ = 0;
    bool has_registered_focus_ = false;
};

/// A list whose rows are of class `Row`, which derives from `UiElementsBaseList`.
/// `UiElementsBaseList` itself is enough if `fill` writes directly into the row's template.
template <class Row = UiElementsBaseList>
class SelectList : public SelectListBase {
  public:
    explicit SelectList(ControllerBase& screen, ListOptions options = {})
        : SelectListBase(screen, std::move(options)) {}

    /// Rebuilds the list with `count` rows. `fill` writes a row each time it comes into view.
    /// `first_row` is the first visible row; with -1, the list scrolls to the selected row.
    void show(int count, std::function<void(Row&, int)> fill, int selected = 0, int first_row = -1);
    /// Rebuilds the list with another number of rows. The selection and the scroll position don't
    /// change.
    void rebuild(int count) { show(count, std::move(fill_), selected(), first_visible_row()); }
    /// Calls `action` for every row that currently exists.
    void for_each_row(const std::function<void(Row&)>& action) {
        if (rows_) rows_->for_each_row(action);
    }
    /// Rewrites the visible rows.
    void refresh() {
        for_each_row([this](Row& row) { fill_row(row, row.Id); });
    }

  private:
    void fill_row(Row& row, int index);
    void update_highlight() override {
        for_each_row(
            [this](Row& row) { row.SetSelected(shows_highlight() && row.Id == selected()); });
    }
    void pulse() override {
        for_each_row([](Row& row) { row.Run(); });
    }

    std::function<void(Row&, int)> fill_;
    std::unique_ptr<UiScrollListV<Row>> rows_;
};

template <class Row>
void SelectList<Row>::show(int count, std::function<void(Row&, int)> fill, int selected,
                           int first_row) {
    fill_ = std::move(fill);
    if (!rows_) {
        rows_ = std::make_unique<UiScrollListV<Row>>(
            app(), mapper(), *mapper().object(options_.row), options_.visible_rows);
        set_up(*rows_);
    }
    on_rows_changed(count, selected);
    const int default_first_row =
        Common::CalcScrollPos(std::max(0, this->selected()), rows_->ItemInView, count);
    rows_->Make(
        count, [this](Row& row, int index) { fill_row(row, index); },
        first_row < 0 ? default_first_row : first_row);
}

template <class Row>
void SelectList<Row>::fill_row(Row& row, int index) {
    fill_(row, index);
    row.SetSelected(shows_highlight() && index == selected());
    row.SetOnClickAction([this](int id) { handle_press(id); });
}

}  // namespace seirinki::XdGUI

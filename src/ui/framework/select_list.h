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

/// Names of a list's parts in its template. The defaults are the names in the blocks `list` and
/// `empty_list`.
struct ListParts {
    std::string inside{};  ///< the element that contains them, if the screen has several lists
    std::string row = "item_BTN";
    std::string empty = "empty_item_tex";
    int in_view = -1;      ///< number of rows in view; -1 for as many as fit
    bool is_read = false;  ///< no row can be selected: fingers and keys only scroll
};

/// A list in which one row is selected. The first tap on a row selects it; another tap on it, or
/// the confirm key, chooses it. The row that is selected from the start is chosen by the first tap
/// on it, unless it appeared right where the player had pressed last. When the selected row scrolls
/// out of view, the nearest row in view is selected instead. If there are tabs beside the screen,
/// the focus begins in the tabs, and stays there while the list is empty.
class SelectListBase {
  public:
    // To be set before `show`, as far as the screen needs them.
    /// Called with the row that is selected now, also with the first one; -1 if there are no rows.
    std::function<void(int)> on_select;
    std::function<void(int)> on_decide;  ///< called when the selected row is chosen
    /// Whether a row can be selected; the selection skips the others.
    std::function<bool(int)> can_select;
    /// Called first for each arrow key; returns false if it has used the key.
    std::function<bool(ESelectableDir)> on_key;
    bool acts_at_once = false;  ///< the first tap on a row also chooses it
    /// While the player uses touch or a mouse, no row looks selected at first; the first tap on a
    /// row only marks it.
    bool opens_unmarked = false;
    /// Texts of an empty list: what it will contain, and how to get that.
    std::string empty_text, how_to_fill;

    int selected() const { return count_ > 0 && !parts_.is_read ? selected_ : -1; }
    int count() const { return count_; }
    bool untouched() const { return unmarked_; }
    int first_in_view() const;
    void select(int row);
    void scroll_to(int row);  ///< makes it the first row in view
    /// Stores the scroll position and the selection for `Tab::GetStoredInfo`. They are kept as long
    /// as this bar of tabs exists.
    void keep_place(ETabType tab) const;
    /// Gives the focus to the list. To be called in `Setup` or later, and again whenever the list
    /// was shown anew.
    void take_focus();
    /// Makes L and R turn the list's pages. To be called in `Setup` or later.
    void take_page_keys();
    /// Links the list with a button beside it: right moves the focus from the list to the button,
    /// left and up move it back. To be called after `take_focus`.
    void lead_to(UiSoftButton& button);
    /// Moves the focus from that button back to the list, for the back key. Returns false if keys
    /// weren't at the button.
    bool come_back();

  protected:
    SelectListBase(ControllerBase& screen, ListParts parts);
    virtual ~SelectListBase() = default;

    /// Updates how the rows look: which one is selected, and the pulse of its cursor.
    virtual void mark(bool cursor) = 0;
    virtual void pulse() = 0;
    GameLib& app() const;
    rt::ui::Mapper mapper() const;
    void set_up(UiScrollList& list);
    void shown(int count, int selected);

    ControllerBase& screen_;
    const ListParts parts_;
    /// Whether the selected row shows its cursor; false while the tabs have the focus.
    bool cursor_ = true;
    /// The player hasn't used the list since it opened, so no row looks selected.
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

/// A list whose rows are of class `Row`, which derives from `UiElementsBaseList`. That class itself
/// will do if `fill` writes into the row's template.
template <class Row = UiElementsBaseList>
class SelectList : public SelectListBase {
  public:
    explicit SelectList(ControllerBase& screen, ListParts parts = {})
        : SelectListBase(screen, std::move(parts)) {}

    /// Shows `count` rows anew. `fill` writes a row each time it comes into view.
    void show(int count, std::function<void(Row&, int)> fill, int selected = 0, int first = -1);
    /// Shows the rows anew with another count; the selection stays where it is.
    void show_again(int count) { show(count, std::move(fill_), selected(), first_in_view()); }
    /// Calls `use` for every row that exists now.
    void each(const std::function<void(Row&)>& use) {
        if (rows_) rows_->each(use);
    }
    /// Writes the rows in view anew.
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

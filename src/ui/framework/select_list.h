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

/// Where a template has the parts of a list; the blocks `list` and `empty_list` name them so.
struct ListParts {
    std::string inside{};  ///< the element around them, in a screen of several lists
    std::string row = "item_BTN";
    std::string empty = "empty_item_tex";
    int in_view = -1;      ///< rows; as many as fit
    bool is_read = false;  ///< nothing is selected: fingers and keys only scroll
};

/// A list in which one row is selected. Fingers, keys and pads select and choose in the same way:
/// the first tap selects, the next one chooses, and so does the confirm key. What is selected from
/// the start is chosen by the first tap, unless it lies right where the last one was. Rows that scroll out
/// of sight hand the selection on to the nearest one in view. With tabs beside the screen the keys
/// begin in them, and an empty list leaves them there.
class SelectListBase {
  public:
    // Set what the screen needs before `show`.
    std::function<void(int)> on_select;  ///< a row is selected now, also the first one; -1: no rows
    std::function<void(int)> on_decide;  ///< the selected row was chosen
    std::function<bool(int)> can_select;         ///< the selection passes over other rows
    std::function<bool(ESelectableDir)> on_key;  ///< asked first; false when it has used the key
    bool acts_at_once = false;                   ///< the first tap on a row chooses it, too
    /// Fingers and mice mark a row themselves before they choose it.
    bool opens_unmarked = false;
    std::string empty_text, how_to_fill;  ///< of an empty list: what will be there, how to get it

    int selected() const { return count_ > 0 && !parts_.is_read ? selected_ : -1; }
    int count() const { return count_; }
    bool untouched() const { return unmarked_; }
    int first_in_view() const;
    void select(int row);
    void scroll_to(int row);  ///< lets it be the first in view
    /// `Tab::GetStoredInfo` tells where it stands now, as long as this bar of tabs is there.
    void keep_place(ETabType tab) const;
    /// Hands keys and pads to the list. From `Setup` on, and whenever it was shown anew.
    void take_focus();
    /// L and R turn its pages. From `Setup` on.
    void take_page_keys();
    /// Right leads keys from the list to a button beside it, left and back lead to the list again.
    /// After `take_focus`.
    void lead_to(UiSoftButton& button);
    /// False when the keys aren't at that button.
    bool come_back();

  protected:
    SelectListBase(ControllerBase& screen, ListParts parts);
    virtual ~SelectListBase() = default;

    /// Lets rows look selected or not, and their cursors pulse.
    virtual void mark(bool cursor) = 0;
    virtual void pulse() = 0;
    GameLib& app() const;
    rt::ui::Mapper mapper() const;
    void set_up(UiScrollList& list);
    void shown(int count, int selected);

    ControllerBase& screen_;
    const ListParts parts_;
    bool cursor_ = true;     ///< the selected row shows it; not while the keys are in the tabs
    bool unmarked_ = false;  ///< nobody has touched the list since it opened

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

/// `Row` is a `UiElementsBaseList`. A plain one will do: `fill` writes into its template.
template <class Row = UiElementsBaseList>
class SelectList : public SelectListBase {
  public:
    explicit SelectList(ControllerBase& screen, ListParts parts = {})
        : SelectListBase(screen, std::move(parts)) {}

    /// Shows `count` rows anew; `fill` writes one each time it comes into view.
    void show(int count, std::function<void(Row&, int)> fill, int selected = 0, int first = -1);
    /// Shows them anew with another count; the selection stays where it is.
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

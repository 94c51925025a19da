#pragma once

#include <utility>
#include <vector>

#include "ui/framework/select_list.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// A screen that consists of a list. Derived classes define the entries of the list, how an entry
/// is written into its row, and what happens when an entry is selected or chosen.
template <class Entry, class Row = UiElementsBaseList>
class ListScreen : public ControllerBase {
  public:
    ListScreen(GameLib& app, ListOptions options = {})
        : ControllerBase(app), list_(*this, std::move(options)) {}

    void Setup() override {
        list_.take_focus();
        list_.enable_page_keys();
    }
    void WakeupEnd() override { reload(); }
    bool Back() override { return list_.return_from_button(); }

  protected:
    virtual std::vector<Entry> entries() const = 0;
    virtual void fill_row(Row& row, const Entry& entry) = 0;
    virtual void on_selected(const Entry&) {}
    virtual void on_chosen(const Entry&) {}
    /// Shows details of the selected entry. Called before `on_selected`. The argument is null if
    /// the list is empty, or if the player uses touch and hasn't tapped a row yet.
    virtual void show_details(const Entry*) {}

    /// Call this from `Initialize`. `first_row` is the topmost visible row; without it, the list
    /// scrolls to the selected row.
    void show_list(int selected = 0, int first_row = -1);
    /// Reloads the entries. The selection stays where it was.
    void reload();
    /// Returns the selected entry, or null.
    const Entry* selected_entry() const;

    SelectList<Row> list_;

  private:
    std::vector<Entry> entries_;
};

template <class Entry, class Row>
void ListScreen<Entry, Row>::show_list(int selected, int first_row) {
    list_.on_select = [this](int) {
        const Entry* entry = list_.is_highlight_hidden() ? nullptr : selected_entry();
        show_details(entry);
        if (entry) this->on_selected(*entry);
    };
    list_.on_confirm = [this](int) { on_chosen(*selected_entry()); };
    entries_ = entries();
    list_.show(
        static_cast<int>(entries_.size()), [this](Row& row, int i) { fill_row(row, entries_[i]); },
        selected, first_row);
}

template <class Entry, class Row>
void ListScreen<Entry, Row>::reload() {
    entries_ = entries();
    list_.rebuild(static_cast<int>(entries_.size()));
}

template <class Entry, class Row>
const Entry* ListScreen<Entry, Row>::selected_entry() const {
    const auto index = static_cast<std::size_t>(list_.selected());
    return index < entries_.size() ? &entries_[index] : nullptr;
}

}  // namespace seirinki::XdGUI

#pragma once

#include <utility>
#include <vector>

#include "ui/framework/select_list.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// A screen that consists of a list. Derived classes define the entries of the list, how an entry
/// is written into its row, and what happens when an entry is selected or chosen.
template <class Thing, class Row = UiElementsBaseList>
class ListScreen : public ControllerBase {
  public:
    ListScreen(GameLib& app, ListParts parts = {})
        : ControllerBase(app), list_(*this, std::move(parts)) {}

    void Setup() override {
        list_.take_focus();
        list_.take_page_keys();
    }
    void WakeupEnd() override { reload(); }
    bool Back() override { return list_.come_back(); }

  protected:
    virtual std::vector<Thing> things() const = 0;
    virtual void write(Row& row, const Thing& thing) = 0;
    virtual void selected(const Thing&) {}
    virtual void chosen(const Thing&) {}
    /// Shows details of the selected entry. Called before `selected`. The argument is null if the
    /// list is empty, or if the player uses touch and hasn't tapped a row yet.
    virtual void tell(const Thing*) {}

    /// Call this from `Initialize`. `first` is the topmost visible row; without it, the list
    /// scrolls to the selected row.
    void show(int selected = 0, int first = -1);
    /// Reloads the entries. The selection stays where it was.
    void reload();
    /// Returns the selected entry, or null.
    const Thing* thing() const;

    SelectList<Row> list_;

  private:
    std::vector<Thing> things_;
};

template <class Thing, class Row>
void ListScreen<Thing, Row>::show(int selected, int first) {
    list_.on_select = [this](int) {
        const Thing* now = list_.untouched() ? nullptr : thing();
        tell(now);
        if (now) this->selected(*now);
    };
    list_.on_decide = [this](int) { chosen(*thing()); };
    things_ = things();
    list_.show(
        static_cast<int>(things_.size()), [this](Row& row, int i) { write(row, things_[i]); },
        selected, first);
}

template <class Thing, class Row>
void ListScreen<Thing, Row>::reload() {
    things_ = things();
    list_.show_again(static_cast<int>(things_.size()));
}

template <class Thing, class Row>
const Thing* ListScreen<Thing, Row>::thing() const {
    const auto place = static_cast<std::size_t>(list_.selected());
    return place < things_.size() ? &things_[place] : nullptr;
}

}  // namespace seirinki::XdGUI

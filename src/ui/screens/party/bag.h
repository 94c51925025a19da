#pragma once

#include "ui/framework/item_phase.h"
#include "ui/screens/parts/item_list_screen.h"

namespace seirinki::XdGUI {

/// The party's bag, with a tab for each kind of item. The first number in `ScreenRequest::param` is
/// the tab.
class Bag : public ItemListScreen {
  public:
    using ItemListScreen::ItemListScreen;

    void Initialize() override;
    void Setup() override;
    void WakeupEnd() override;

  protected:
    HaveItems entries() const override;
    void fill_row(ItemListRow& row, const HaveItem& entry) override;
    void on_chosen(const HaveItem& entry) override;
    std::string remark(const HaveItem& entry) const override;
    void TabSelected(int index) override;

  private:
    std::optional<GearKind> gear_kind() const;
    bool has_usable_items() const;
    void show_count();
    void toggle_favourite();
    void open_forge();

    ETabType tab_ = ETabType::Supplies;
};

}  // namespace seirinki::XdGUI

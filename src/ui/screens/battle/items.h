#pragma once

#include "ui/screens/parts/item_list_screen.h"

namespace seirinki::XdGUI {

/// The items that the acting party member can use, in tabs by effect. `ScreenRequest::phase` (a
/// packed `ItemPhase`) is the tab or item to select first; the chosen item is stored in
/// `SelSkillItemNum`.
class BattleItems : public ItemListScreen {
  public:
    using ItemListScreen::ItemListScreen;

    void Initialize() override;
    void Setup() override;

  protected:
    HaveItems entries() const override;
    void fill_row(ItemListRow& row, const HaveItem& entry) override;
    void on_chosen(const HaveItem& entry) override;
    void TabSelected(int index) override;

  private:
    int tab_ = 0;
    bool starts_on_item_ = false;  ///< the focus starts on an item, not on the tabs
};

}  // namespace seirinki::XdGUI

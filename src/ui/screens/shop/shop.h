#pragma once

#include <memory>

#include "party/items.h"
#include "ui/screens/parts/item_list_screen.h"

namespace seirinki::XdGUI {

/// Shows the shop that `shop_req` (activities/shop.h) has prepared: a tab for each kind of goods,
/// and below them the party's panels, which show who could wear an item.
void open_shop(GameLib& app);
/// Call this after a shop was closed. The tab bars of the menu then show their own tabs again, not
/// those of the shop. Also empties the basket and clears the shop request.
void clean_up_after_shop(GameLib& app);
/// Opens the exchange of rare goods for star stones, as a page over the shop of the main menu
/// (`Menu11_Shop_Controller`).
void open_premium_exchange(GameLib& app);

/// The list of one kind of goods, or of the party's items that can be sold. The first number in
/// `ScreenRequest::param` is the tab.
class Menu01_itemShop_Controller : public ItemListScreen {
  public:
    using ItemListScreen::ItemListScreen;

    void Initialize() override;
    void Setup() override;
    void RecieveCommand(ECommand command, int param) override;
    bool Back() override;

  protected:
    HaveItems entries() const override;
    void fill_row(ItemListRow& row, const HaveItem& entry) override;
    void on_selected(const HaveItem& entry) override;
    void on_chosen(const HaveItem& entry) override;
    void TabSelected(int index) override;

  private:
    bool is_gear_tab() const;
    /// Whether the party already carries as many pieces of an item as it can.
    bool is_full(const HaveItem& entry) const;
    void set_count(int count);
    void show_total();
    void confirm_trade();
    void complete_trade();

    ETabType tab_ = ETabType::Supplies;
    ItemGroup group_ = ItemGroup::consumable;
    UiSoftButton* trade_button_ = nullptr;
    /// Whether the player is leaving although the basket isn't empty.
    bool has_confirmed_leaving_ = false;
};

}  // namespace seirinki::XdGUI

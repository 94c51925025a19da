#pragma once

#include <memory>

#include "party/items.h"
#include "ui/screens/parts/goods_screen.h"

namespace seirinki::XdGUI {

/// Shows the shop that `shop_req` (features/shop.h) has prepared: a tab for each kind of goods, and
/// below them the party's panels, which show who could wear an item.
void show_shop(GameLib& app);
/// Call this after a shop was closed. The tab bars of the menu then show their own tabs again, not
/// those of the shop.
void leave_shop(GameLib& app);
/// Opens the exchange of rare goods for star stones, as a page over the shop of the main menu
/// (`Menu11_Shop_Controller`).
void show_premium_goods(GameLib& app);

/// The list of one kind of goods, or of the party's items that can be sold. The first number in
/// `Opening::param` is the tab.
class Menu01_itemShop_Controller : public GoodsScreen {
  public:
    using GoodsScreen::GoodsScreen;

    void Initialize() override;
    void Setup() override;
    void RecieveCommand(ECommand command, int param) override;
    bool Back() override;

  protected:
    HaveItems things() const override;
    void write(GoodsRow& row, const HaveItem& thing) override;
    void selected(const HaveItem& thing) override;
    void chosen(const HaveItem& thing) override;
    void TabSelected(int index) override;

  private:
    bool gear() const;
    /// Whether the party already carries as many pieces of an item as it can.
    bool is_full(const HaveItem& thing) const;
    void put(int count);
    void show_sum();
    void ask();
    void trade();

    ETabType tab_ = ETabType::Supplies;
    ItemGroup group_ = ItemGroup::supply;
    UiSoftButton* deal_ = nullptr;
    bool leaves_ = false;  ///< whether the player is leaving although the basket isn't empty
};

}  // namespace seirinki::XdGUI

#pragma once

#include <memory>

#include "party/items.h"
#include "ui/screens/parts/goods_screen.h"

namespace seirinki::XdGUI {

/// Shows the shop that `shop_req` (features/shop.h) has laid out: a tab for each kind of goods,
/// and below them who could wear what.
void show_shop(GameLib& app);
/// Afterwards; the menu has its own tabs again.
void leave_shop(GameLib& app);
/// Opens the one that takes star stones, as a page over the menu's shop.
void show_premium_goods(GameLib& app);

/// One kind of goods, or of what the party can sell. The tab is the first number in the array of
/// the layer.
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
    /// The party has as many as it can carry.
    bool is_full(const HaveItem& thing) const;
    void put(int count);
    void show_sum();
    void ask();
    void trade();

    ETabType tab_ = ETabType::Supplies;
    ItemGroup group_ = ItemGroup::supply;
    UiSoftButton* deal_ = nullptr;
    bool leaves_ = false;  ///< in spite of a full basket
};

}  // namespace seirinki::XdGUI

#pragma once

#include "ui/framework/item_phase.h"
#include "ui/screens/parts/goods_screen.h"

namespace seirinki::XdGUI {

/// The party's bag, with a tab for each kind of item. The first number in `Opening::param` is the
/// tab.
class Bag : public GoodsScreen {
  public:
    using GoodsScreen::GoodsScreen;

    void Initialize() override;
    void Setup() override;
    void WakeupEnd() override;

  protected:
    HaveItems things() const override;
    void write(GoodsRow& row, const HaveItem& thing) override;
    void chosen(const HaveItem& thing) override;
    std::string remark(const HaveItem& thing) const override;
    void TabSelected(int index) override;

  private:
    std::optional<Gear> gear() const;
    void show_count();
    void lock_piece();
    void open_forge();

    ETabType tab_ = ETabType::Supplies;
};

}  // namespace seirinki::XdGUI

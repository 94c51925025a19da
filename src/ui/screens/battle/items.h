#pragma once

#include "ui/screens/parts/goods_screen.h"

namespace seirinki::XdGUI {

/// The items that whoever acts can use, by what they do. The phase of the layer (`ItemPhase`) says
/// with which tab or item it opens; what is chosen arrives in `SelSkillItemNum`.
class BattleItems : public GoodsScreen {
  public:
    using GoodsScreen::GoodsScreen;

    void Initialize() override;
    void Setup() override;

  protected:
    HaveItems things() const override;
    void write(GoodsRow& row, const HaveItem& thing) override;
    void chosen(const HaveItem& thing) override;
    void TabSelected(int index) override;

  private:
    int tab_ = 0;
    bool remembered_ = false;  ///< it opens on an item, not on the tabs
};

}  // namespace seirinki::XdGUI

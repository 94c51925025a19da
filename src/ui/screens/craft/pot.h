#pragma once

#include "features/pot.h"
#include "ui/framework/tabs.h"
#include "ui/screens/parts/goods_screen.h"
#include "ui/screens/pastimes/button_grid.h"

namespace seirinki::XdGUI {

/// What the pot is for, and what is in it.
class Menu06_Tubo_Top_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override { button_.run(); }
    void WakeupEnd() override;

  private:
    ButtonGrid button_{*this};
};

/// What can be put in: supplies and ornaments by their number, weapons and armour by the piece.
class Menu06_Tubo_ItemSelect_Controller : public GoodsScreen {
  public:
    using GoodsScreen::GoodsScreen;

    void Initialize() override;
    void Setup() override;
    void WakeupEnd() override;
    void RecieveCommand(ECommand command, int param) override;

  protected:
    HaveItems things() const override;
    void write(GoodsRow& row, const HaveItem& thing) override;
    void chosen(const HaveItem& thing) override;
    void TabSelected(int index) override;

  private:
    void choose(int count);
    void show_sum();
    void ask();
    void fill();

    ETabType tab_ = ETabType::ComposterSupplies;
    UiSoftButton* fill_ = nullptr;
};

/// Chooses whole kinds at once.
class Dialog_EnaziTubo_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override { boxes_.run(); }

  private:
    void show_ticks();

    ButtonGrid boxes_{*this};
};

}  // namespace seirinki::XdGUI

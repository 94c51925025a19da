#pragma once

#include "activities/energy_pot.h"
#include "ui/framework/tabs.h"
#include "ui/screens/activities/button_grid.h"
#include "ui/screens/parts/item_list_screen.h"

namespace seirinki::XdGUI {

/// The first page of the pot. It explains what the pot is for, and shows how many points are in it.
class Menu06_Tubo_Top_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override { button_.animate_cursor(); }
    void WakeupEnd() override;

  private:
    ButtonGrid button_{*this};
};

/// The items that can be put into the pot: supplies and ornaments by quantity, weapons and armour
/// individually.
class Menu06_Tubo_ItemSelect_Controller : public ItemListScreen {
  public:
    using ItemListScreen::ItemListScreen;

    void Initialize() override;
    void Setup() override;
    void WakeupEnd() override;
    void RecieveCommand(ECommand command, int param) override;

  protected:
    HaveItems entries() const override;
    void fill_row(ItemListRow& row, const HaveItem& entry) override;
    void on_chosen(const HaveItem& entry) override;
    void TabSelected(int index) override;

  private:
    void set_count(int count);
    void show_total();
    void confirm_fill();
    void fill_pot();

    ETabType tab_ = ETabType::ComposterSupplies;
    UiSoftButton* fill_button_ = nullptr;
};

/// The dialog for choosing all items of a kind at once.
class Dialog_EnaziTubo_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override { checkboxes_.animate_cursor(); }

  private:
    void show_check_marks();

    ButtonGrid checkboxes_{*this};
};

}  // namespace seirinki::XdGUI

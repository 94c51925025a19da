#pragma once

#include <memory>
#include <vector>

#include "ui/screens/parts/item_info.h"
#include "ui/screens/parts/item_list_row.h"
#include "ui/screens/parts/stat_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The equipment menu of a party member: weapon, armour, ring and ornament. `ScreenRequest::phase`
/// is the member's position in the party; tabs with faces switch to the other members.
class Menu03_Equip_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    int member = 0, slot = 0;
    std::vector<std::unique_ptr<ItemListRow>> slots;

    void Initialize(const Mapper& screen) override;
    void WakeupEnd() override { SelectChar(member); }
    void SelectChar(int index);
    void SelectSlot(int index);
    void SetCursorActive(bool active);

  private:
    void fill_slot(ItemListRow& row, int character);

    std::unique_ptr<UiCockpitStatus> stats_;
    std::unique_ptr<ItemInfo> info_;
};

class Menu03_Equip_Controller : public ControllerOf<Menu03_Equip_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override;

  protected:
    void TabSelected(int index) override;

  private:
    void on_slot_pressed(int slot);
    void open_list();
    void confirm_best_gear();
    void equip_best_gear(int choice);
    void update_outfit_button();
    void change_outfit();

    UiSoftButton* outfit_button_ = nullptr;
};

}  // namespace seirinki::XdGUI

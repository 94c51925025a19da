#pragma once

#include <array>
#include <memory>
#include <vector>

#include "ui/screens/parts/item_list_screen.h"
#include "ui/screens/parts/stat_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The list of gear that a party member can wear in a slot. `ScreenRequest::phase` is the slot. The
/// piece that is currently worn comes first; choosing it takes it off.
class GearChoice : public ItemListScreen {
  public:
    using ItemListScreen::ItemListScreen;

    void Initialize() override;
    void Setup() override;

  protected:
    HaveItems entries() const override;
    void fill_row(ItemListRow& row, const HaveItem& entry) override;
    void on_selected(const HaveItem& entry) override;
    void on_chosen(const HaveItem& entry) override;
    void equip_or_take_off(const HaveItem& entry);

  private:
    void fill_take_off_row(ItemListRow& row);

    int slot_ = 0;
};

/// The panel that belongs to the list of `GearChoice`. It previews the stat changes that the
/// selected piece would bring. For the ring slot, it shows the member's ranks in the elements
/// instead. `ScreenRequest::phase` is the slot.
class Menu03_Equip01_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    void Initialize(const Mapper& screen) override;
    /// Shows the changes that a piece would bring. `gear` is a value returned by `packed_gear`.
    void Preview(int gear);

  private:
    int slot_ = 0;
    UiCockpitStatus::Stats current_stats_{};
    std::unique_ptr<UiCockpitStatus> stats_;
    std::vector<std::unique_ptr<UiCockpitRank>> ranks_;
};

class Menu03_Equip01_Controller : public ControllerOf<Menu03_Equip01_View> {
  public:
    using ControllerOf::ControllerOf;

    void RecieveCommand(ECommand command, int param) override;
};

}  // namespace seirinki::XdGUI

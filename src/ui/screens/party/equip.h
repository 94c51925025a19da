#pragma once

#include <memory>
#include <vector>

#include "ui/framework/soft_button.h"
#include "ui/screens/parts/goods_panel.h"
#include "ui/screens/parts/goods_row.h"
#include "ui/screens/parts/stat_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// What a member of the party wears: weapon, armour, ring and ornament. The phase of the layer is
/// their place in the party; tabs with faces lead to the others.
class Menu03_Equip_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    int member = 0, slot = 0;
    std::vector<std::unique_ptr<GoodsRow>> slots;
    std::unique_ptr<UiSoftButton> best;

    void Initialize(const Mapper& screen) override;
    void SelectChar(int index);
    void SelectSlot(int index);
    void SetCursorActive(bool active);

  private:
    void fill(GoodsRow& row, int character);

    std::unique_ptr<UiCockpitStatus> stats_;
    std::unique_ptr<ItemInfo> info_;
};

class Menu03_Equip_Controller : public ControllerOf<Menu03_Equip_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override;
    void RecieveCommand(ECommand command, int param) override;

  private:
    enum class Phase { Init, Run, Exit };

    void press(int slot);
    void open_list();
    void ask_for_best();
    void wear_best(int choice);
    void back();

    Phase phase_ = Phase::Init;
};

/// Stands beside the list from which gear is chosen, and shows what the selected piece would
/// change. The phase of the layer is the slot.
class Menu03_Equip01_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    void Initialize(const Mapper& screen) override;
    /// `index` is a place in the bag, or what is worn now and would be taken off.
    void Preview(int item, int index);

  private:
    int slot_ = 0;
    UiCockpitStatus::Stats now_{};
    std::unique_ptr<UiCockpitStatus> stats_;
    std::vector<std::unique_ptr<UiCockpitRank>> ranks_;
};

class Menu03_Equip01_Controller : public ControllerOf<Menu03_Equip01_View> {
  public:
    using ControllerOf::ControllerOf;

    void Run() override { running_ = true; }
    void RecieveCommand(ECommand command, int param) override;

  private:
    int item_ = -1;
    bool running_ = false;
};

}  // namespace seirinki::XdGUI

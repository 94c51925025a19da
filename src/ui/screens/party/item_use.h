#pragma once

#include <memory>
#include <vector>

#include "ui/data/item_use.h"
#include "ui/framework/description.h"
#include "ui/screens/parts/member_row.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// Asks who shall get an item of the menu, or whether to use one that is for nobody. The item
/// stands in the array of its layer.
class Menu01_ItemUse_Stat_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    int item = -1;
    bool asks_whom = true;  ///< else it only asks whether
    bool for_all = false;
    int mode = 0;                      ///< 0 uses one, 1 all that help
    std::unique_ptr<MemberRow> party;  ///< when it asks whom
    std::vector<std::unique_ptr<ElementUseModeChangeTab>> modes;
    std::vector<std::unique_ptr<UiButton>> answers;  ///< no, yes

    void Initialize(const Mapper& screen) override;
    void Run();
    void UpdateCount();
    void SelectMode(int index);

  private:
    void make_modes(const Mapper& screen);
    void tell_item(const Mapper& screen);

    UiNumber count_;
};

class Menu01_ItemUse_Stat_Controller : public ControllerOf<Menu01_ItemUse_Stat_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override { view().Run(); }

  private:
    void focus();
    void press(int member);
    void use(int member);
    void tell(std::string message, bool then_close);
    void turn_to(int member);
};

}  // namespace seirinki::XdGUI

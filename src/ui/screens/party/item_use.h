#pragma once

#include <memory>
#include <vector>

#include "ui/data/item_use.h"
#include "ui/framework/description.h"
#include "ui/screens/parts/member_row.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// Asks which party member to use an item on or, if the item doesn't target a member, whether to
/// use it. `Opening::param` contains the item.
class Menu01_ItemUse_Stat_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    int item = -1;
    bool asks_whom = true;  ///< whether to ask for a member; otherwise only yes or no
    bool for_all = false;
    int mode = 0;                      ///< 0 = use one piece, 1 = use as many as have an effect
    std::unique_ptr<MemberRow> party;  ///< only set if `asks_whom` is true
    std::vector<std::unique_ptr<ElementUseModeChangeTab>> modes;
    std::vector<std::unique_ptr<UiButton>> answers;  ///< 0 = no, 1 = yes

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

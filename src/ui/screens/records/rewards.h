#pragma once

#include <memory>

#include "party/inventory_lists.h"
#include "ui/framework/description.h"
#include "ui/screens/activities/button_grid.h"

namespace seirinki::XdGUI {

/// Shows the items just received: side by side, or in a list if there are too many.
void open_rewards(GameLib& app);

/// The items just received, side by side, with a description of the selected one.
class UiRewardResult : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    void DestroyBegin() override;

  private:
    std::vector<rt::ui::Box*> make_cells();
    void show_details(const HaveItem& item);

    HaveItems items_;
    ButtonGrid cells_{*this};
    std::unique_ptr<ElementDescription> panel_;
};

}  // namespace seirinki::XdGUI

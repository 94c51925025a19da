#pragma once

#include <memory>

#include "party/lists.h"
#include "ui/framework/description.h"
#include "ui/screens/pastimes/button_grid.h"

namespace seirinki::XdGUI {

/// Shows what has just come: side by side, or in a list when it is too much for that.
void open_rewards(GameLib& app);

/// What has come, side by side, and what the selected thing is good for.
class UiRewardResult : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    void DestroyBegin() override;

  private:
    void tell(const HaveItem& thing);

    HaveItems things_;
    ButtonGrid cells_{*this};
    std::unique_ptr<ElementDescription> panel_;
};

}  // namespace seirinki::XdGUI

#pragma once

#include "ui/screens/activities/button_grid.h"

namespace seirinki::XdGUI {

/// The window in which the player buys the premium pass.
class Menu12_BtlPass01_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override { buttons_.take_focus(app, kButtons, kCancel); }
    void Run() override { buttons_.animate_cursor(); }

  private:
    void show_balance();
    void confirm_unlock();
    void buy_pass();

    enum Button : int { kUnlock, kCancel, kButtons };
    ButtonGrid buttons_{*this};
};

/// Shows that the pass has reached a new level. `ScreenRequest::phase` is the old level.
class Menu12_BtlPass_LvUp_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override { buttons_.animate_cursor(); }
    void DestroyBegin() override;

  private:
    ButtonGrid buttons_{*this};
};

}  // namespace seirinki::XdGUI

#pragma once

#include "ui/framework/menu_effect.h"
#include "ui/screens/activities/button_grid.h"

namespace seirinki::XdGUI {

/// The thaw room, in which frozen items thaw. The screen shows how many have thawed. It has buttons
/// for collecting them, and for using and buying tickets that skip hours of waiting.
class Menu06_Hatake_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    bool Back() override { return effect_.Skip(); }

  private:
    void give_first_tickets();
    void show_progress();
    void show_tickets();
    void thaw_items();
    void use_ticket();
    void buy_tickets();

    ButtonGrid buttons_{*this};
    UiSoftButton* ticket_button_ = nullptr;
    MenuEffect effect_{app};
};

}  // namespace seirinki::XdGUI

#pragma once

#include "ui/framework/menu_effect.h"
#include "ui/screens/pastimes/button_grid.h"

namespace seirinki::XdGUI {

/// The thaw room: how much has come out of the ice, and the button that hands it over.
class Menu06_Hatake_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    bool Back() override { return effect_.Skip(); }

  private:
    void show_time();
    void thaw();

    ButtonGrid button_{*this};
    MenuEffect effect_{app};
};

}  // namespace seirinki::XdGUI

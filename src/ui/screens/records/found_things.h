#pragma once

#include <array>
#include <memory>

#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// What a treasure box held. The event that opened it owns the words and the answers: this window
/// shows them, and goes when its message ends.
class Game02_tbox00_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Run() override;
    bool Back() override { return true; }

  private:
    void write_figures(int item);

    std::array<std::unique_ptr<UiButton>, 2> answers_;
};

}  // namespace seirinki::XdGUI

#pragma once

#include <memory>
#include <vector>

#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The screen after a defeat, with three hints and three choices. Each choice has to be confirmed.
class Btl03_GameOver_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    std::vector<std::unique_ptr<UiButton>> choices;

    void Initialize(const Mapper& screen) override;
};

class Btl03_GameOver_Controller : public ControllerOf<Btl03_GameOver_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override;
    void RecieveCommand(ECommand command, int param) override;

  private:
    void OnClickButton(int choice);
    void accept_choice();

    bool has_chosen_ = false;
};

}  // namespace seirinki::XdGUI

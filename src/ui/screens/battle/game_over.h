#pragma once

#include <memory>
#include <vector>

#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// After a defeat: three hints and three ways on. Each asks once more before it is taken.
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
    void take();

    bool taken_ = false;
};

}  // namespace seirinki::XdGUI

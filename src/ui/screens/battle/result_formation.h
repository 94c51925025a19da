#pragma once

#include <vector>

#include "runtime/ui/image.h"
#include "ui/framework/soft_button.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// Shows the formations that were learned in a battle, one after the other.
class Btl07_Result_Jinkei_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    void Initialize(const Mapper& screen) override;
    /// Handles a press that leads to the next formation.
    void SetData();

  private:
    void show_next_formation();
    void show_formation(int character, int formation);

    std::vector<Handle<rt::ui::Image>> cells_;
    std::size_t next_formation_ = 0;
    UiSoftButton next_button_{app};
};

class Btl07_Result_Jinkei_Controller : public ControllerOf<Btl07_Result_Jinkei_View> {
  public:
    using ControllerOf::ControllerOf;

    bool Back() override;
    void RecieveCommand(ECommand command, int param) override;
};

}  // namespace seirinki::XdGUI

#pragma once

#include <memory>
#include <vector>

#include "field/actors/virtual_pad.h"
#include "ui/framework/elements.h"
#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The direction pad in the part of the screen in which it may lie. Fingers put it where they
/// touch; keys that enter it move it until it is confirmed.
class PadArea : public UiElementsBaseMove {
  public:
    using UiElementsBaseMove::UiElementsBaseMove;

    /// Puts its upper left corner there, and as much inside the area as it has to be.
    void MoveTo(rt::Vec2 corner);
    void SetOpacity(int percent);
    void SetSelected(bool selected) override;
    void Run() { Cursor.Run(frame_++); }

  protected:
    void OtherInit() override;

  private:
    bool step(ESelectableDir dir);

    Handle<rt::ui::Box> pad_;
    rt::Vec2 corner_{0};
    int frame_ = 0;
};

/// Where the pad lies, and how faint it and the other buttons on the screen are.
class Menu00_Option02_Pad_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    bool Back() override;
    void DestroyBegin() override { key_pos_save(app); }

  private:
    void press(int button);
    void show();

    std::unique_ptr<PadArea> area_;
    std::vector<std::unique_ptr<UiButton>> buttons_;
};

}  // namespace seirinki::XdGUI

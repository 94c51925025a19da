#pragma once

#include <memory>
#include <vector>

#include "field/actors/virtual_pad.h"
#include "ui/framework/elements.h"
#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The area of the screen in which the on-screen direction pad can be placed. A touch moves the pad
/// to the finger. With keys, the player enters the area, moves the pad, and confirms.
class PadArea : public UiElementsBaseMove {
  public:
    using UiElementsBaseMove::UiElementsBaseMove;

    /// Moves the upper left corner of the pad to this position, or as close to it as the area
    /// allows.
    void MoveTo(rt::Vec2 corner);
    void SetOpacity(int percent);
    void SetSelected(bool selected) override;
    void Run() { Cursor.Run(frame_++); }

  protected:
    void OtherInit() override;

  private:
    void show_pad();
    void bind_arrow_keys();
    bool move_by_key(ESelectableDir dir);

    Handle<rt::ui::Box> pad_;
    rt::Vec2 corner_{0};
    int frame_ = 0;
};

/// The page for the position of the on-screen pad, and for the opacity of the pad and of the other
/// on-screen buttons.
class Menu00_Option02_Pad_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    bool Back() override;
    void DestroyBegin() override { key_pos_save(app); }

  private:
    void on_button_pressed(int button);
    void update_opacity();

    std::unique_ptr<PadArea> area_;
    std::vector<std::unique_ptr<UiButton>> buttons_;
};

}  // namespace seirinki::XdGUI

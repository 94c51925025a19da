#pragma once

#include <memory>
#include <vector>

#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The command menu of the acting party member: two groups of buttons that slide in from the sides.
/// Taps are passed to the battle, which decides whether the command is allowed. With keys, the
/// battle moves the cursor itself.
class Btl00_TOP_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    void Initialize(const Mapper& screen) override;
    /// Moves the buttons by one step. Returns true once all buttons are close enough to their
    /// places to be pressed.
    bool ButtonPositionMove();
    void GameSpeedImgChg(int speed);
    /// Shows or hides the cursor on a button. Does nothing if there is no button with this index.
    void SetButtonActive(int index, bool active);
    void SetNarabiGrayDown(bool gray);
    /// Shows in which battle row the acting member is, on the button that changes the row.
    void show_row(int row);
    /// Returns the button of a command, or null if this battle doesn't offer the command.
    UiButton* button_of(int command);
    void Run();

  private:
    struct Slide {
        Handle<rt::ui::Box> box;
        float start = 0, end = 0;
        int delay_frames = 0, frame = 0;
    };

    void add_button(const Mapper& screen, int command);
    void set_locked(int command, bool locked);
    void place_buttons(bool should_slide_in);

    std::vector<std::unique_ptr<UiButton>> buttons_;
    std::vector<Slide> slides_;
};

class Btl00_TOP_Controller : public ControllerOf<Btl00_TOP_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override;
    void RecieveCommand(ECommand command, int param) override;

  private:
    void update_cursor();

    bool buttons_arrived_ = false;
    int speed_ = 0, cursor_ = -1, row_ = -1;
};

}  // namespace seirinki::XdGUI

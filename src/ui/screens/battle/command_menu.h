#pragma once

#include <memory>
#include <vector>

#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// What a member of the party does: two groups of buttons that slide in from the sides. Taps go to
/// the battle, which says whether they are allowed; by keys the battle moves the cursor itself.
class Btl00_TOP_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    void Initialize(const Mapper& screen) override;
    /// A step of the slide; true once every button is near enough to be pressed.
    bool ButtonPositionMove();
    void GameSpeedImgChg(int speed);
    void SetButtonActive(int index, bool active);
    void SetNarabiGrayDown(bool gray);
    /// Says on the button that changes it in which row somebody stands.
    void tell_row(int row);
    /// None for a command that this battle doesn't offer.
    UiButton* button_of(int command);
    void Run();

  private:
    struct Slide {
        Handle<rt::ui::Box> box;
        float start = 0, rest = 0;
        int wait = 0, time = 0;
    };

    void add_button(const Mapper& screen, int command);
    void lock(int command, bool locked);
    void place_buttons(bool slides_in);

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
    void follow_cursor();

    bool arrived_ = false;
    int speed_ = 0, cursor_ = -1, row_ = -1;
};

}  // namespace seirinki::XdGUI

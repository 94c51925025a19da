#pragma once

#include "ui/framework/description.h"
#include "ui/screens/activities/button_grid.h"

namespace seirinki::XdGUI {

/// The arena メテオジム. The player chooses a trial by its trophy cup, and fights against three
/// teams there.
class Game01_Arena02_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override { start_button_.animate_cursor(); }
    bool Back() override;

  private:
    void select_trial(int level);
    void change_trial(int by);
    void confirm_trial();
    void choose_and_close(int level);

    int level_ = 0;
    std::vector<std::unique_ptr<UiTrophyCup>> cups_;
    std::unique_ptr<UiButtonImgOnly> left_, right_;
    ButtonGrid start_button_{*this};
};

}  // namespace seirinki::XdGUI

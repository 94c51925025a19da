/*
 * Declares the new game settings screen, whose option rows and start button share one numbering
 * and one cursor.
 */
#pragma once

#include <memory>
#include <vector>

#include "ui/framework/arrows.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The screen with the settings for a new game (`ui/data/start_options.h`).
class Title06_newgame00_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    bool Back() override;

  private:
    void select_button(int button);
    void on_button_pressed(int button);
    void start_game();
    void step_value(int row, int by);
    void show_description();

    std::vector<std::unique_ptr<UiButtonArrow>> rows_;
    std::unique_ptr<UiButton> start_;
    // Id of the selected button: an index into `rows_`, or `Start::Max()` for the start button.
    // `Initialize` sets it to the latter.
    int cursor_ = 0;
};

}  // namespace seirinki::XdGUI

#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The window that shows an item found in a treasure box. The text and the answers belong to the
/// event that opened the box: the window only shows them, and closes when the event's message ends.
class Game02_tbox00_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Run() override;
    bool Back() override { return true; }

  private:
    void show_gear_stats(int item);
    void centre_first_line(const std::string& text);
    void show_lines(const std::vector<std::string>& lines, int visible_characters);

    std::array<std::unique_ptr<UiButton>, 2> answers_;
};

}  // namespace seirinki::XdGUI

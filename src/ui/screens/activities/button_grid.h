#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "ui/framework/screen_base.h"
#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {

/// The buttons of a screen, row by row, for touch, keyboard and gamepad.
class ButtonGrid {
  public:
    explicit ButtonGrid(ControllerBase& screen) : screen_(screen) {}

    /// Called when a button is selected. If this function is set, the first tap on a button only
    /// selects it, and the next one presses it.
    std::function<void(int)> on_select;

    UiButtonExt& add(GameLib& app, const Mapper& mapper, std::string_view caption,
                     std::function<void()> action);
    /// Gives the buttons the focus. Don't call this before `Setup`. The focus starts on the button
    /// that was selected last, or on `first`.
    void take_focus(GameLib& app, int columns = 1, int first = -1);
    /// Makes the key Y press the first button, too. Don't call this before `Setup`.
    void bind_y_key(GameLib& app);
    /// Animates the cursor. Call once per frame.
    void animate_cursor();

    UiButtonExt& operator[](int button) { return *buttons_[button]; }
    int selected() const { return selected_; }

  private:
    void press(GameLib& app, int button);
    void select(int button);

    ControllerBase& screen_;
    std::vector<std::unique_ptr<UiButtonExt>> buttons_;
    std::vector<std::function<void()>> actions_;
    int selected_ = 0;
};

}  // namespace seirinki::XdGUI

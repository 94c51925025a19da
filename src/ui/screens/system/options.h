#pragma once

#include <memory>
#include <vector>

#include "ui/framework/select_list.h"
#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"
#include "ui/screens/system/option_row.h"

namespace seirinki::XdGUI {

/// The list of all options. A change is applied and stored immediately. With touch, the player
/// changes a value with its arrows or with a second tap on the row, and drags gauges. With keys,
/// the player first enters a row; then left and right change its value.
class Option00_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    void DestroyBegin() override;
    void WakeupEnd() override;
    bool Back() override;

  private:
    void fill_row(OptElements& element, int row);
    void add_buttons();
    void on_row_selected(int row);
    void on_row_confirmed(int row);
    void step_value(int row, int by);
    void set_value(int row, int value);
    void drag_gauge(int row, int value);
    bool on_direction_key(ESelectableDir dir);
    void update_arrows();
    void confirm_sound_reset();
    void confirm_return_to_title();
    void on_version_pressed();

    SelectList<OptElements> list_{*this, {.row = "option_BTN"}};
    std::vector<std::unique_ptr<UiButton>> buttons_;
    bool is_editing_ = false;  ///< whether keys change the value of the selected row
    /// Whether the row was entered with the confirm key. In that case, the back key only leaves the
    /// row.
    bool entered_by_key_ = false;
    /// Whether the version button shows details: the versions of the build and of the data.
    bool shows_build_ = false;
    /// The value that belongs to the point of the gauge where the finger touched it to select its
    /// row.
    int touch_start_value_ = 0;
    long drag_start_frame_ = 0;  ///< first frame in which the gauge follows the finger
};

}  // namespace seirinki::XdGUI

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
    void tell(int row);
    void decide(int row);
    void step(int row, int by);
    void store(int row, int value);
    void drag(int row, int value);
    bool key(ESelectableDir dir);
    void show_change();
    void ask_reset();
    void leave_for_title();
    void tap_version();

    SelectList<OptElements> list_{*this, {.row = "option_BTN"}};
    std::vector<std::unique_ptr<UiButton>> buttons_;
    bool entered_ = false;  ///< whether keys change the value of the selected row
    /// Whether the row was entered with the confirm key. In that case, the back key only leaves the
    /// row.
    bool confirmed_ = false;
    /// Whether the version button shows details: the versions of the build and of the data.
    bool build_ = false;
    /// The value that belongs to the point of the gauge where the finger touched it to select its
    /// row.
    int landed_on_ = 0;
    long pulls_from_ = 0;  ///< first frame in which the gauge follows the finger
};

}  // namespace seirinki::XdGUI

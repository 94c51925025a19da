#pragma once

#include <memory>
#include <vector>

#include "ui/framework/select_list.h"
#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"
#include "ui/screens/system/option_row.h"

namespace seirinki::XdGUI {

/// The list of all options. A change takes effect and is stored at once. By touch a value is
/// changed with its arrows or a second tap, and gauges are dragged. With keys a row is entered
/// first; then left and right change it.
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
    bool entered_ = false;  ///< keys change the selected row
    /// The row was entered by the confirm key, so back only leaves the row.
    bool confirmed_ = false;
    bool build_ = false;   ///< the version button shows the versions of the build and of the data
    int landed_on_ = 0;    ///< value of the gauge where a finger has touched and selected its row
    long pulls_from_ = 0;  ///< frame from which the gauge follows that finger
};

}  // namespace seirinki::XdGUI

#pragma once

#include <memory>
#include <vector>

#include "ui/framework/select_list.h"
#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"
#include "ui/screens/system/option_row.h"

namespace seirinki::XdGUI {

/// All options. A change acts and is stored at once. Fingers step a value by its arrows or a second
/// tap, and pull gauges; with keys a row is entered first, and left and right change it.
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
    bool entered_ = false;    ///< keys change the selected row
    bool confirmed_ = false;  ///< it was entered by the confirm key, and back leaves it first
    bool build_ = false;      ///< the version is shown with that of the data
    int landed_on_ = 0;       ///< value of that gauge under the finger that selected it
    long pulls_from_ = 0;     ///< frame from which a gauge follows the finger that selected it
};

}  // namespace seirinki::XdGUI

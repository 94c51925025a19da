#pragma once

#include <functional>

#include "runtime/ui/scroll.h"
#include "ui/screens/parts/value_row.h"

namespace seirinki::XdGUI {

/// A row of the options: a heading, a gauge, or a value with an arrow on each side.
class OptElements : public ValueRow {
  public:
    using ValueRow::ValueRow;

    /// Called when the gauge is touched or dragged. Afterwards, the row shows the actual value of
    /// the option.
    std::function<void(int row, int value)> on_drag;
    std::function<void()> on_release;

    void Show(int row);
    /// Updates the value that is shown.
    void Update();
    /// Shows or hides the arrows, which indicate that the value can be changed now.
    void SetEditable(bool editable);

  protected:
    void OtherInit() override;

  private:
    void drag(float fraction);

    Handle<rt::ui::Slider> slider_;
};

}  // namespace seirinki::XdGUI

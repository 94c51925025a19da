#pragma once

#include <functional>

#include "runtime/ui/scroll.h"
#include "ui/screens/parts/value_row.h"

namespace seirinki::XdGUI {

/// A row of the options: a heading, a gauge, or a value with an arrow on either side.
class OptElements : public ValueRow {
  public:
    using ValueRow::ValueRow;

    /// The gauge was touched. Afterwards it shows what the option is.
    std::function<void(int row, int value)> on_drag;
    std::function<void()> on_release;

    void Show(int row);
    /// Writes its value anew.
    void Update();
    /// Its arrows say that it can be changed now.
    void SetChanges(bool changes);

  protected:
    void OtherInit() override;

  private:
    void drag(float place);

    Handle<rt::ui::Slider> slider_;
};

}  // namespace seirinki::XdGUI

#pragma once

#include <functional>

#include "runtime/ui/scroll.h"
#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// A row of the options: a heading, a gauge, or a value with an arrow on either side.
class OptionRow : public UiElementsBaseList {
  public:
    using UiElementsBaseList::UiElementsBaseList;

    std::function<void(int row, int by)> on_step;  ///< an arrow was pressed
    /// The gauge was touched; false puts it back.
    std::function<bool(int row, int value)> on_drag;

    void Show(int row);
    /// Writes its value anew.
    void Update();
    /// The arrows, or the knob, say that it can be changed now.
    void SetChanges(bool changes);

  protected:
    void OtherInit() override;

  private:
    void drag(float place);

    Handle<rt::ui::Slider> slider_;
    Handle<rt::Object> arrows_[2], knob_;
};

}  // namespace seirinki::XdGUI

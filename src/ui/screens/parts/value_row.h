#pragma once

#include <functional>

#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// A row with an arrow on each side of its value.
class ValueRow : public UiElementsBaseList {
  public:
    using UiElementsBaseList::UiElementsBaseList;

    std::function<void(int row, int by)> on_step;  ///< called when an arrow is pressed

    void ShowArrows(bool shown);

  protected:
    void OtherInit() override;

  private:
    Handle<rt::Object> arrows_[2];
};

}  // namespace seirinki::XdGUI

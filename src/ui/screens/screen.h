#pragma once

#include "ui/framework/bases.h"

namespace seirinki::XdGUI {

/// A controller that knows the class of its view.
template <class View>
class ControllerOf : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

  protected:
    /// There from `Setup` on.
    View& view() const { return static_cast<View&>(*ControllerBase::view()); }
    bool has_view() const { return ControllerBase::view() != nullptr; }
};

}  // namespace seirinki::XdGUI

#pragma once

#include <memory>
#include <vector>

#include "ui/screens/battle/order_strip.h"

namespace seirinki::XdGUI {

/// Who acts next while a list hides the stage: everybody once, with what enemies plan hanging below
/// their faces. Faces slide when the order changes.
class UiActQueTbl : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    /// Follows the order of turns; in every frame in which it is seen.
    void Sort();
    /// It comes in from above when it is shown again.
    void hide();

  protected:
    void OtherInit() override;

  private:
    struct Plate : UiQueIcon {
        using UiQueIcon::UiQueIcon;
        bool shown = false;
    };

    std::vector<std::unique_ptr<Plate>> plates_;  ///< by battler
    rt::Vec2 first_{0};                           ///< where the next one to act stands
};

}  // namespace seirinki::XdGUI

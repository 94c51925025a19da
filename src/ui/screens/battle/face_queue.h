#pragma once

#include <memory>
#include <vector>

#include "ui/screens/battle/order_strip.h"

namespace seirinki::XdGUI {

/// The order of turns while a list hides the battlefield. It shows the face of each battler once,
/// and what enemies plan below their faces. Faces slide when the order changes.
class UiActQueTbl : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    /// Updates the faces to the order of turns. Call it in every frame in which they are shown.
    void Sort();
    /// Hides the faces. They come in from above when they are shown again.
    void hide();

  protected:
    void OtherInit() override;

  private:
    struct Plate : UiQueIcon {
        using UiQueIcon::UiQueIcon;
        bool shown = false;
    };

    std::vector<std::unique_ptr<Plate>> plates_;  ///< by battler
    rt::Vec2 first_{0};                           ///< place of the next battler to act
};

}  // namespace seirinki::XdGUI

#pragma once

#include <memory>
#include <vector>

#include "ui/screens/battle/order_strip.h"

namespace seirinki::XdGUI {

/// The turn order that is shown beside the title of the list of items or of formations. It shows
/// the face of each battler once, with the planned actions of enemies below their faces. Faces
/// slide when the order changes.
class UiActQueTbl : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    /// Updates the faces to the current turn order. Call once per frame while they are shown.
    void Sort();
    /// Hides the faces. They slide in from above when they are shown again.
    void hide();

  protected:
    void OtherInit() override;

  private:
    struct Plate : UiQueIcon {
        using UiQueIcon::UiQueIcon;
        bool is_visible = false;
    };

    std::vector<std::unique_ptr<Plate>> plates_;  ///< indexed by battler
    rt::Vec2 first_position_{0};                  ///< position of the next battler to act
};

}  // namespace seirinki::XdGUI

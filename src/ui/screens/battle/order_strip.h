#pragma once

#include <array>
#include <memory>
#include <vector>

#include "battle/view/intent_icons.h"
#include "ui/data/turn_order.h"
#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// A battler's face in its frame, with a cursor.
struct UiQueIcon : UiElementsBase {
    using UiElementsBase::UiElementsBase;

    void SetChara(int character, int enemy_icon);
    /// Shows the planned action of an enemy below its face. Shows nothing for other battlers and
    /// for -1.
    void show_planned_action(int battler);

  private:
    int frame_image_ = -1, enemy_icon_ = -1;
    Intent plan_{};
};

/// The turn order, as a row of small faces. The face of the acting battler is slightly lower than
/// the others, and lines lead from it to the targets. While the player chooses a skill, the next
/// turn of each enemy also shows its planned action.
class UiAlphaActQueTbl : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    void SetQueData(const std::vector<CharQueData>& entries);
    void SetTargetData(const std::vector<int>& positions);
    /// Makes the cursors of the targets blink.
    void Run(int timer);

  protected:
    void OtherInit() override;

  private:
    struct Icon : UiQueIcon {
        using UiQueIcon::UiQueIcon;
        rt::Vec2 base_position{0};
        bool is_target = false;

        void SetPosition(float offset, bool is_acting);
    };

    std::vector<std::unique_ptr<Icon>> icons_;
    std::array<Handle<rt::ui::Image>, 4> arrows_;
};

}  // namespace seirinki::XdGUI

#pragma once

#include <array>
#include <memory>
#include <vector>

#include "battle/view/intents.h"
#include "ui/data/turn_order.h"
#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// A battler's face in its frame, with a cursor.
struct UiQueIcon : UiElementsBase {
    using UiElementsBase::UiElementsBase;

    void SetChara(int character, int enemy_icon);
    /// What an enemy plans hangs below its face; nothing for others, and -1.
    void SetPlan(int battler);

  private:
    int frame_ = -1, enemy_ = -1;
    Intent plan_{};
};

/// Who acts next: a row of small pictures. Whoever acts now stands a little lower, and lines lead
/// from there to those who are aimed at. While a list of skills hides the stage, the next turn of
/// each enemy says what it plans.
class UiAlphaActQueTbl : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    void SetQueData(const std::vector<CharQueData>& entries);
    void SetTargetData(const std::vector<int>& places);
    /// Lets the cursors of targets blink.
    void Run(int timer);

  protected:
    void OtherInit() override;

  private:
    struct Icon : UiQueIcon {
        using UiQueIcon::UiQueIcon;
        rt::Vec2 rest{0};
        bool is_target = false;

        void SetPosition(float places, bool acting);
    };

    std::vector<std::unique_ptr<Icon>> icons_;
    std::array<Handle<rt::ui::Image>, 4> arrows_;
};

}  // namespace seirinki::XdGUI

#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/framework/focus_links.h"
#include "ui/screens/parts/member_panel.h"

namespace seirinki::XdGUI {

/// The panels of the party members inside a screen. The screen's template has to include the block
/// `member_row`, or contain elements with the same names as those in the block.
class MemberRow {
  public:
    MemberRow(GameLib& app, const Mapper& screen,
              UiCockpit::DrawMode mode = UiCockpit::DrawMode::points);

    std::vector<std::unique_ptr<UiCockpit>> members;

    void SetOnPress(const std::function<void(int)>& action);
    int selected() const { return selected_; }
    /// Marks the panel of a member as selected, or all panels if `targets_all` is true.
    void Select(int member, bool targets_all = false);
    /// Returns the panels between which the keys move the cursor. With `targets_all` there is
    /// nothing to choose, so only the first panel is returned, and all panels stay marked.
    InputFocus::Widgets Choices(bool targets_all) const;
    /// Returns the member `step` places after the current one, and wraps around at the ends.
    int Next(int step) const;
    /// Makes the keys L and R call `show` with the previous and the next member.
    void BindSwitchKeys(int layer, const std::function<void(int)>& show);
    /// Updates the points and stats on the panels.
    void Update();
    /// Draws a sparkle over every member who was healed.
    void PlayHealingEffect();
    void Run();

  private:
    GameLib& app;
    UiCockpit::DrawMode draw_mode_;
    int selected_ = 0;
};

}  // namespace seirinki::XdGUI

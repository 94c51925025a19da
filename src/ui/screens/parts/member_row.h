#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/framework/focus_links.h"
#include "ui/screens/parts/cockpit.h"

namespace seirinki::XdGUI {

/// The party's panels inside a screen: its templates include the block `member_row` or have the
/// same names.
class MemberRow {
  public:
    MemberRow(GameLib& app, const Mapper& screen,
              UiCockpit::Shows shows = UiCockpit::Shows::points);

    std::vector<std::unique_ptr<UiCockpit>> members;

    void SetOnPress(const std::function<void(int)>& action);
    int selected() const { return selected_; }
    /// Lights somebody, or everybody.
    void Select(int member, bool everybody = false);
    /// Between whom keys choose. What is for everybody leaves nobody to choose: all stay marked.
    InputFocus::Widgets Choices(bool everybody) const;
    /// The place `step` further on; the ends are joined.
    int Next(int step) const;
    /// L and R lead to the neighbours.
    void TurnByKeys(int layer, const std::function<void(int)>& show);
    /// Shows points and stats as they are now.
    void Update();
    /// A sparkle over everybody who was healed.
    void Sparkle();
    void Run();

  private:
    GameLib& app;
    UiCockpit::Shows shows_;
    int selected_ = 0;
};

}  // namespace seirinki::XdGUI

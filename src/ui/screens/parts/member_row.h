#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/screens/parts/cockpit.h"

namespace seirinki::XdGUI {

/// The party's panels inside a screen, from the block `member_row`.
class MemberRow {
  public:
    MemberRow(GameLib& app, const Mapper& screen);

    std::vector<std::unique_ptr<UiCockpit>> members;

    void SetOnPress(const std::function<void(int)>& action);
    int selected() const { return selected_; }
    /// Lights somebody, or everybody.
    void Select(int member, bool everybody = false);
    /// The place `step` further on; the ends are joined.
    int Next(int step) const;
    /// L and R lead to the neighbours.
    void TurnByKeys(int layer, const std::function<void(int)>& show);
    /// Shows the points as they are now.
    void Update();
    /// A sparkle over everybody who was healed.
    void Sparkle();
    void Run();

  private:
    GameLib& app;
    int selected_ = 0;
};

}  // namespace seirinki::XdGUI

#pragma once

#include "features/lure.h"
#include "ui/screens/pastimes/button_grid.h"

namespace seirinki::XdGUI {

/// The screen of a magic statue. The player sets how many monsters come, or calls some to fight at
/// once.
class Game01_Call_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;

  private:
    void choose(int level);
    void show_level();
    void ask(Lured who);

    /// Returns the button that calls monsters. It stands behind the buttons of the levels, and the
    /// one for rare monsters follows it.
    int call() const { return static_cast<int>(levels_.size()); }

    std::vector<int> levels_;
    int under_cursor_ = 0;
    bool news_ = false;  ///< all levels have just become available
    ButtonGrid buttons_{*this};
};

}  // namespace seirinki::XdGUI

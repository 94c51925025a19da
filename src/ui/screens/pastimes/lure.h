#pragma once

#include "features/lure.h"
#include "ui/screens/pastimes/button_grid.h"

namespace seirinki::XdGUI {

/// The screen of a magic statue. The player sets how many monsters appear, or calls some to fight
/// immediately.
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

    /// Returns the index of the button that calls monsters. It comes after the buttons of the
    /// levels and is followed by the button that calls rare monsters.
    int call() const { return static_cast<int>(levels_.size()); }

    std::vector<int> levels_;
    int under_cursor_ = 0;
    bool news_ = false;  ///< whether all encounter rates have just become available
    ButtonGrid buttons_{*this};
};

}  // namespace seirinki::XdGUI

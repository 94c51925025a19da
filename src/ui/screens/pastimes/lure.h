#pragma once

#include "features/lure.h"
#include "ui/screens/pastimes/button_grid.h"

namespace seirinki::XdGUI {

/// A magic statue: how many monsters come, and a call that brings them at once.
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

    /// The button behind those of levels; the one for rare monsters follows.
    int call() const { return static_cast<int>(levels_.size()); }

    std::vector<int> levels_;
    int under_cursor_ = 0;
    bool news_ = false;  ///< all levels have just become free
    ButtonGrid buttons_{*this};
};

}  // namespace seirinki::XdGUI

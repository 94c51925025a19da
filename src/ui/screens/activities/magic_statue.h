#pragma once

#include "activities/magic_statue.h"
#include "ui/screens/activities/button_grid.h"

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
    void set_level(int level);
    void show_level();
    void confirm_battle(LureKind kind);

    // `buttons_` contains the encounter rates, and then the two buttons that call monsters.
    int rate_count() const { return static_cast<int>(levels_.size()); }
    int nearby_call_button() const { return rate_count(); }
    int rare_call_button() const { return rate_count() + 1; }

    std::vector<int> levels_;
    int cursor_button_ = 0;
    bool has_new_rates_ = false;  ///< whether all encounter rates have just become available
    ButtonGrid buttons_{*this};
};

}  // namespace seirinki::XdGUI

#pragma once

#include <memory>

#include "ui/screens/parts/member_row.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// Asks which party member to heal with a skill. The skill can be used again as long as its user
/// has enough points. `ScreenRequest::param` contains the skill and its user.
class Menu02_skillUse_Heal_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override { members_->Run(); }

  private:
    void heal(int target);

    int skill_ = 0, user_ = 0;
    std::unique_ptr<MemberRow> members_;
};

}  // namespace seirinki::XdGUI

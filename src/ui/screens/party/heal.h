#pragma once

#include <memory>

#include "ui/screens/parts/member_row.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// Whom a healing skill shall heal, as often as its user can pay. Skill and user stand in the array
/// of the layer.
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

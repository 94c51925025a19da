/*
 * Shows the page that heals party members with one skill. Initialize takes the skill and its user
 * from the layer, fills the panel and builds the member row. Setup then connects that row to the
 * keys, so it has to run afterwards. A press on a member goes to heal, which either shows why the
 * skill was refused or plays the effect and refreshes the row.
 */
#include "ui/screens/party/heal.h"

#include "party/descriptions.h"
#include "party/skills.h"
#include "ui/data/skill_use.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

void Menu02_skillUse_Heal_Controller::Initialize() {
    // With any other number of values both numbers keep their default of 0.
    if (const auto& param = Bridge::GetParamArray(app, Layer); param.size() == 2) {
        skill_ = param[0];
        user_ = param[1];
    }
    Driver::SetRectTransformWindow(app, *screen().object("Shadow"));  // covers the whole screen
    const Mapper panel = screen().child("item_dareni_waku");
    panel.get<rt::ui::Text>("category1/TEXT1")->text = GetSkillName(skill_);
    const Description lines = GetSkillDescription(app, skill_);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        // The text objects count from 1, so lines[0] goes to TEXT1.
        panel.get<rt::ui::Text>("category2/TEXT" + std::to_string(i + 1))->text = lines[i];
    }
    members_ = std::make_unique<MemberRow>(app, screen());
    members_->Select(0, ChkAllRangeSkill(skill_));
    members_->SetOnPress([this](int member) { heal(member); });
}

void Menu02_skillUse_Heal_Controller::Setup() {
    const bool heals_all = ChkAllRangeSkill(skill_);
    const auto members = members_->Choices(heals_all);
    InputFocus::SetFocusAdd(app, Layer, members,
                            [this, heals_all](int member) { members_->Select(member, heals_all); });
    InputFocus::ButtonKeyConnectLR(members);
    InputFocus::FocusSet(app, members.front(), Driver::state(app).KeyInputFlag);
    // A skill that heals the whole party leaves no single member to switch to.
    if (heals_all) return;
    // The list is captured by value because the keys use it after Setup has returned.
    members_->BindSwitchKeys(
        Layer, [this, members](int member) { InputFocus::FocusSet(app, members[member]); });
}

void Menu02_skillUse_Heal_Controller::heal(int target) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    members_->Select(target, ChkAllRangeSkill(skill_));
    // An empty string means that the skill was used.
    const std::string refusal = menuUseHealSkill(app, skill_, user_, target);
    if (!refusal.empty()) {
        return show_message(refusal);
    }
    members_->PlayHealingEffect();
    members_->Update();
}

namespace {

const Screen<Menu02_skillUse_Heal_Controller> kMenu02skillUseHeal{"Menu02_skillUse_Heal"};

}  // namespace

}  // namespace seirinki::XdGUI

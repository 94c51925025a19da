#include "ui/screens/party/skills.h"

#include <algorithm>
#include <string>

#include "messages/party.h"
#include "party/descriptions.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/game_lib.h"
#include "ui/data/char_info.h"
#include "ui/data/help_charts.h"
#include "ui/data/skill_use.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/driver.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"
#include "ui/screens/parts/skill_row.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kTabFontSize = 16;

/// Returns all skills of a list, whether the character has learned them or not.
std::vector<int> skills_of_list(const GameLib& app, int character, int list) {
    constexpr bool kOnlyUsable = false;
    return GetHaveSkillList(app, character, list, kOnlyUsable);
}

}  // namespace

void Menu02_skill_Tab_View::Initialize(const Mapper& screen) {
    TabName.assign(kSkillTabs.begin(), kSkillTabs.end());
    FontSize = kTabFontSize;
    Menu_ComTab_View::Initialize(screen);
}

void Menu02_skill_Controller::Initialize() {
    const bool is_break_list = list_index_ == kBreakSkillList;
    UtilityUI::SetTitleText(screen(), is_break_list ? "SPスキル" : "エナジ技");
    screen().get<rt::ui::Text>("heads/cost")->text = is_break_list ? "消費ＳＰ" : "消費ＥＰ";
    screen().object("member_row")->set_active(true);
    screen().object("cockpit_rank")->set_active(true);
    ranks_ = make_ranks(app, screen(), "rank/parameter", character_);
    panel_ = std::make_unique<ElementDescription>(screen().child("item_waku_base"),
                                                  ElementDescription::Size::mini);
    members_ = std::make_unique<MemberRow>(app, screen());
    members_->SetOnPress([this](int member) {
        if (member == members_->selected()) return;
        Bridge::Sound::PlaySe(app, ESound::Select);
        show_member(member);
    });
    rows_.on_select = [this](int row) { show_details(row); };
    rows_.on_confirm = [this](int row) { on_skill_chosen(skills_[row]); };
    show_member(requested_index());
}

void Menu02_skill_Controller::Setup() {
    label_tabs();
    rows_.take_focus();
    members_->BindSwitchKeys(Layer, [this](int member) {
        Bridge::Sound::PlaySe(app, ESound::Select);
        show_member(member);
    });
}

void Menu02_skill_Controller::Run() {
    members_->Run();
    show_help_charts();
}

/// Shows the help charts for everything on this page that is new to the player, one after the
/// other.
void Menu02_skill_Controller::show_help_charts() {
    using namespace Info::Chart;
    const auto is_learned = [this](int skill) { return IsSkillMaster(app, character_, skill); };
    if (std::ranges::any_of(skills_, is_learned) && ChartDrawChk(app, Layer, CHART_BTMG)) return;
    if (list_index_ == kBreakSkillList) ChartDrawChk(app, Layer, CHART_BREAK);
}

/// Updates the page, because a member may have been healed on the page that was just closed.
void Menu02_skill_Controller::WakeupEnd() {
    members_->Update();
    rows_.refresh();
}

void Menu02_skill_Controller::TabSelected(int index) {
    rows_.save_position(Tab::Int2TabType(app, list_index_));
    list_index_ = index;
    const auto [first, selected] = Tab::GetStoredInfo(app, Tab::Int2TabType(app, list_index_));
    show_list(selected, first);
}

void Menu02_skill_Controller::show_member(int member) {
    members_->Select(member);
    character_ = GetCharaID(app, member);
    app.show_chr = static_cast<std::int8_t>(character_);  // other pages then show this member, too
    list_index_ = list_for_member();
    label_tabs();
    for (std::size_t i = 0; i < ranks_.size(); ++i) {
        ranks_[i]->SetRank(character_, static_cast<int>(i));
    }
    Tab::InitStoredInfoAll(app);  // the stored scroll positions are those of the previous member
    show_list();
}

/// Returns the tab to show for the selected member. The tab stays the same when the player switches
/// to another member. If that member has learned nothing in it, returns the tab of the member's own
/// element or, if that one is empty as well, the first tab with a learned skill.
int Menu02_skill_Controller::list_for_member() const {
    const auto has_learned_skill = [this](int list) {
        return std::ranges::any_of(skills_of_list(app, character_, list), [this](int skill) {
            return IsSkillMaster(app, character_, skill);
        });
    };
    if (list_index_ == kBreakSkillList || has_learned_skill(list_index_)) return list_index_;
    const int own_element = GetCharaTopZokuIdx(app, character_);
    if (has_learned_skill(own_element)) return own_element;
    for (int list = 0; list < std::ssize(kSkillTabs); ++list) {
        if (has_learned_skill(list)) return list;
    }
    return own_element;
}

/// Writes the number of learned skills on each tab, and selects the tab of the shown list.
void Menu02_skill_Controller::label_tabs() {
    const Driver::LayerInfo* info = Driver::layer(app, tab_layer(Layer));
    auto* tab_bar = info ? dynamic_cast<Menu02_skill_Tab_View*>(info->View.get()) : nullptr;
    if (!tab_bar) return;
    for (const auto& tab : tab_bar->TabList) {
        const std::vector<int> skills = skills_of_list(app, character_, tab->Id);
        const auto learned = std::ranges::count_if(
            skills, [&](int skill) { return IsSkillMaster(app, character_, skill); });
        tab->SetText(std::string(kSkillTabs[tab->Id]) + " " + std::to_string(learned) + "/" +
                     std::to_string(skills.size()));
    }
    Bridge::SendCommand(app, ECommand::TabSelect, tab_layer(Layer), list_index_);
}

void Menu02_skill_Controller::show_list(int selected, int first_row) {
    skills_ = skills_of_list(app, character_, list_index_);
    rows_.show(
        static_cast<int>(skills_.size()),
        [this](ItemListRow& row, int i) { fill_row(row, skills_[i]); }, selected, first_row);
}

void Menu02_skill_Controller::fill_row(ItemListRow& row, int skill) {
    const bool is_learned = IsSkillMaster(app, character_, skill);
    fill_skill_row(app, row, skill, members_->selected());
    row.GetObj("figures")->set_active(is_learned);
    if (!is_learned) {
        row.GetObj("reached")->set_active(false);
        row.SetName(GetSkillLockText(skill));
    }
    const bool is_usable = is_learned && ChkHealSkill(skill) &&
                           meets_skill_requirements(app, character_, skill) &&
                           ChkHealSkillMP(app, skill, character_);
    row.SetGrayDown(!is_usable);
}

void Menu02_skill_Controller::show_details(int row) {
    const int skill = skills_[row];
    const bool is_break_list = list_index_ == kBreakSkillList;
    if (!IsSkillMaster(app, character_, skill)) {
        panel_->SetHyoudai(is_break_list ? GetSPSkillLevelTextChr(skill, character_)
                                         : GetSkillLockText(skill));
        panel_->SetFlavoer({});
        return panel_->SetDescription({"？？？？？？？？？？"});
    }
    const Description lines = GetSkillDescription(app, skill);
    panel_->SetHyoudai(skill_heading(app, skill, character_));
    panel_->SetDescription({lines.begin(), lines.end()});
    const Description flavour = GetSkillFlaver(app, skill);
    panel_->SetFlavoer({flavour.begin(), flavour.end()});
}

void Menu02_skill_Controller::on_skill_chosen(int skill) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    const std::string_view refusal = refusal_reason(skill);
    if (!refusal.empty()) return show_message(std::string(refusal));
    open_page_with(app, Page::heal, {skill, character_});
}

/// Returns why a skill can't be used from the menu; empty if it can be used.
std::string_view Menu02_skill_Controller::refusal_reason(int skill) const {
    if (!IsSkillMaster(app, character_, skill)) {
        return list_index_ == kBreakSkillList ? message::break_skill_unknown
                                              : message::skill_unknown;
    }
    const bool is_healing_skill = ChkHealSkill(skill);
    if (is_healing_skill && meets_skill_requirements(app, character_, skill)) {
        return ChkHealSkillMP(app, skill, character_) ? "" : insufficient_points_text(skill);
    }
    if (IsPassiveSkill(skill)) return message::works_by_itself;
    return is_healing_skill ? message::needs_its_accessory : message::skill_not_from_the_menu;
}

namespace {

const Screen<Menu02_skill_Controller> kMenu02skill{"Menu02_skill"};
const Screen<BreakSkills> kBreakSkills{"BreakSkills"};
const Screen<Menu02_skill_Tab_View, Menu_ComTab_Controller> kMenu02skillTab{"Menu02_skill_Tab"};
const Screen<BreakSkills_Tab_View, Menu_ComTab_Controller> kBreakSkillsTab{"BreakSkills_Tab"};

}  // namespace

}  // namespace seirinki::XdGUI

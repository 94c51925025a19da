#include "ui/screens/battle/skills.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/actions/skill_use.h"
#include "battle/flow/battlers.h"
#include "battle/flow/order_preview.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/texts.h"
#include "say/battle.h"
#include "state/game_lib.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/screens/parts/skill_row.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kBreakTab = 6;  ///< `SkillPhase::type` for the character's own skills
// Index of the list with the character's own skills. Lists 0 to 6 contain the skills of the six
// elements and the compound skills.
constexpr int kOwnSkills = 7;

std::vector<int> skills_of(const GameLib& app, int character, int list) {
    return GetHaveSkillList(app, character, list, true);
}

std::vector<int> filled_lists(const GameLib& app, int character) {
    std::vector<int> lists;
    for (int list = 0; list < kOwnSkills; ++list) {
        if (!skills_of(app, character, list).empty()) lists.push_back(list);
    }
    return lists;
}

/// Returns whether the acting party member can use a skill now and, if not, the reason.
std::pair<bool, std::string_view> can_use_skill(GameLib& app, int skill) {
    const bool can = IsBtlSelectSkillUse(app, skill);
    return {can, take_refusal(app)};
}

}  // namespace

void BattleSkills::Initialize() {
    const SkillPhase phase = DecomposeSkillPhase(Bridge::GetPhase(app, Layer));
    const bool own = phase.type == kBreakTab;
    character_ = phase.charId;
    lists_ = own ? std::vector{kOwnSkills} : filled_lists(app, character_);
    // The turn order is shown in place of the title.
    screen().object("title")->set_active(false);
    screen().get<rt::ui::Text>("heads/cost")->text = own ? "消費ＳＰ" : "消費ＥＰ";
    Layout::SetDarkBack(app, *screen().root());
    panel_ = std::make_unique<ElementDescription>(screen().child("item_waku_base"),
                                                  ElementDescription::Size::mini);
    list_.opens_unmarked = true;
    list_.empty_text = "スキルを習得することで";
    list_.how_to_fill = own ? say::break_skills_come_by_use : say::skills_come_by_rank;
    last_used_ = phase.skillId;
    const auto known = std::ranges::find_if(lists_, [this](int list) {
        return std::ranges::count(skills_of(app, character_, list), last_used_) > 0;
    });
    remembered_ = known != lists_.end();
    tab_ = remembered_ ? static_cast<int>(known - lists_.begin()) : 0;
    show_tab();
}

/// Shows the skills of the tab. The cursor starts on the skill that was used last.
void BattleSkills::show_tab() {
    const std::vector<int> skills = things();
    const auto last = std::ranges::find(skills, last_used_);
    show(last == skills.end() ? 0 : static_cast<int>(last - skills.begin()));
}

void BattleSkills::Setup() {
    Bridge::SendCommand(app, ECommand::TabSelect, Layer + 1, tab_);
    ListScreen::Setup();
    if (remembered_) InputFocus::SetTabSelectMode(app, Layer, false);
}

std::vector<int> BattleSkills::things() const {
    const auto place = static_cast<std::size_t>(tab_);
    return place < lists_.size() ? skills_of(app, character_, lists_[place]) : std::vector<int>{};
}

void BattleSkills::write(GoodsRow& row, const int& skill) {
    write_skill(app, row, skill, acting_battler(app));
    row.SetGrayDown(!can_use_skill(app, skill).first);
}

void BattleSkills::tell(const int* skill) {
    panel_->DescriptionEmptyActive(!skill);
    if (!skill) {
        panel_->SetHyoudai({});
        panel_->SetFlavoer({});
        panel_->SetEmptyText(list_.count() > 0 ? say::press_once_and_again
                                               : say::shown_once_learned);
        return BtlActWaitTest(app, -1);
    }
    const Description lines = GetSkillDescription(app, *skill);
    panel_->SetHyoudai(skill_heading(app, *skill, character_));
    panel_->SetDescription({lines.begin(), lines.end()});
    const Description flavour = GetSkillFlaver(app, *skill);
    panel_->SetFlavoer({flavour.begin(), flavour.end()});
    BtlActWaitTest(app, can_use_skill(app, *skill).first ? *skill : -1);
}

void BattleSkills::chosen(const int& skill) {
    const auto [can, reason] = can_use_skill(app, skill);
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (can) {
        app.SelSkillItemNum = skill;
        return;
    }
    say(std::string(reason));
}

void BattleSkills::TabSelected(int index) {
    tab_ = index;
    show_tab();
    list_.take_focus();
}

void Btl_SkillTab_View::Initialize(const Mapper& screen) {
    const int character = GetCharaID(app, acting_battler(app));
    for (const int list : filled_lists(app, character)) {
        TabName.push_back(kSkillTabs[list]);
    }
    Menu_ComTab_View::Initialize(screen);
}

namespace {

const Screen<BattleSkills> kBtlSkill{"Btl_Skill"};
const Screen<Btl_SkillTab_View, Menu_ComTab_Controller> kBtlSkillTab{"Btl_SkillTab"};

}  // namespace

}  // namespace seirinki::XdGUI

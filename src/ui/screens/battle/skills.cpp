/*
 * Lets a party member choose a skill in battle, from tabs of ordinary skills or from the single
 * list of break skills. The phase gives the character and the last used skill, from which
 * Initialize picks the first tab and row. Moving the cursor updates the description and the
 * turn-order preview; a choice is checked again and then handed over in SelSkillItemNum. A tab is
 * a position among the lists that aren't empty, so the tab bar has to build the same sequence.
 */
#include "ui/screens/battle/skills.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/actions/skill_use.h"
#include "battle/flow/battlers.h"
#include "battle/flow/order_preview.h"
#include "messages/battle.h"
#include "party/descriptions.h"
#include "party/roster.h"
#include "party/skills.h"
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

std::vector<int> available_skills(const GameLib& app, int character, int list) {
    constexpr bool kOnlyUsable = true;
    return GetHaveSkillList(app, character, list, kOnlyUsable);
}

std::vector<int> non_empty_lists(const GameLib& app, int character) {
    std::vector<int> lists;
    // Stops before the list of break skills. The result holds list numbers, which can differ from
    // tab positions: if only lists 0 and 2 have skills, tab 1 shows list 2.
    for (int list = 0; list < kBreakSkillList; ++list) {
        if (!available_skills(app, character, list).empty()) lists.push_back(list);
    }
    return lists;
}

/// Returns whether the acting party member can use a skill now and, if not, the reason.
std::pair<bool, std::string_view> can_use_skill(GameLib& app, int skill) {
    const bool is_usable = IsBtlSelectSkillUse(app, skill);
    // Taken right after the check, even if the caller ignores it, so that the reason belongs to
    // this skill.
    return {is_usable, take_refusal_message(app)};
}

}  // namespace

void BattleSkills::Initialize() {
    const SkillPhase phase = DecomposeSkillPhase(Bridge::GetPhase(app, Layer));
    const bool is_break_list = phase.type == SkillPhase::break_skills;
    character_ = phase.charId;
    lists_ = is_break_list ? std::vector{kBreakSkillList} : non_empty_lists(app, character_);
    // The turn order is shown in place of the title.
    screen().object("title")->set_active(false);
    screen().get<rt::ui::Text>("heads/cost")->text = is_break_list ? "消費ＳＰ" : "消費ＥＰ";
    Layout::SetDarkBack(app, *screen().root());
    panel_ = std::make_unique<ElementDescription>(screen().child("item_waku_base"),
                                                  ElementDescription::Size::mini);
    list_.starts_without_highlight = true;
    list_.empty_text = "スキルを習得することで";
    list_.empty_hint =
        is_break_list ? message::break_skills_come_by_use : message::skills_come_by_rank;
    last_used_skill_ = phase.skillId;
    const auto last_used_list = std::ranges::find_if(lists_, [this](int list) {
        return std::ranges::count(available_skills(app, character_, list), last_used_skill_) > 0;
    });
    // If no list holds the last used skill, or there are no lists at all, the first tab opens.
    starts_on_skill_ = last_used_list != lists_.end();
    tab_ = starts_on_skill_ ? static_cast<int>(last_used_list - lists_.begin()) : 0;
    show_tab();
}

/// Shows the skills of the tab. The cursor starts on the skill that was used last.
void BattleSkills::show_tab() {
    const std::vector<int> skills = entries();
    const auto last_used_row = std::ranges::find(skills, last_used_skill_);
    show_list(last_used_row == skills.end() ? 0 : static_cast<int>(last_used_row - skills.begin()));
}

void BattleSkills::Setup() {
    constexpr bool kTabsHaveFocus = false;
    Bridge::SendCommand(app, ECommand::TabSelect, tab_layer(Layer), tab_);
    ListScreen::Setup();
    // Comes after the base setup, and only if the cursor starts on the last used skill: the list
    // then has the focus instead of the tabs.
    if (starts_on_skill_) InputFocus::SetTabSelectMode(app, Layer, kTabsHaveFocus);
}

std::vector<int> BattleSkills::entries() const {
    const auto index = static_cast<std::size_t>(tab_);
    // Without available skills, lists_ is empty and even tab 0 is out of range, so the check
    // returns an empty list.
    return index < lists_.size() ? available_skills(app, character_, lists_[index])
                                 : std::vector<int>{};
}

void BattleSkills::fill_row(ItemListRow& row, const int& skill) {
    fill_skill_row(app, row, skill, acting_battler(app));
    // Only marks the row; on_chosen repeats the check and shows the reason for a refusal.
    row.SetGrayDown(!can_use_skill(app, skill).first);
}

void BattleSkills::show_details(const int* skill) {
    constexpr int kNoSkill = -1;  // for `BtlActWaitTest`: shows the turn order without a preview
    panel_->DescriptionEmptyActive(!skill);
    if (!skill) {
        panel_->SetHyoudai({});
        panel_->SetFlavoer({});
        panel_->SetEmptyText(list_.count() > 0 ? message::press_once_and_again
                                               : message::shown_once_learned);
        return BtlActWaitTest(app, kNoSkill);
    }
    const Description lines = GetSkillDescription(app, *skill);
    panel_->SetHyoudai(skill_heading(app, *skill, character_));
    panel_->SetDescription({lines.begin(), lines.end()});
    const Description flavour = GetSkillFlaver(app, *skill);
    panel_->SetFlavoer({flavour.begin(), flavour.end()});
    // A skill that can't be used now is still described, but the turn order is shown without its
    // preview.
    BtlActWaitTest(app, can_use_skill(app, *skill).first ? *skill : kNoSkill);
}

void BattleSkills::on_chosen(const int& skill) {
    const auto [is_usable, reason] = can_use_skill(app, skill);
    Bridge::Sound::PlaySe(app, ESound::OK);
    // A refused skill ends here with its reason and leaves SelSkillItemNum unchanged, so the
    // battle doesn't receive it.
    if (!is_usable) return show_message(std::string(reason));
    app.SelSkillItemNum = skill;  // the battle takes the chosen skill from here
}

void BattleSkills::TabSelected(int index) {
    // Set first, because show_tab gets its skills from entries, which reads tab_.
    tab_ = index;
    show_tab();
    list_.take_focus();
}

void Btl_SkillTab_View::Initialize(const Mapper& screen) {
    const int character = GetCharaID(app, acting_battler(app));
    for (const int list : non_empty_lists(app, character)) {
        // Indexed by list number, not by tab position. The order matches the one in BattleSkills
        // as long as the acting battler is the character named in the phase.
        TabName.push_back(kSkillTabs[list]);
    }
    Menu_ComTab_View::Initialize(screen);
}

namespace {

const Screen<BattleSkills> kBtlSkill{"Btl_Skill"};
const Screen<Btl_SkillTab_View, Menu_ComTab_Controller> kBtlSkillTab{"Btl_SkillTab"};

}  // namespace

}  // namespace seirinki::XdGUI

#include "ui/screens/battle/skills.h"

#include <array>
#include <string>
#include <utility>

#include "battle/actions/skill_power.h"
#include "battle/actions/skill_use.h"
#include "battle/flow/battlers.h"
#include "data/texts/interface.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/texts.h"
#include "state/game_lib.h"
#include "ui/data/skill_icon.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/framework/titles.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kBreakTab = 6;  ///< of a phase: the character's own skills
constexpr std::array<const char*, kOwnSkills + 1> kNames{"火", "水", "地",   "風",
                                                         "光", "闇", "複合", "SPスキル"};

std::vector<int> skills_of(const GameLib& app, int character, int list) {
    return learned_active_skills(app, character, GetCharaSkillListStart(character, list),
                                 GetCharaSkillListLength(character, list));
}

/// In the hands of whoever acts.
std::string power_of(GameLib& app, int skill) {
    const SkillRow row = skill_row(skill);
    const int actor = acting_battler(app);
    const int power = SkillPowerGet(app, actor, skill, row.power, actor);
    if (power < 1) return "---";
    return std::to_string(power) + (row.hits > 1 ? "×" + std::to_string(row.hits) : "");
}

/// Whether whoever acts can use a skill now; else why not.
std::pair<bool, std::string_view> usable(GameLib& app, int skill) {
    const bool can = IsBtlSelectSkillUse(app, skill);
    return {can, GDAT::skl_err_str[std::exchange(app.skl_use_err_code, 0)]};
}

}  // namespace

std::vector<int> battle_skill_lists(const GameLib& app, int character) {
    std::vector<int> lists;
    for (int list = 0; list < kOwnSkills; ++list) {
        if (!skills_of(app, character, list).empty()) lists.push_back(list);
    }
    return lists;
}

void Btl_Skill_View::Initialize(const Mapper& screen) {
    const SkillPhase phase = DecomposeSkillPhase(Bridge::GetPhase(app, Layer));
    const bool own = phase.type == kBreakTab;
    character_ = phase.charId;
    lists_ = own ? std::vector{kOwnSkills} : battle_skill_lists(app, character_);
    UtilityUI::SetTitleText(screen, own ? "SPスキル" : "エナジ技");
    screen.get<rt::ui::Text>("heads/cost")->text = own ? "消費ＳＰ" : "消費ＥＰ";
    Layout::SetDarkBack(app, *screen.root());
    panel_ = std::make_unique<ElementDescription>(screen.child("item_waku_base"),
                                                  ElementDescription::Size::mini);
    list = std::make_unique<UiScrollListV<GoodsRow>>(app, screen, *screen.object("item_BTN"));
    list->m_FuncGetSelected = [this] { return selected; };
    list->m_ActionSelected = [this](int row) { Selected(row); };
    screen.get<rt::ui::Text>("empty_item_tex/TEXT1")->text = "スキルを習得することで";
    ShowList(0);
}

void Btl_Skill_View::ShowList(int tab) {
    const auto place = static_cast<std::size_t>(tab);
    skills = place < lists_.size() ? skills_of(app, character_, lists_[place]) : std::vector<int>{};
    selected = 0;
    list->Make(static_cast<int>(skills.size()), [this](GoodsRow& row, int i) { fill(row, i); });
    const bool any = !skills.empty();
    any ? list->Show() : list->Hide();
    m_UiCache.object("empty_item_tex")->set_active(!any);
    describe();
}

void Btl_Skill_View::fill(GoodsRow& row, int index) {
    const int skill = skills[static_cast<std::size_t>(index)];
    const int wait = skill_row(skill).wait;
    row.SetIcon(GetSkillSprite(app, skill));
    row.SetName(GetSkillName(skill));
    row.GetText("figures/cost")->text =
        std::to_string(skill_price(app, acting_battler(app), skill));
    row.GetText("figures/power")->text = power_of(app, skill);
    row.GetText("figures/wait")->text = (wait < 0 ? "" : "+") + std::to_string(wait) + "%";
    row.SetGrayDown(!usable(app, skill).first);
    row.SetSelected(index == selected);
    row.SetOnClickAction([this](int id) { Selected(id); });
}

void Btl_Skill_View::describe() {
    panel_->DescriptionEmptyActive(skills.empty());
    if (skills.empty()) return;
    const int skill = skills[static_cast<std::size_t>(selected)];
    const Description lines = GetSkillDescription(app, skill);
    panel_->SetHyoudai(GetSkillName(skill) + "　" + GetSkillUseCountText(app, skill, character_));
    panel_->SetDescription({lines.begin(), lines.end()});
}

/// The selected row chosen again is the decision.
void Btl_Skill_View::Selected(int row) {
    if (row < 0 || row >= static_cast<int>(skills.size())) return;
    if (std::exchange(selected, row) == row) {
        if (Decided) Decided();
        return;
    }
    Bridge::Sound::PlaySe(app, ESound::Select);
    describe();
    SetCursorActive(true);
}

void Btl_Skill_View::SetCursorActive(bool active) {
    if (!list) return;
    list->each([&](GoodsRow& one) { one.SetSelected(active && one.Id == selected); });
}

void Btl_Skill_View::Run() {
    if (list) list->each([](GoodsRow& one) { one.Run(); });
}

void Btl_Skill_Controller::Setup() {
    view().Decided = [this] { decide(); };
    focus();
}

void Btl_Skill_Controller::focus() {
    if (view().skills.empty()) return;
    const bool by_keys = Driver::state(app).KeyInputFlag;
    InputFocus::SetFocusAdd(
        app, Layer, *view().list, [this] { view().Selected(view().selected); }, true);
    InputFocus::FocusSet(app, view().list.get(), by_keys);
    const int tabs = Bridge::GetLayerTabMax(app, Layer + 1);
    if (tabs < 2) return;
    InputFocus::SetTabChageData(
        app, Layer, tabs, while_alive(&view(), [this](bool on) { view().SetCursorActive(on); }));
}

void Btl_Skill_Controller::decide() {
    const int skill = view().skills[static_cast<std::size_t>(view().selected)];
    const auto [can, reason] = usable(app, skill);
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (can) {
        app.SelSkillItemNum = skill;
        return;
    }
    say(std::string(reason));
}

void Btl_Skill_Controller::RecieveCommand(ECommand command, int param) {
    if (command != ECommand::TabSelect || !has_view()) return;
    view().ShowList(param);
    focus();
}

void Btl_SkillTab_View::Initialize(const Mapper& screen) {
    const int character = GetCharaID(app, acting_battler(app));
    for (const int list : battle_skill_lists(app, character)) {
        TabName.push_back(kNames[static_cast<std::size_t>(list)]);
    }
    Menu_ComTab_View::Initialize(screen);
}

}  // namespace seirinki::XdGUI

/*
 * Lists the missions of one tab, shows the card of a single mission and names the tabs. Missions
 * are numbered across the tabs, so a mission's tab is its number divided by `kMissionsPerTab`, and
 * the last number of a tab is its bonus, which has a button of its own outside the list.
 * `fill_mission` draws the rows, the bonus and the card alike. After a reward, `WakeupEnd`
 * refreshes the marks and then looks for two consequences: a higher level of the battle pass and a
 * newly unlocked tab.
 */
#include "ui/screens/records/missions.h"

#include <algorithm>
#include <utility>

#include "activities/battle_pass.h"
#include "activities/feature_unlocks.h"
#include "activities/mission_rewards.h"
#include "activities/missions.h"
#include "data/tables/missions.h"
#include "data/texts/names.h"
#include "messages/quests.h"
#include "party/items.h"
#include "party/names.h"
#include "state/save_layout.h"
#include "ui/data/help_charts.h"
#include "ui/data/main_menu.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/colours.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/framework/tabs.h"
#include "ui/screens/page_table.h"
#include "ui/screens/parts/gauge.h"
#include "ui/screens/records/menu_key.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// Writes the goal of a mission, its reward and its progress.
void fill_mission(GameLib& app, const Mapper& row, int mission) {
    const PanelMission definition = GDAT::panelMissionData[mission];
    const bool is_claimed = IsEndMission(app, mission), is_completed = IsClearMission(app, mission);
    // The saved count may exceed the goal. With a goal of 10 and 13 saved, the row reads 10 / 10
    // and the gauge is just full.
    const int progress = std::min<int>(get(app, saved::mission_progress[mission]), definition.goal);
    const auto write = [&](std::string_view path, std::string text, rt::Colour colour) {
        rt::ui::Text& label = *row.get<rt::ui::Text>(path);
        label.text = std::move(text);
        // A claimed mission overrides the colour passed in, so even the gold state text is dimmed
        // once the reward is taken.
        label.colour = is_claimed ? Layout::GetFontColor(true) : colour;
    };
    const rt::Colour white = Layout::GetFontColor(false),
                     gold = Layout::Int2Color(Bridge::kGainColour);
    write("title", std::string(MSTR::panelMissionStr[mission]), white);
    write("reward/TEXT1",
          "報酬：" + std::string(GetItemName(definition.item)) + " ×" +
              std::to_string(definition.count),
          white);
    row.get<rt::ui::Image>("reward/icon")->sprite =
        Bridge::Sprite::GetSys00(app, get_item_icon(definition.item));
    write("p_m_gauge/TEXT1", std::to_string(progress) + " / " + std::to_string(definition.goal),
          white);
    UiStatusGauge(row.get<rt::ui::Image>("p_m_gauge/p_mission_gauge2"))
        .SetGauge(progress, definition.goal);
    std::string state = "進行中\n詳細";
    if (is_completed) state = is_claimed ? "報酬\n受取済" : "報酬\n受取可";
    write("state", std::move(state), is_completed ? gold : white);
    row.object("info_icon")->set_active(is_completed && !is_claimed);
}

}  // namespace

void Menu06_Trophy_Controller::Initialize() {
    const int tab = requested_index();
    tab_ = tab == kFirstUnfinishedTab ? Bridge::Menu::MissionNoneEndTab(app) : tab;
    // The level at opening is the baseline against which `show_new_pass_level` measures a rise.
    pass_level_ = GetNowBtlPassLv(app);
    UtilityUI::SetTitleText(screen(), "ミッション");
    claim_all_button_ = &add_button("soft_button_L", "一括受取", InputFocus::SPECIAL_KEY_X,
                                    [this] { claim_all(); });
    // The button gets no caption here, because `fill_mission` writes its texts. Pressing it takes
    // the same path as choosing a row of the list.
    add_button("housyu_button", "", InputFocus::SPECIAL_KEY_Y,
               [this] { on_chosen(bonus_mission()); });
    const bool has_pass = is_feature_unlocked(app, MenuFeature::battle_pass);
    add_button("p_m_bp_sc_button", "赤い編み物", InputFocus::SPECIAL_KEY_PLUS, [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        open_page(app, Page::battle_pass);
    }).Hide(!has_pass);
    screen().object("pass_about")->set_active(has_pass);
    add_button("soft_button_R2", "メニューへ", InputFocus::SPECIAL_KEY_START, [this] {
        change_to_menu(app);
    }).Hide(!is_over_field(app));
    // `TabSelected` stored this position under the same tab type. The pair holds the first visible
    // entry before the selected one, while `show_list` takes them the other way round.
    const auto [first, selected] = Tab::GetStoredInfo(app, Tab::Int2TabType(app, tab_));
    show_list(selected, first);
    update_bonus_and_buttons();
}

void Menu06_Trophy_Controller::Setup() {
    ListScreen::Setup();
    update_tab_markers();
    using namespace Info::Chart;
    // At most one chart appears per opening: the one about the bonus gets its turn when the one
    // about missions wasn't drawn.
    if (!ChartDrawChk(app, Layer, CHART_MISSION)) ChartDrawChk(app, Layer, CHART_MBONUS);
}

void Menu06_Trophy_Controller::WakeupEnd() {
    ListScreen::WakeupEnd();
    update_bonus_and_buttons();
    update_tab_markers();
    // The new level goes first. When its window closes and this method runs again, the level no
    // longer differs, and the check for a new tab below gets its turn.
    const bool is_pass_level_shown = show_new_pass_level();
    if (is_pass_level_shown) return;
    if (Bridge::GetLayerTabMax(app, tab_layer(Layer)) == GetMissionTabMax(app)) return;
    // The reward for a whole tab has unlocked the next tab.
    Bridge::XdGUIChange(app, {.screen = EPrefab::Menu_ComTab,
                              .layer = tab_layer(Layer),
                              .phase = static_cast<int>(EComTab::TrophyMenu),
                              .cname = "Menu06_Trophy_Tab"});
    // The list is reopened as well, so that it shows the tab which the new tab bar selects: both
    // ask `MissionNoneEndTab`.
    Bridge::XdGUIChange(
        app, {.screen = EPrefab::Menu06_Trophy, .layer = Layer, .phase = kFirstUnfinishedTab});
}

bool Menu06_Trophy_Controller::show_new_pass_level() {
    // The new level is stored even if nothing is shown, so a rise is reported at most once. From 3
    // to 5, this call opens the window with 3 and the next one finds 5 on both sides.
    const int previous_level = std::exchange(pass_level_, GetNowBtlPassLv(app));
    if (pass_level_ <= previous_level || !is_feature_unlocked(app, MenuFeature::battle_pass))
        return false;
    open_page(app, Page::battle_pass_level, previous_level);
    return true;
}

/// Returns the last mission of the tab, which counts the completed missions before it.
int Menu06_Trophy_Controller::bonus_mission() const {
    // If a tab had 10 missions, tab 1 would hold 10 to 19 and this would return 19.
    return tab_ * kMissionsPerTab + kMissionsPerTab - 1;
}

std::vector<int> Menu06_Trophy_Controller::entries() const {
    std::vector<int> missions = TrophyListInit(app, tab_);
    // This relies on `TrophyListInit` returning at least one mission and putting the bonus at the
    // end.
    missions.pop_back();  // the last mission is the bonus, which is shown separately
    return missions;
}

void Menu06_Trophy_Controller::fill_row(UiElementsBaseList& row, const int& mission) {
    fill_mission(app, Mapper(*row.Root()), mission);
}

void Menu06_Trophy_Controller::update_bonus_and_buttons() {
    // The bonus isn't an entry of the list, so it has to be redrawn separately when its progress
    // or reward changes.
    fill_mission(app, screen().child("housyu_button"), bonus_mission());
    claim_all_button_->SetGrayDown(missions_with_reward(app).empty());
    screen()
        .object("pass_news")
        ->set_active(is_feature_unlocked(app, MenuFeature::battle_pass) &&
                     IsBtlPassMissionCleared(app));
}

void Menu06_Trophy_Controller::update_tab_markers() {
    const std::vector<int> claimable = missions_with_reward(app);
    for (int tab = 0; tab < GetMissionTabMax(app); ++tab) {
        // The bonus counts too, since the division puts it in its own tab. Tabs without a reward
        // are sent a command as well, which removes a marker that no longer applies.
        const bool has_reward = std::ranges::any_of(
            claimable, [&](int mission) { return mission / kMissionsPerTab == tab; });
        Bridge::SendCommand(app, has_reward ? ECommand::TabInfoEnable : ECommand::TabInfoDisable,
                            tab_layer(Layer), tab);
    }
}

void Menu06_Trophy_Controller::on_chosen(const int& mission) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // A mission without a waiting reward, whether unfinished or already paid, opens its card
    // instead.
    if (is_reward_available(app, mission)) {
        return show_rewards(MissionHousyuuSet(app, {mission}), message::no_room_for_reward_things,
                            mission == bonus_mission() ? kGreatRewardEffect : kRewardEffect);
    }
    open_page(app, Page::mission_card, mission);
}

void Menu06_Trophy_Controller::claim_all() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // The missions come from all tabs, not just the one shown, so the button can pay out rewards
    // that aren't in the list.
    const std::vector<int> claimable = missions_with_reward(app);
    if (claimable.empty()) return show_message(message::no_mission_pays);
    show_rewards(MissionHousyuuSet(app, claimable), message::no_room_for_any_mission);
}

void Menu06_Trophy_Controller::TabSelected(int index) {
    // `tab_` is still the tab being left, so its position must be saved before the screen is
    // requested again with the new tab.
    list_.save_position(Tab::Int2TabType(app, tab_));
    Bridge::XdGUIChange(app, {.screen = EPrefab::Menu06_Trophy, .layer = Layer, .phase = index});
}

void UiTrophy::Initialize() {
    needs_reading_time = true;  // the second half of a double press must not close the card again
    const int mission = requested_index();
    const bool is_completed = IsClearMission(app, mission);
    const Mapper card = screen().child("select_button");
    fill_mission(app, card, mission);
    card.object("progress_icon/full")->set_active(is_completed);
    card.object("progress_icon/none")->set_active(!is_completed);
    std::string hint;
    // Lines are joined with a break between them and none before the first: "a" and "b" become
    // "a\nb". Once the reward is taken, a fixed message replaces the hint.
    for (const std::string_view line : MSTR::mission_tbl[mission].hint)
        hint += (hint.empty() ? "" : "\n") + get_pname_chg(app, line);
    card.get<rt::ui::Text>("comment")->text =
        IsEndMission(app, mission) ? message::mission_is_paid : hint;
    card_.add(app, card, MSTR::panelMissionStr[mission], [this] { Bridge::go_back(app); });
    // A tap beside the card closes it just as a press on the card does. `while_alive` ties the
    // callback to this controller, whose `this` it holds.
    UtilityUI::TapBackShadowInit(app, screen(),
                                 while_alive(this, [this] { Bridge::go_back(app); }));
}

void Menu06_Trophy_Tab_View::Initialize(const Mapper& screen) {
    TabName = {"初級", "中級", "上級", "極級"};
    // Cuts the names down to the unlocked tabs: with 2 of them, 初級 and 中級 remain. A count above 4
    // would add tabs with empty names.
    TabName.resize(static_cast<std::size_t>(GetMissionTabMax(app)));
    Menu_ComTab_View::Initialize(screen);
}

void Menu06_Trophy_Tab_Controller::Initialize() {
    Menu_ComTab_Controller::Initialize();
    // Set after the base class has initialised, so that its choice doesn't replace this one.
    selected = Bridge::Menu::MissionNoneEndTab(app);
}

namespace {

const Screen<Menu06_Trophy_Controller> kMenu06Trophy{"Menu06_Trophy"};
const Screen<UiTrophy> kMissionCard{"MissionCard"};
const Screen<Menu06_Trophy_Tab_View, Menu06_Trophy_Tab_Controller> kMenu06TrophyTab{
    "Menu06_Trophy_Tab"};

}  // namespace

}  // namespace seirinki::XdGUI

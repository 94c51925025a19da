/*
 * Runs the quest list for two tabs, the story and the sub-quests, which share one controller and
 * differ by the phase of the screen. The phase decides which quests are loaded, which scroll
 * position is restored and what a cleared quest means. `show_details` fills the panel and sets the
 * action button for the selected quest. The button and the confirm key both lead to
 * `claim_or_travel`, which checks for a refusal, asks the player, and then pays the reward or
 * requests the warp. Switching tabs saves the position and opens the screen again with another
 * phase.
 */
#include "ui/screens/records/quests.h"

#include <algorithm>

#include "activities/sub_quests.h"
#include "activities/warps.h"
#include "activities/world_map.h"
#include "messages/quests.h"
#include "ui/data/main_menu.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/framework/tabs.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

using Quest::QuestDat;

/// Returns the row to select first. For the story, this is the newest part. For sub-quests, it is
/// the first one with a reward to collect, else the first one in progress, else the last one that
/// isn't hidden.
int initial_row(const std::vector<QuestDat>& quests, bool sub_quests) {
    const auto row_of = [&](int status) {
        const auto found = std::ranges::find(quests, status, &QuestDat::quest_status);
        return found == quests.end() ? -1 : static_cast<int>(found - quests.begin());
    };
    // The newest part is the last entry. An empty list gives -1.
    if (!sub_quests) return static_cast<int>(quests.size()) - 1;
    // The order of the statuses is their priority. With rows under way, rewarded, cleared, the
    // result is 2, although row 0 is in progress.
    for (const int status : {Quest::cleared, Quest::under_way})
        if (const int row = row_of(status); row >= 0) return row;
    // Stays 0 if the list is empty or all quests are hidden.
    int last_visible = 0;
    for (int row = 0; row < static_cast<int>(quests.size()); ++row)
        if (quests[row].is_visible()) last_visible = row;
    return last_visible;
}

/// Whether the party can be taken to the client of a sub-quest.
bool can_travel_to_client(int row) { return !Quest::is_daily(row) && !IsNotWarpQuest(row); }

/// Returns why the party can't collect the reward of a sub-quest or travel to its client now; empty
/// if it can.
std::string refusal_reason(GameLib& app, const QuestDat& quest) {
    const int row = quest.quest_no, status = quest.quest_status;
    if (status == Quest::rewarded) return message::quest_is_paid;
    if (status == Quest::hidden) return message::quest_not_open;
    // Only travelling depends on this. The reward of a cleared quest can be collected where warps
    // are not allowed.
    if (status == Quest::under_way && ChkUseMapWorp(app) != WarpStatus::allowed)
        return message::no_travelling_now;
    // Applies to quests in progress and to cleared ones, so it can also hold back a reward.
    // `fill_row` leaves out the info icon in this case.
    if (IsWarpLockQuest(app, row)) return message::no_way_to_some_clients;
    if (status == Quest::cleared && Quest::SubQuestItemOverChk(app, row))
        return message::no_room_for_quest_reward;
    return "";
}

}  // namespace

// The phase is read anew on each call. A phase other than `sub_quests` counts as the story.
bool Menu08_Quest_Controller::shows_sub_quests() const {
    return Bridge::GetPhase(app, Layer) == sub_quests;
}

// The key under which the list position is kept: `TabSelected` saves with it and `Initialize`
// reads with it.
ETabType Menu08_Quest_Controller::tab_type() const {
    return shows_sub_quests() ? ETabType::QuestQuest : ETabType::QuestStory;
}

std::vector<QuestDat> Menu08_Quest_Controller::entries() const {
    return Quest::GetInfo(app, shows_sub_quests());
}

void Menu08_Quest_Controller::Initialize() {
    // The title starts with the name of the menu entry that opens this screen.
    UtilityUI::SetTitleText(screen(),
                            "シナリオ：" + std::string(Quest::GetTitle(shows_sub_quests())));
    panel_.Initialize(screen().child("quest_txt_waku"));
    panel_.SetEmptyText(message::quest_not_begun);
    // The label is empty because `show_details` sets it to match the quest.
    action_button_ = &add_button("irai_idou_only_sc_button", "", InputFocus::SPECIAL_KEY_Y,
                                 [this] { claim_or_travel(); });
    add_button("rireki_sc_button", "履歴", InputFocus::SPECIAL_KEY_X, [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        open_page(app, Page::dialogue_log);
    });
    next_button_ = &add_button("next_sc_button", "受注中", InputFocus::SPECIAL_KEY_PLUS, [this] {
        Bridge::Sound::PlaySe(app, ESound::Select);
        select_quest(next_active_quest());
    });
    next_button_->Hide(!shows_sub_quests() || next_active_quest() < 0);
    const int row = initial_row(entries(), shows_sub_quests()), row_above = std::max(0, row - 1);
    // The computed rows are the default for the stored position: row 5 gives {4, 5}, and row 0
    // gives {0, 0}. The pair has the first visible row in front, while `show_list` takes the
    // selected row first.
    const auto [first, selected] = Tab::GetStoredInfo(app, tab_type(), {row_above, row});
    show_list(selected, first);
}

void Menu08_Quest_Controller::fill_row(UiElementsBaseList& row, const QuestDat& quest) {
    const int status = quest.quest_status;
    // A cleared sub-quest still has a reward to collect and gets the half icon. A cleared story
    // part has none, so it counts as finished and gets the full icon.
    const bool has_reward = status == Quest::cleared && shows_sub_quests();
    const bool is_finished = status == Quest::rewarded || (status == Quest::cleared && !has_reward);
    constexpr float kFontSize = 18;
    rt::ui::Text& text = *row.GetText("TEXT1");
    Layout::set_fitting_text(text, quest.quest_text, kFontSize);
    text.colour = Layout::GetFontColor(!quest.is_visible());
    row.GetImage("icon")->sprite =
        Bridge::Sprite::GetMenuQuestTabIcon(app, shows_sub_quests() ? sub_quests : story);
    row.GetObj("progress_icon/full")->set_active(is_finished);
    row.GetObj("progress_icon/half")->set_active(has_reward);
    row.GetObj("info_icon")->set_active(has_reward && !IsWarpLockQuest(app, quest.quest_no));
}

void Menu08_Quest_Controller::show_details(const QuestDat* quest) {
    // `quest` may be null. The later conditions start with this flag, so they don't read the quest
    // in that case.
    const bool is_visible = quest && quest->is_visible();
    const bool has_reward = is_visible && quest->quest_status == Quest::cleared;
    panel_.SetDescriptionEmpty(!is_visible);
    const bool has_open_client =
        is_visible && shows_sub_quests() && quest->quest_status != Quest::rewarded;
    // Collecting a reward doesn't require a client who can be visited. A daily quest has no button
    // while it is under way, but gets one when it is cleared.
    const bool can_claim_or_travel =
        has_open_client && (has_reward || can_travel_to_client(quest->quest_no));
    action_button_->Hide(!can_claim_or_travel);
    action_button_->SetText(has_reward ? "報酬を受け取る" : "依頼人の下へ移動");
    if (!is_visible) return;
    panel_.SetQuestNoText(quest->quest_no_text);
    panel_.SetQuestName(quest->quest_name);
    panel_.SetQuestSetumei({quest->quest_setumei.begin(), quest->quest_setumei.end()});
    // Sub-quests use the line for the place to show their reward, and the line for the goal to
    // show their progress.
    panel_.SetQuestPlace(shows_sub_quests() ? "報　酬" + quest->quest_other_text
                                            : quest->quest_place_name);
    panel_.SetQuestMokuteki(shows_sub_quests() ? quest->quest_cnt_text : quest->quest_req_name);
}

void Menu08_Quest_Controller::claim_or_travel() {
    const QuestDat* quest = selected_entry();
    // The confirm key gets here on the story tab, too, where there is nothing to claim.
    if (!quest || !shows_sub_quests()) return;
    const int row = quest->quest_no, status = quest->quest_status;
    // The party can't travel to this client. `show_details` hides the button in this case, but the
    // confirm key also calls this function.
    if (status == Quest::under_way && !can_travel_to_client(row)) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    const std::string refusal = refusal_reason(app, *quest);
    if (!refusal.empty()) return show_message(refusal);
    const bool has_reward = status == Quest::cleared;
    std::string question(has_reward ? message::take_reward : message::go_to_client);
    if (!has_reward) question = warp_question(app, question);
    // The answer comes later, so the callback keeps the number and the kind of action by value,
    // not the pointer to the entry.
    Bridge::ask_question(app, this, {.text = std::move(question), .is_harmless = has_reward},
                         [this, row, has_reward] {
                             if (has_reward) return claim_reward(row);
                             request_warp(app, WarpTarget::client, row);
                         });
}

/// Returns the row of the next sub-quest in progress, or -1.
int Menu08_Quest_Controller::next_active_quest() const {
    // The ids are in the order of the list, so the result can be used as a row. Without a
    // selection, the search starts at row 0.
    constexpr bool kForward = true;
    std::vector<int> ids;
    for (const QuestDat& quest : entries()) ids.push_back(Quest::sub_quest_id(quest.quest_no));
    return get_quest_no_end_num(app, ids, std::max(0, list_.selected()), kForward);
}

/// Selects a quest, and scrolls so that the row above it is the first visible one.
void Menu08_Quest_Controller::select_quest(int row) {
    // For row 6, row 5 becomes the first visible one. Row 0 has no row above it, so the list
    // starts there.
    list_.scroll_to(std::max(0, row - 1));
    list_.select(row);
}

// The list is reloaded first, whatever the result, so that the row and the buttons match the new
// status before `show_rewards` plays its effect or explains the failure.
void Menu08_Quest_Controller::claim_reward(int row) {
    const RewardResult result = Quest::GetSubReward(app, row);
    reload();
    next_button_->Hide(next_active_quest() < 0);
    // The mark on the tab stays as long as the quest entry of the menu still has something new.
    if (!Bridge::Menu::IsNewNotice(app, Bridge::Menu::Entry::quests))
        Bridge::SendCommand(app, ECommand::TabInfoDisable, tab_layer(Layer), sub_quests);
    show_rewards(result, message::some_rewards_left_behind);
}

void Menu08_Quest_Controller::TabSelected(int index) {
    // Must come before the screen change, because `tab_type` still has to name the tab being left.
    list_.save_position(tab_type());
    Tab::SetTabNo(app, index);
    Bridge::XdGUIChange(app, {.screen = EPrefab::Menu08_Quest, .layer = Layer, .phase = index});
}

namespace {

const Screen<Menu08_Quest_Controller> kMenu08Quest{"Menu08_Quest"};

}  // namespace

}  // namespace seirinki::XdGUI

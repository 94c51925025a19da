#include "ui/screens/records/quests.h"

#include <algorithm>

#include "features/sub_quests.h"
#include "features/warps.h"
#include "features/world_map.h"
#include "say/quests.h"
#include "ui/data/menu_top.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/framework/tabs.h"
#include "ui/framework/titles.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

using Quest::QuestDat;

/// Returns the row to select first. For the story, this is the newest part. For sub-quests, it is
/// the first one with a reward to collect, else the first one in progress, else the last one that
/// isn't hidden.
int first_row(const std::vector<QuestDat>& quests, bool sub_quests) {
    const auto row_of = [&](int status) {
        const auto found = std::ranges::find(quests, status, &QuestDat::quest_status);
        return found == quests.end() ? -1 : static_cast<int>(found - quests.begin());
    };
    if (!sub_quests) return static_cast<int>(quests.size()) - 1;
    for (const int status : {Quest::cleared, Quest::under_way})
        if (const int row = row_of(status); row >= 0) return row;
    int last_open = 0;
    for (int row = 0; row < static_cast<int>(quests.size()); ++row)
        if (quests[row].open()) last_open = row;
    return last_open;
}

/// Whether the party can be taken to the client of a sub-quest.
bool leads_to_client(int row) { return !Quest::is_daily(row) && !IsNotWarpQuest(row); }

}  // namespace

bool Menu08_Quest_Controller::sub_quests() const { return Bridge::GetPhase(app, Layer) == 1; }

ETabType Menu08_Quest_Controller::kind() const {
    return sub_quests() ? ETabType::QuestQuest : ETabType::QuestStory;
}

std::vector<QuestDat> Menu08_Quest_Controller::things() const {
    return Quest::GetInfo(app, sub_quests());
}

void Menu08_Quest_Controller::Initialize() {
    // The title starts with the name of the menu entry that opens this screen.
    UtilityUI::SetTitleText(screen(), "シナリオ：" + std::string(Quest::GetTitle(sub_quests())));
    panel_.Initialize(screen().child("quest_txt_waku"));
    panel_.SetEmptyText(say::quest_not_begun);
    act_ =
        &add_button("irai_idou_only_sc_button", "", InputFocus::SPECIAL_KEY_Y, [this] { act(); });
    add_button("rireki_sc_button", "履歴", InputFocus::SPECIAL_KEY_X, [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        open_page(app, Page::log);
    });
    next_ = &add_button("next_sc_button", "受注中", InputFocus::SPECIAL_KEY_PLUS, [this] {
        Bridge::Sound::PlaySe(app, ESound::Select);
        go_to(next_under_way());
    });
    next_->Hide(!sub_quests() || next_under_way() < 0);
    const int row = first_row(things(), sub_quests());
    const auto [first, selected] = Tab::GetStoredInfo(app, kind(), {std::max(0, row - 1), row});
    show(selected, first);
}

void Menu08_Quest_Controller::write(UiElementsBaseList& row, const QuestDat& quest) {
    const int status = quest.quest_status;
    const bool done = status == Quest::rewarded || (status == Quest::cleared && !sub_quests());
    const bool pays = status == Quest::cleared && !done;
    rt::ui::Text& text = *row.GetText("TEXT1");
    Layout::write_fitting(text, quest.quest_text, 18);
    text.colour = Layout::GetFontColor(!quest.open());
    row.GetImage("icon")->sprite = Bridge::Sprite::GetMenuQuestTabIcon(app, sub_quests());
    row.GetObj("progress_icon/full")->set_active(done);
    row.GetObj("progress_icon/half")->set_active(pays);
    row.GetObj("info_icon")->set_active(pays && !IsWarpLockQuest(app, quest.quest_no));
}

void Menu08_Quest_Controller::tell(const QuestDat* quest) {
    const bool open = quest && quest->open();
    const bool pays = open && quest->quest_status == Quest::cleared;
    panel_.SetDescriptionEmpty(!open);
    act_->Hide(!open || !sub_quests() || quest->quest_status == Quest::rewarded ||
               (!pays && !leads_to_client(quest->quest_no)));
    act_->SetText(pays ? "報酬を受け取る" : "依頼人の下へ移動");
    if (!open) return;
    panel_.SetQuestNoText(quest->quest_no_text);
    panel_.SetQuestName(quest->quest_name);
    panel_.SetQuestSetumei({quest->quest_setumei.begin(), quest->quest_setumei.end()});
    panel_.SetQuestPlace(sub_quests() ? "報　酬" + quest->quest_other_text
                                      : quest->quest_place_name);
    panel_.SetQuestMokuteki(sub_quests() ? quest->quest_cnt_text : quest->quest_req_name);
}

void Menu08_Quest_Controller::act() {
    const QuestDat* quest = thing();
    if (!quest || !sub_quests()) return;
    const int row = quest->quest_no, status = quest->quest_status;
    // The party can't travel to this client. `tell` hides the button in this case, but the confirm
    // key also calls this function.
    if (status == Quest::under_way && !leads_to_client(row)) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    const auto refuse = [this](std::string why) { say(std::move(why)); };
    if (status == Quest::rewarded) return refuse(say::quest_is_paid);
    if (status == Quest::hidden) return refuse(say::quest_not_open);
    if (status == Quest::under_way && ChkUseMapWorp(app) != Warp::allowed)
        return refuse(say::no_travelling_now);
    if (IsWarpLockQuest(app, row)) {
        return refuse(say::no_way_to_some_clients);
    }
    const bool pays = status == Quest::cleared;
    if (pays && Quest::SubQuestItemOverChk(app, row)) return refuse(say::no_room_for_quest_reward);
    std::string question(pays ? say::take_reward : say::go_to_client);
    if (!pays) question = ask_about_warp(app, question);
    Bridge::ask(app, this, {.text = std::move(question), .safe = pays}, [this, row, pays] {
        pays ? take_reward(row) : request_warp(app, WarpTo::client, row);
    });
}

/// Returns the row of the next sub-quest in progress, or -1.
int Menu08_Quest_Controller::next_under_way() const {
    std::vector<int> ids;
    for (const QuestDat& quest : things()) ids.push_back(Quest::id_of(quest.quest_no));
    return get_quest_no_end_num(app, ids, std::max(0, list_.selected()), true);
}

void Menu08_Quest_Controller::go_to(int row) {
    list_.scroll_to(std::max(0, row - 1));
    list_.select(row);
}

void Menu08_Quest_Controller::take_reward(int row) {
    const Received paid = Quest::GetSubReward(app, row);
    reload();
    next_->Hide(next_under_way() < 0);
    if (!Bridge::Menu::IsNewNotice(app, Bridge::Menu::Entry::quests))
        Bridge::SendCommand(app, ECommand::TabInfoDisable, Layer + 1, 1);
    received(paid, say::some_rewards_left_behind);
}

void Menu08_Quest_Controller::TabSelected(int index) {
    list_.keep_place(kind());
    Tab::SetTabNo(app, index);
    Bridge::XdGUIChange(app, {.screen = EPrefab::Menu08_Quest, .layer = Layer, .phase = index});
}

namespace {

const Screen<Menu08_Quest_Controller> kMenu08Quest{"Menu08_Quest"};

}  // namespace

}  // namespace seirinki::XdGUI

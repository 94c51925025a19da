#include "ui/screens/records/quests.h"

#include "features/sub_quests.h"
#include "features/warps.h"
#include "features/world_map.h"
#include "ui/data/menu_top.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/icons.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/framework/tabs.h"
#include "ui/framework/titles.h"
#include "ui/screens/page_table.h"

namespace seirinki::XdGUI {
namespace {

using Quest::QuestDat;

/// The story shows its newest part; sub-quests the first one under way, with the one above it.
int first_row(const std::vector<QuestDat>& quests, bool sub_quests) {
    const int count = static_cast<int>(quests.size());
    if (!sub_quests) return count - 1;
    int last_open = 0;
    for (int row = 0; row < count; ++row) {
        const QuestDat& quest = quests[static_cast<std::size_t>(row)];
        if (quest.quest_status == Quest::under_way) return std::max(0, row - 1);
        if (quest.open()) last_open = row;
    }
    return last_open;
}

}  // namespace

bool Menu08_Quest_Controller::sub_quests() const { return Bridge::GetPhase(app, Layer) == 1; }

std::vector<QuestDat> Menu08_Quest_Controller::things() const {
    return Quest::GetInfo(app, sub_quests());
}

void Menu08_Quest_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), Quest::GetTitle(sub_quests()));
    panel_.Initialize(screen().child("quest_txt_waku"));
    panel_.SetEmptyText("このクエストはまだ受注していません。");
    act_ = std::make_unique<UiSoftButton>(app);
    act_->Initialize(screen().child("irai_idou_only_sc_button"));
    act_->OnClickAction = [this] { act(); };
    log_ = std::make_unique<UiSoftButton>(app);
    log_->Initialize(screen().child("rireki_sc_button"));
    log_->SetText("履歴");
    log_->OnClickAction = [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        open_page(app, Page::log);
    };
    const int row = first_row(things(), sub_quests());
    show(row, row);
}

void Menu08_Quest_Controller::Setup() {
    ListScreen::Setup();
    act_->SetSpecialKeyY(Layer);
    log_->SetSpecialKeyX(Layer);
}

void Menu08_Quest_Controller::write(UiElementsBaseList& row, const QuestDat& quest) {
    const int status = quest.quest_status;
    const bool done = status == Quest::rewarded || (status == Quest::cleared && !sub_quests());
    const bool pays = status == Quest::cleared && !done;
    rt::ui::Text& text = *row.GetText("TEXT1");
    text.text = quest.quest_text;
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
    act_->Hide(!open || !sub_quests() || quest->quest_status == Quest::rewarded);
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
    Bridge::Sound::PlaySe(app, ESound::OK);
    const auto refuse = [this](std::string why) { say(std::move(why)); };
    const int row = quest->quest_no, status = quest->quest_status;
    if (status == Quest::rewarded) return refuse("既に報酬を受け取っています。");
    if (status == Quest::hidden) return refuse("このクエストはまだ公開されていません。");
    if (status == Quest::under_way && ChkUseMapWorp(app) != Warp::allowed)
        return refuse("現在、一時的に移動機能が禁止されています。");
    if (status == Quest::under_way && IsNotWarpQuest(row))
        return refuse("このクエストでは使用できません。");
    if (IsWarpLockQuest(app, row)) {
        return refuse(
            "現在、一部の依頼人の下へ移動する機能は利用できません。\n"
            "ストーリーを暫く進めると再度利用できるようになります。");
    }
    const bool pays = status == Quest::cleared;
    Bridge::DialogBeginTypeSelect(
        app, EDialog::Dialog_Select2,
        {.text = pays ? "報酬を受け取りますか？" : "依頼人の下へ移動しますか？", .Layer = Layer},
        {"はい", "いいえ"}, while_alive(this, [this, row, pays] {
            pays ? take_reward(row) : request_warp(app, WarpTo::client, row);
        }));
}

void Menu08_Quest_Controller::take_reward(int row) {
    const Received paid = Quest::GetSubReward(app, row);
    reload();
    if (!Bridge::Menu::IsNewNotice(app, Bridge::Menu::Entry::quests))
        Bridge::SendCommand(app, ECommand::TabInfoDisable, Layer + 1, 1);
    received(paid, "所持できない報酬がありました。");
}

void Menu08_Quest_Controller::TabSelected(int index) {
    Tab::SetTabNo(app, index);
    Bridge::XdGUIChange(app, {.screen = EPrefab::Menu08_Quest, .layer = Layer, .phase = index});
}

}  // namespace seirinki::XdGUI

#include "ui/screens/party/tactics.h"

#include <string>
#include <utility>

#include "common/counted_actions.h"
#include "data/engine/menus.h"
#include "messages/party.h"
#include "party/roster.h"
#include "party/tactics.h"
#include "state/game_lib.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/driver.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/framework/tabs.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr const char* kRowTitles[] = {"作戦タイプ", "通常攻撃", "エナジ技(攻撃)",
                                      "エナジ技(サポート)", "アイテム"};
/// The row of the tactic itself. The other rows show how often each kind of action is used.
constexpr int kTacticRow = 0, kFirstActionRow = 1;
constexpr const char* kRatings[] = {"◎よく使う", "〇普通", "△低い", "×使わない"};

/// Returns the description of a fixed tactic, with one line for each kind of action.
std::string tactic_description(int tactic) {
    constexpr const char* kLabels[] = {"通常攻撃　　　　　：", "攻撃エナジ技　　　：",
                                       "サポートエナジ技　：", "アイテム　　　　　："};
    // The spaces after each text of `kRatings`. The lines are centred, so they need the same length
    // for their colons to be aligned. × is narrower than the other signs.
    constexpr const char* kPadding[] = {"", "　　", "　　", " "};
    constexpr int kFontSize = 20;
    std::string lines;
    for (int entry = 0; entry < kTacticEntries; ++entry) {
        const int action = SYSDAT::SakusenListNarabi[entry];
        lines.append("\n").append(kLabels[entry]);
        if (tactic == tactic::balance) {
            lines += "‐‐‐";
            continue;
        }
        const int rating = SYSDAT::sakusen_type_tbl[tactic][action];
        lines.append(kRatings[rating]).append(kPadding[rating]);
    }
    return Layout::SetFSizeCode(lines, kFontSize);
}

}  // namespace

void Menu09_strategy02_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "作戦変更");
    members_ = std::make_unique<MemberRow>(app, screen());
    // The position of the member shown last may have changed with the line-up or the formation.
    constexpr int kFirstMember = 0;  // if the character isn't in the party
    const int member = hen_tairetu_idx_get(app, app.show_chr, kFirstMember);
    Bridge::SetPhase(app, Layer, member);
    members_->Select(member);
    members_->SetOnPress([this](int member) { show_member(member); });
    rows_.on_confirm = [this](int row) { on_row_pressed(row); };
    rows_.on_key = [this](ESelectableDir dir) { return on_direction_key(dir); };
    rows_.show(std::size(kRowTitles), [this](ValueRow& row, int i) { fill_row(row, i); });
    rows_.on_select = [this](int row) { on_row_selected(row); };
    add_button("all/soft_L_sc_button", "全員に", InputFocus::SPECIAL_KEY_X, [this] {
        confirm_tactic_for_all();
    }).Hide(player_num_get(app) < 2);
}

void Menu09_strategy02_Controller::fill_row(ValueRow& row, int index) {
    row.GetText("TEXT1")->text = kRowTitles[index];
    row.GetText("TEXT2")->text = value_text(index);
    for (const char* text : {"TEXT1", "TEXT2"}) {
        row.GetText(text)->colour = can_change(index) ? rt::Colour{} : Layout::GetFontGrayColor({});
    }
    const bool is_editable = is_editing_ || !Bridge::IsKeyInput(app);
    row.ShowArrows(is_editable && index == rows_.selected());
    row.on_step = [this](int, int by) {
        Bridge::Sound::PlaySe(app, ESound::OK);
        change_value(by);
    };
    if (index == kTacticRow) show_rescue_priority();  // it depends on the tactic, too
}

std::string_view Menu09_strategy02_Controller::value_text(int row) const {
    if (row == kTacticRow) return GetSakusenName(app, character());
    return kRatings[GetCharaSakusen(app, character(), row - kFirstActionRow)];
}

void Menu09_strategy02_Controller::Setup() {
    rows_.take_focus();
    count_action(app, CountedAction::changed_tactics);
    members_->BindSwitchKeys(Layer, [this](int member) {
        if (!is_editing_) show_member(member);
    });
}

void Menu09_strategy02_Controller::show_member(int member) {
    if (member == members_->selected()) return;
    Bridge::Sound::PlaySe(app, ESound::Select);
    members_->Select(member);
    // The second tab (the line-up or the formations) and the pages that are opened from this page
    // show this member, too.
    Bridge::SetPhase(app, Layer, member);
    app.show_chr = static_cast<std::int8_t>(character());
    is_editing_ = false;
    rows_.select(kTacticRow);
    rows_.refresh();
}

void Menu09_strategy02_Controller::Run() {
    members_->Run();
    if (Driver::state(app).isKeyInputFlagChange) rows_.refresh();
}

/// Shows whether helping members who are about to fall has priority. In the fixed tactics, it
/// always has priority; only the custom tactic ("カスタム") can turn this off.
void Menu09_strategy02_Controller::show_rescue_priority() {
    const bool is_custom = GetCharaSakusenType(app, character()) == kCustomTactic;
    screen().get<rt::ui::Text>("lives")->text =
        is_custom ? message::own_tactic_holds : message::tactic_saves_lives;
}

/// Whether a row can be changed. A fixed tactic determines how often each action is used, so only
/// the tactic itself can be changed. With the custom tactic, all rows can be changed.
bool Menu09_strategy02_Controller::can_change(int row) const {
    return row == kTacticRow || GetCharaSakusenType(app, character()) == kCustomTactic;
}

/// Tells the player that a row can't be changed, but only after a tap: with keys, the cursor may
/// just be passing the row.
void Menu09_strategy02_Controller::on_row_selected(int row) {
    // The player may have been changing the value of another row with the keys before tapping this
    // one.
    is_editing_ = false;
    rows_.refresh();
    if (!can_change(row) && !Bridge::IsKeyInput(app)) explain_fixed_tactic();
}

void Menu09_strategy02_Controller::explain_fixed_tactic() {
    show_message(message::only_own_tactic_has_details, while_alive(this, [this] {
                     if (!Bridge::IsKeyInput(app)) rows_.select(kTacticRow);
                 }));
}

void Menu09_strategy02_Controller::on_row_pressed(int row) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (!can_change(row)) return explain_fixed_tactic();
    if (!Bridge::IsKeyInput(app)) return change_value(1);
    is_editing_ = !is_editing_;
    rows_.refresh();
}

/// Changes the value of the selected row. A step to the right selects the next tactic, or makes an
/// action more frequent.
void Menu09_strategy02_Controller::change_value(int step) {
    const int row = rows_.selected();
    if (row == kTacticRow) {
        SetCharaSakusen(app, character(), step);
    } else {
        SetSakusenCustomValue(app, character(), row - kFirstActionRow, -step);
    }
    rows_.refresh();
}

/// Asks whether to use the tactic of the shown member for all members.
void Menu09_strategy02_Controller::confirm_tactic_for_all() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    const int tactic = GetCharaSakusenType(app, character());
    if (tactic == kCustomTactic) return show_message(message::own_tactics_differ);
    const std::string name(GetSakusenName(app, character()));
    Bridge::ask_question(app, this,
                         {.text = message::tactic_for_all(name) + tactic_description(tactic)},
                         [this, tactic, name] {
                             SetAllSakusen(app, tactic);
                             rows_.refresh();
                             show_message(message::all_have_tactic(name));
                         });
}

/// Handles an arrow key. Returns whether the list should handle it instead.
bool Menu09_strategy02_Controller::on_direction_key(ESelectableDir dir) {
    if (!is_editing_) return true;
    if (dir == ESelectableDir::Left || dir == ESelectableDir::Right) {
        Bridge::Sound::PlaySe(app, ESound::Select);
        change_value(dir == ESelectableDir::Right ? 1 : -1);
    }
    return false;
}

bool Menu09_strategy02_Controller::Back() {
    if (!is_editing_) return false;
    is_editing_ = false;
    Bridge::Sound::PlaySe(app, ESound::OK);
    rows_.refresh();
    return true;
}

/// Opens the only other tab: the formations of a full party, or the line-up of a smaller one.
void Menu09_strategy02_Controller::TabSelected(int) {
    const bool is_full_party = player_num_get(app) == kCharacters;
    Tab::SelectTab(app, Layer, is_full_party ? ETabType::Jinkei : ETabType::Procession,
                   requested_index());
}

namespace {

const Screen<Menu09_strategy02_Controller> kMenu09strategy02{"Menu09_strategy02"};

}  // namespace

}  // namespace seirinki::XdGUI

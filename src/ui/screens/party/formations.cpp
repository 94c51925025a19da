/*
 * Implements the screens for the line-up and the formations around a `GridBoard`, whose callbacks
 * read and change the party's positions. `BoardScreen` holds a board that can be edited, and
 * `FormationList` is the common base of the lists in the menu and in a battle. The menu's list
 * previews the selected formation on a read-only board and opens the editor for learned ones. In a
 * battle, selecting a formation already moves the party, and confirming ends the choice. Each
 * board gets its callbacks before its first `Refresh`.
 */
#include "ui/screens/party/formations.h"

#include <algorithm>
#include <string>

#include "messages/party.h"
#include "party/formations.h"
#include "party/roster.h"
#include "ui/data/battle_info.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/framework/tabs.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kFreeFormation = 0;  ///< the formation in which each member can stand anywhere

/// Shows a small grid of a formation, and a star if it is the party's current formation.
void show_formation_grid(GameLib& app, const Mapper& mapper, int formation) {
    mapper.object("img_star")->set_active(formation == GetJinkeiState(app));
    const auto icons = GetJinkeiAreaIconTbl(app, formation);
    for (std::size_t i = 0; i < icons.size(); ++i) {
        // The cells in the template are numbered from 1, so `icons[0]` belongs to "aria1".
        mapper.get<rt::ui::Image>("aria" + std::to_string(i + 1))->sprite =
            Bridge::Sprite::GetSys00(app, icons[i]);
    }
}

// The callbacks keep a copy of `formation`, so a board stays bound to one formation and another
// one needs a new board. They refer to `app`, which must outlive the board.
std::unique_ptr<GridBoard> formation_board(GameLib& app, const Mapper& screen, int formation) {
    auto board = std::make_unique<GridBoard>(app, screen, kCharacters);
    board->character_at = [&app, formation](int cell) {
        return GetJinkeiPosChr(app, formation, cell);
    };
    board->would_empty_front = [&app, formation](int from, int to) {
        // Only in the free formation can a move leave the front empty. Elsewhere members just swap
        // cells, so the same cells stay occupied and the check isn't needed.
        return formation == kFreeFormation && IsJinkeiFowardChrNone(app, formation, from, to);
    };
    board->on_move = [&app, formation](int from, int to) {
        ChangeJinkeiNarabiPos(app, formation, to, from);  // takes the target first
    };
    board->can_only_swap = formation != kFreeFormation;
    return board;
}

}  // namespace

// Takes ownership of a board whose callbacks are already set. It has to run before `Setup`, which
// uses `board_` without a check.
void BoardScreen::set_up_board(std::string_view title, std::unique_ptr<GridBoard> board) {
    UtilityUI::SetTitleText(screen(), title);
    board_ = std::move(board);
    board_->layer = Layer;
    board_->Refresh();
}

void BoardScreen::Setup() {
    board_->TakeFocus();
    InputFocus::SetTabChageData(app, Layer, Bridge::GetLayerTabMax(app, tab_layer(Layer)),
                                while_alive(this, [this](bool on) { board_->ShowCursor(on); }));
}

// Line-up

void Menu09_Strategy_Controller::Initialize() {
    // The line-up has as many characters as the party currently has, whereas the boards of
    // formations are made for `kCharacters`.
    auto board = std::make_unique<GridBoard>(app, screen(), player_num_get(app));
    board->character_at = [this](int cell) { return GetNarabiPosChr(app, cell); };
    board->would_empty_front = [this](int from, int to) {
        return IsNarabiFowardChrNone(app, from, to);
    };
    board->on_move = [this](int from, int to) {
        ChangeNarabiPos(app, to, from);  // takes the target first
    };
    // Each member stands in the lane with the number of the member's position in the party.
    const int member = requested_index();
    board->first_lane = member;
    // The board is moved away here, so its settings have to be complete by now.
    set_up_board("隊列変更", std::move(board));
}

/// Opens the tactics, the only other tab.
void Menu09_Strategy_Controller::TabSelected(int) {
    Tab::SelectTab(app, Layer, ETabType::Tactics, requested_index());
}

// Lists of formations

void FormationList::Initialize() {
    UtilityUI::SetTitleText(screen(), "陣形");
    const std::vector<int> formations = entries();
    const auto current = std::ranges::find(formations, GetJinkeiState(app));
    // The list opens at the current formation: with the entries 0, 3 and 5 and formation 3 in use,
    // row 1 is selected. If the current one isn't listed, the first row is.
    show_list(current == formations.end() ? 0 : static_cast<int>(current - formations.begin()));
}

void FormationList::show_details(const int* formation) {
    std::string lines;
    // Without a selected formation the text becomes empty, which removes the previous description.
    if (formation) {
        for (const std::string& line : GetJinkeiDesc(app, *formation)) lines += line + '\n';
    }
    screen().get<rt::ui::Text>("item_makaizou_waku/TEXT1")->text = lines;
}

void FormationList::fill_row(UiElementsBaseList& row, const int& formation) {
    const bool is_learned = IsJinkeiMaster(app, formation);
    rt::ui::Text& name = *row.GetText("name/TEXT1");
    // Only the name of an unknown formation is hidden. Its grid and its teacher are still shown.
    name.text = is_learned ? GetJinkeiName(formation) : "？？？？？？？？";
    name.colour = is_learned ? rt::Colour{} : Layout::GetFontGrayColor({});
    show_formation_grid(app, Mapper(*row.Root()), formation);
    const int teacher = GetJinkeiLearningChara(formation);
    row.GetObj("teacher")->set_active(teacher >= 0);
    // A negative number means that no character teaches the formation. The image is hidden then,
    // and there is no face to look up.
    if (teacher < 0) return;
    constexpr int kFirstFace = 154;
    // The faces follow each other in the order of the characters, so teacher 2 has pattern 156.
    row.GetImage("teacher")->sprite =
        UiPattern::sheet_pattern(app, UiPattern::SYS04_IMG, kFirstFace + teacher);
}

// The list of formations in the menu

void Menu09_Jinkei_Controller::Initialize() {
    // The button has to exist before the list does, because showing the list selects an entry and
    // `on_selected` greys the button.
    edit_button_ = &add_button("soft_L_sc_button", "隊列変更", InputFocus::SPECIAL_KEY_X,
                               [this] { open_editor(); });
    FormationList::Initialize();
}

void Menu09_Jinkei_Controller::WakeupEnd() {
    list_.refresh();
    // The editor may have moved members. Refreshing the list updates the small grids, and this
    // call rebuilds the large board for the same formation.
    on_selected(*selected_entry());
}

std::vector<int> Menu09_Jinkei_Controller::entries() const {
    constexpr bool kIncludesUnknown = true;
    // Unknown formations are listed too, so the methods below check `IsJinkeiMaster` before they
    // apply or edit one.
    return GetHaveJinkeiList(app, kIncludesUnknown);
}

void Menu09_Jinkei_Controller::on_selected(const int& formation) {
    board_ = formation_board(app, screen(), formation);
    // The board is just a preview here. Members are moved in the editor, which `open_editor`
    // opens.
    board_->is_read_only = true;
    board_->Refresh();
    edit_button_->SetGrayDown(!IsJinkeiMaster(app, formation));
}

void Menu09_Jinkei_Controller::on_chosen(const int& formation) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (!IsJinkeiMaster(app, formation)) {
        return show_message(message::formation_unknown);
    }
    SetJinkeiState(app, formation);
    SetJinkeiBtlPos(app, formation);
    // The star depends on the current formation, so the rows are drawn again after it has been
    // set.
    list_.refresh();
}

void Menu09_Jinkei_Controller::open_editor() {
    // The button is greyed for an unknown formation, but the check here is what keeps such a
    // formation out of the editor and gives the reason.
    if (!IsJinkeiMaster(app, *selected_entry())) {
        return show_message(message::line_of_unknown_formation);
    }
    Bridge::Sound::PlaySe(app, ESound::OK);
    open_page(app, Page::formation, *selected_entry());
}

/// Opens the tactics, the only other tab.
void Menu09_Jinkei_Controller::TabSelected(int) {
    Tab::SelectTab(app, Layer, ETabType::Tactics, requested_index());
}

// The list of formations in a battle

void Btl_Jinkei_Controller::Initialize() {
    screen().object("cha_side")->set_active(false);
    screen().object("soft_L_sc_button")->set_active(false);
    screen().object("kettei_sc_button")->set_active(true);
    Layout::SetDarkBack(app, *screen().root());
    // The button does the same as choosing a row, as both end in `on_chosen`. `Setup` needs the
    // pointer to link the list to it.
    confirm_button_ = &add_button("kettei_sc_button", "陣形決定", InputFocus::SPECIAL_KEY_Y,
                                  [this] { on_chosen(*selected_entry()); });
    FormationList::Initialize();
    // This is set after the list has been shown, so `on_selected` can tell the list's initial
    // selection from a later one.
    is_initialised_ = true;
}

void Btl_Jinkei_Controller::Setup() {
    FormationList::Setup();
    list_.link_to_button(*confirm_button_);
}

std::vector<int> Btl_Jinkei_Controller::entries() const {
    constexpr bool kIncludesUnknown = false;
    // Only known formations are listed, so neither `on_selected` nor `on_chosen` checks whether
    // the selected one is learned.
    return GetHaveJinkeiList(app, kIncludesUnknown);
}

/// Moves the party into the selected formation. When the list opens, the party is already in the
/// selected one. Only the free formation is applied even then, which moves the members to its
/// stored cells.
void Btl_Jinkei_Controller::on_selected(const int& formation) {
    if (is_initialised_ || formation == kFreeFormation)
        Bridge::Battle::SetJinkeiPos(app, formation);
}

void Btl_Jinkei_Controller::on_chosen(const int& formation) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    Bridge::Battle::BtlJinkeiEnd(app, formation);
}

// The positions in one formation

void Menu09_Jinkei02_Controller::Initialize() {
    // The request's number is the formation, as passed by `open_editor`.
    const int formation = requested_index();
    const Mapper summary = screen().child("formation_info/formation_button");
    summary.get<rt::ui::Text>("name/TEXT1")->text = GetJinkeiName(formation);
    show_formation_grid(app, summary, formation);
    auto board = formation_board(app, screen(), formation);
    // This replaces the callback from `formation_board`, so it has to move the member itself
    // before it updates the summary. `summary` is captured by value because the local variable is
    // gone when a move happens.
    board->on_move = [this, formation, summary](int from, int to) {
        ChangeJinkeiNarabiPos(app, formation, to, from);  // takes the target first
        show_formation_grid(app, summary, formation);
    };
    set_up_board("隊列変更", std::move(board));
}

namespace {

const Screen<Menu09_Strategy_Controller> kMenu09Strategy{"Menu09_Strategy"};
const Screen<Menu09_Jinkei_Controller> kMenu09Jinkei{"Menu09_Jinkei"};
const Screen<Menu09_Jinkei02_Controller> kMenu09Jinkei02{"Menu09_Jinkei02"};
const Screen<Btl_Jinkei_Controller> kBtlJinkei{"Btl_Jinkei"};

}  // namespace

}  // namespace seirinki::XdGUI

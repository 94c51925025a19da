#include "ui/screens/battle/command_menu.h"

#include <algorithm>
#include <array>
#include <string>

#include "battle/commands/menu.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/view/looked_at.h"
#include "common/easing.h"
#include "state/game_lib.h"
#include "state/save_map.h"
#include "ui/data/battle_info.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"
#include "ui/framework/soft_button.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// The appearance of a command's button. `kLooks` is in the order of the commands.
struct Look {
    const char* object;
    std::string_view label;
    bool is_action = true;  ///< whether the button is in the group of actions
};
constexpr std::array<Look, 11> kLooks{{
    {"04_sc_button", "攻　撃"},
    {"03_sc_button", "エナジ技"},
    {"01_sc_button", "SPスキル"},
    {"02_sc_button", "アイテム"},
    {"05_sc_button", "隊　列"},
    {"00_sc_button", "防　御"},
    {"06_sc_button", "陣　形"},
    {"escape_sc_button", "逃げる", false},
    {"auto_sc_button", "オート", false},
    {"repeat_sc_button", "リピート", false},
    {"speed_sc_button", "", false},
}};

constexpr int kSlideFrames = 12;

/// Moves the group of actions to the left side and the other buttons to the right side.
void exchange_sides(const Mapper& screen) {
    Layout::mirror(*screen.get<rt::ui::Box>("btl_command"));
    Layout::mirror(*screen.get<rt::ui::Box>("btl_command2"));
    for (const Look& look : kLooks) {
        if (!look.is_action) Layout::mirror(*screen.get<rt::ui::Box>(look.object));
    }
}

}  // namespace

void Btl00_TOP_View::Initialize(const Mapper& screen) {
    const int phase = Bridge::GetPhase(app, Layer);
    screen.object("btl_command")->set_active(!app.IsBtlUseJinkei);
    screen.object("btl_command2")->set_active(app.IsBtlUseJinkei);
    if (get(app, place::option_commands_left)) exchange_sides(screen);
    for (const int command : command_buttons(app)) add_button(screen, command);
    GameSpeedImgChg(Bridge::Battle::GameSpeed(app));
    // If the screen for formations isn't implemented, its button is greyed out, as on all other
    // screens.
    const bool formations = Bridge::has_screen(app, EPrefab::Menu09_Jinkei);
    lock(choice::line_up, phase & command_menu::no_line_up);
    lock(choice::skill, phase & command_menu::no_skills);
    lock(choice::break_skill, phase & command_menu::no_skills);
    lock(choice::item, phase & command_menu::no_items);
    lock(choice::formation, !formations || phase & command_menu::no_formations);
    lock(choice::escape, phase & command_menu::no_escape);
    place_buttons(phase & command_menu::slides_in);
}

void Btl00_TOP_View::add_button(const Mapper& screen, int command) {
    const Look& look = kLooks[command];
    const std::string group = app.IsBtlUseJinkei ? "btl_command2/" : "btl_command/";
    rt::Object& object = *screen.object(look.is_action ? group + look.object : look.object);
    const int index = static_cast<int>(buttons_.size());
    const bool pictured = command == choice::speed;
    auto& button = buttons_.emplace_back(std::make_unique<UiButton>(
        app, object, index, UiButtonMode{.isBtnText = !pictured, .isEmojiBtn = pictured}));
    if (!pictured) button->SetText(look.label);
    button->SetOnClickListener([this](int id) { Bridge::Battle::SetSelectCommand(app, id); });
}

UiButton* Btl00_TOP_View::button_of(int command) {
    const int index = GetBtlIdxChg(app, command);
    return index < 0 ? nullptr : buttons_[index].get();
}

void Btl00_TOP_View::lock(int command, bool locked) {
    if (UiButton* button = button_of(command)) button->SetGrayDown(locked);
}

/// Places the buttons, or makes them slide in one after the other in each group.
void Btl00_TOP_View::place_buttons(bool slides_in) {
    constexpr float kWay = 100;
    const bool actions_left = get(app, place::option_commands_left);
    int actions = 0, others = 0;
    for (std::size_t i = 0; i < buttons_.size(); ++i) {
        const bool is_action = kLooks[command_buttons(app)[static_cast<int>(i)]].is_action;
        Slide& slide = slides_.emplace_back();
        slide.box = rt::ui::box_of(*buttons_[i]->Root());
        slide.rest = slide.box->position.x;
        slide.start = slide.rest + (is_action == actions_left ? -kWay : kWay);
        const int place = is_action ? actions++ : others++;
        slide.wait = slides_in ? place : 0;
        if (slides_in)
            slide.box->position.x = slide.start;
        else
            slide.time = kSlideFrames;
    }
}

bool Btl00_TOP_View::ButtonPositionMove() {
    constexpr float kOvershoot = 2;
    constexpr int kInReach = kSlideFrames / 2;
    const int step = speed_step(app);
    bool all = true;
    for (Slide& slide : slides_) {
        if (slide.time == kSlideFrames) continue;
        if (slide.wait > 0)
            slide.wait = std::max(0, slide.wait - step);
        else
            slide.time = std::min(kSlideFrames, slide.time + step);
        slide.box->position.x = Easing::BackOut(static_cast<float>(slide.time), kSlideFrames,
                                                slide.start, slide.rest, kOvershoot);
        all &= slide.time >= kInReach;
    }
    return all;
}

void Btl00_TOP_View::GameSpeedImgChg(int speed) {
    constexpr int kFirst = 39;
    button_of(choice::speed)->SetTextImg(kFirst + speed);
}

void Btl00_TOP_View::SetButtonActive(int index, bool active) {
    if (index < 0 || index >= static_cast<int>(buttons_.size())) return;
    buttons_[index]->SetCursor(active);
}

void Btl00_TOP_View::SetNarabiGrayDown(bool gray) { lock(choice::line_up, gray); }

void Btl00_TOP_View::tell_row(int row) {
    constexpr std::array<std::string_view, 3> kRows{"隊列　前", "隊列　中", "隊列　後"};
    button_of(choice::line_up)->SetText(kRows[static_cast<std::size_t>(row)]);
}

void Btl00_TOP_View::Run() {
    for (const auto& button : buttons_) button->Run();
}

void Btl00_TOP_Controller::Setup() {
    look_at(app, -1);
    speed_ = Bridge::Battle::GameSpeed(app);
    InputFocus::FocusClear(app);
    UiButton& speed = *view().button_of(choice::speed);
    InputFocus::SetSpecialKeyActionSet(
        app, [this, id = speed.Id] { Bridge::Battle::SetSelectCommand(app, id); },
        InputFocus::SPECIAL_KEY_L, Layer, speed.Root());
}

void Btl00_TOP_Controller::Run() {
    look_by_tap(app);
    if (view().ButtonPositionMove() && !arrived_) {
        arrived_ = true;
        app.isBtlCommandMove = false;
    }
    if (const int speed = Bridge::Battle::GameSpeed(app); speed != speed_) {
        speed_ = speed;
        view().GameSpeedImgChg(speed);
    }
    const int actor = acting_battler(app);
    if (const int row = app.btl_chr_pos[actor]; IsBtlPlayer(app, actor) && row != row_) {
        row_ = row;
        view().tell_row(row);
    }
    if (Driver::state(app).KeyInputFlag) follow_cursor();
    view().Run();
}

void Btl00_TOP_Controller::follow_cursor() {
    if (app.BtlComCur == cursor_) return;
    view().SetButtonActive(cursor_, false);
    cursor_ = app.BtlComCur;
    view().SetButtonActive(cursor_, true);
}

void Btl00_TOP_Controller::RecieveCommand(ECommand command, int param) {
    if (command == ECommand::BtlKoyuuGrayDown && has_view()) view().SetNarabiGrayDown(param != 0);
}

namespace {

const Screen<Btl00_TOP_View, Btl00_TOP_Controller> kBtl00TOP{"Btl00_TOP"};

}  // namespace

}  // namespace seirinki::XdGUI

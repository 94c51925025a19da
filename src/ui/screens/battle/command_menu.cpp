/*
 * Builds the battle's command buttons, slides them in and keeps them in line with the state of the
 * battle. The view makes one button for each entry of `command_buttons`, locks some by the flags
 * of the phase and gives each a `Slide`. Once per frame the controller advances the slides,
 * reports when the buttons can be pressed, and redraws the speed, the row and the cursor only when
 * they differ from what it last showed. A command's number and its button's index in `buttons_`
 * are different things, and `button_of` translates between them.
 */
#include "ui/screens/battle/command_menu.h"

#include <algorithm>
#include <array>
#include <string>

#include "battle/commands/menu.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/view/inspected_enemy.h"
#include "common/easing.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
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

/// The appearance of a command's button. `kButtonStyles` is in the order of the commands.
struct ButtonStyle {
    const char* object;
    // Empty for the speed button, which shows an image instead; see `add_button`.
    std::string_view label;
    bool is_action = true;  ///< whether the button is in the group of actions
};
// `add_button` and `place_buttons` use a command's number as the index here, so a row inserted in
// the middle would change the look of all later commands.
constexpr std::array<ButtonStyle, 11> kButtonStyles{{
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

// A slide whose `frame` has this value has arrived and is no longer moved.
constexpr int kSlideFrames = 12;

/// Moves the group of actions to the left side and the other buttons to the right side.
void exchange_sides(const Mapper& screen) {
    Layout::mirror(*screen.get<rt::ui::Box>("btl_command"));
    Layout::mirror(*screen.get<rt::ui::Box>("btl_command2"));
    // The other buttons aren't inside the two groups, so mirroring the groups doesn't move them.
    for (const ButtonStyle& style : kButtonStyles) {
        if (!style.is_action) Layout::mirror(*screen.get<rt::ui::Box>(style.object));
    }
}

}  // namespace

void Btl00_TOP_View::Initialize(const Mapper& screen) {
    const int flags = Bridge::GetPhase(app, Layer);  // see `menu_flag`
    // A party of six has its own group of buttons, which includes the formations.
    screen.object("btl_command")->set_active(!app.IsBtlUseJinkei);
    screen.object("btl_command2")->set_active(app.IsBtlUseJinkei);
    if (get(app, saved::option_commands_left)) exchange_sides(screen);
    // The calls below look buttons up by command, so the buttons have to be made first.
    for (const int command : command_buttons(app)) add_button(screen, command);
    GameSpeedImgChg(Bridge::Battle::GameSpeed(app));
    // If the screen for formations isn't implemented, its button is greyed out, as on all other
    // screens.
    const bool has_formations = Bridge::has_screen(app, EPrefab::Menu09_Jinkei);
    set_locked(menu_command::change_row, flags & menu_flag::no_row_change);
    set_locked(menu_command::skill, flags & menu_flag::no_skills);
    set_locked(menu_command::break_skill, flags & menu_flag::no_skills);
    set_locked(menu_command::item, flags & menu_flag::no_items);
    set_locked(menu_command::formation, !has_formations || flags & menu_flag::no_formations);
    set_locked(menu_command::escape, flags & menu_flag::no_escape);
    // This comes after `exchange_sides`, because the position that a button has now is taken as
    // the end of its slide.
    place_buttons(flags & menu_flag::slides_in);
}

void Btl00_TOP_View::add_button(const Mapper& screen, int command) {
    const ButtonStyle& style = kButtonStyles[command];
    const std::string group = app.IsBtlUseJinkei ? "btl_command2/" : "btl_command/";
    rt::Object& object = *screen.object(style.is_action ? group + style.object : style.object);
    // The size before the insertion is the new button's place in `buttons_`. It is also the
    // button's id, so a click sends this index to the battle and not the command's number.
    const int index = static_cast<int>(buttons_.size());
    const bool has_icon = command == menu_command::speed;
    auto& button = buttons_.emplace_back(std::make_unique<UiButton>(
        app, object, index, UiButtonMode{.isBtnText = !has_icon, .isEmojiBtn = has_icon}));
    if (!has_icon) button->SetText(style.label);
    button->SetOnClickListener([this](int id) { Bridge::Battle::SetSelectCommand(app, id); });
}

UiButton* Btl00_TOP_View::button_of(int command) {
    // A negative index stands for a command that has no button in this battle.
    const int index = GetBtlIdxChg(app, command);
    return index < 0 ? nullptr : buttons_[index].get();
}

void Btl00_TOP_View::set_locked(int command, bool locked) {
    if (UiButton* button = button_of(command)) button->SetGrayDown(locked);
}

/// Places the buttons, or makes them slide in one after the other in each group.
void Btl00_TOP_View::place_buttons(bool should_slide_in) {
    constexpr float kSlideDistance = 100;
    const bool actions_are_left = get(app, saved::option_commands_left);
    int action_count = 0, other_count = 0;
    for (std::size_t i = 0; i < buttons_.size(); ++i) {
        // Button `i` was made from entry `i` of `command_buttons`, so the same index leads back to
        // its command.
        const bool is_action = kButtonStyles[command_buttons(app)[static_cast<int>(i)]].is_action;
        // The actions are on one side of the screen, the other buttons on the opposite side.
        const bool is_left = is_action ? actions_are_left : !actions_are_left;
        Slide& slide = slides_.emplace_back();
        slide.box = rt::ui::box_of(*buttons_[i]->Root());
        slide.end = slide.box->position.x;
        // Buttons start further out on their own side: with an end of 40, a left button starts at
        // -60 and a right one at 140.
        slide.start = slide.end + (is_left ? -kSlideDistance : kSlideDistance);
        int& group_count = is_action ? action_count : other_count;
        if (should_slide_in) {
            // Each group counts for itself. The first button of both groups starts at once, the
            // second one frame later, and so on.
            slide.delay_frames = group_count;
            slide.box->position.x = slide.start;
        } else {
            // Counts as arrived, so `ButtonPositionMove` skips it and the menu can be used from
            // the first frame.
            slide.frame = kSlideFrames;
        }
        ++group_count;
    }
}

bool Btl00_TOP_View::ButtonPositionMove() {
    constexpr float kOvershoot = 2;
    constexpr int kClickableFrame = kSlideFrames / 2;
    // The speed of the battle shortens both the delay and the slide. With a step of 2, a delay of
    // 3 takes two calls (3, 1, 0) and the slide itself six more.
    const int step = battle_speed(app);
    bool all_clickable = true;
    for (Slide& slide : slides_) {
        if (slide.frame == kSlideFrames) continue;
        if (slide.delay_frames > 0)
            slide.delay_frames = std::max(0, slide.delay_frames - step);
        else
            slide.frame = std::min(kSlideFrames, slide.frame + step);
        // During the delay `frame` stays 0, which holds the button at its start. The easing then
        // runs slightly past the end and comes back.
        slide.box->position.x = Easing::BackOut(static_cast<float>(slide.frame), kSlideFrames,
                                                slide.start, slide.end, kOvershoot);
        // A button counts from frame 6 of 12 on. One button that is still waiting or has just
        // started keeps the whole menu from being ready.
        all_clickable &= slide.frame >= kClickableFrame;
    }
    return all_clickable;
}

void Btl00_TOP_View::GameSpeedImgChg(int speed) {
    constexpr int kFirstSpeedImage = 39;
    // The images for the speeds follow one another: speed 0 is image 39, speed 1 is image 40.
    button_of(menu_command::speed)->SetTextImg(kFirstSpeedImage + speed);
}

void Btl00_TOP_View::SetButtonActive(int index, bool active) {
    // `update_cursor` passes -1 before the first cursor is shown, and that must have no effect.
    if (index < 0 || index >= static_cast<int>(buttons_.size())) return;
    buttons_[index]->SetCursor(active);
}

void Btl00_TOP_View::SetNarabiGrayDown(bool gray) { set_locked(menu_command::change_row, gray); }

void Btl00_TOP_View::show_row(int row) {
    constexpr std::array<std::string_view, 3> kRowLabels{"隊列　前", "隊列　中", "隊列　後"};
    // The row is used directly as an index, so it has to be 0, 1 or 2, from front to rear.
    button_of(menu_command::change_row)->SetText(kRowLabels[static_cast<std::size_t>(row)]);
}

void Btl00_TOP_View::Run() {
    for (const auto& button : buttons_) button->Run();
}

void Btl00_TOP_Controller::Setup() {
    constexpr int kNoEnemy = -1;
    inspect_enemy(app, kNoEnemy);
    // `Initialize` has already shown the current speed. Remembering it here makes `Run` react only
    // to later changes.
    speed_ = Bridge::Battle::GameSpeed(app);
    InputFocus::FocusClear(app);
    UiButton& speed = *view().button_of(menu_command::speed);
    // The key sends the same id as a tap on the speed button. The id is copied into the callback
    // because `speed` is a local reference.
    InputFocus::SetSpecialKeyActionSet(
        app, [this, id = speed.Id] { Bridge::Battle::SetSelectCommand(app, id); },
        InputFocus::SPECIAL_KEY_L, Layer, speed.Root());
}

void Btl00_TOP_Controller::Run() {
    handle_enemy_taps(app);
    const bool are_buttons_clickable = view().ButtonPositionMove();
    // `buttons_arrived_` makes this happen once per menu, although the slides go on to their ends
    // afterwards.
    if (are_buttons_clickable && !buttons_arrived_) {
        buttons_arrived_ = true;
        app.isBtlCommandMove = false;  // the battle takes commands from now on
    }
    if (const int speed = Bridge::Battle::GameSpeed(app); speed != speed_) {
        speed_ = speed;
        view().GameSpeedImgChg(speed);
    }
    const int actor = acting_battler(app), row = app.btl_chr_pos[actor];
    // The label keeps its last text while the acting battler isn't a player. As `row_` starts at
    // -1, the first valid row is always written.
    if (IsBtlPlayer(app, actor) && row != row_) {
        row_ = row;
        view().show_row(row);
    }
    if (Driver::state(app).KeyInputFlag) update_cursor();
    view().Run();
}

void Btl00_TOP_Controller::update_cursor() {
    if (app.BtlComCur == cursor_) return;
    // The old cursor is removed before `cursor_` changes, since its index is known only until
    // then.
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

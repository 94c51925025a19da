/*
 * Lets the player set the options of a new game and start it. Each option is a row with arrows,
 * numbered from 0, and the start button has the next number, so `cursor_` can stand for either.
 * Key focus, taps and arrows all lead to `select_button` or `step_value`, which keep the cursor,
 * the focus and the description in step. The values themselves are kept behind `Start`, and the
 * rows show what it returns.
 */
#include "ui/screens/system/start_settings.h"

#include "messages/system.h"
#include "platform/saves.h"
#include "state/game_lib.h"
#include "ui/data/start_options.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

namespace Start = Info::Start;

void Title06_newgame00_Controller::Initialize() {
    for (rt::Object* copy : Layout::make_copies(screen(), "select_data", Start::Max())) {
        const Mapper parts(*copy);
        // Taken before the new row is added, so the id of a button equals its index in `rows_`.
        // Other methods index `rows_` by that id.
        const int row = static_cast<int>(rows_.size());
        parts.get<rt::ui::Text>("name")->text = Start::GetName(row);
        UiButtonArrow& button = *rows_.emplace_back(
            std::make_unique<UiButtonArrow>(app, *parts.object("value_button"), row));
        button.SetText(Start::GetValue(app, row));
        button.SetCursor(false);
        button.SetOnClickListener([this](int id) { on_button_pressed(id); });
        button.SetOnClickListenerL([this](int id) { step_value(id, -1); });
        button.SetOnClickListenerR([this](int id) { step_value(id, 1); });
    }
    cursor_ = Start::Max();  // the start button comes after the rows
    start_ = std::make_unique<UiButton>(app, *screen().object("kettei_sc_button"), cursor_);
    start_->SetOnClickListener([this](int id) { on_button_pressed(id); });
    // The start button is selected from the beginning, so a single press on it is enough to start
    // with the values as they are.
    start_->SetCursor(true);
    show_description();
}

void Title06_newgame00_Controller::Setup() {
    // The order matters here: the list contains just the rows while the left and right keys are
    // connected. The start button joins afterwards, for the focus and the up and down keys.
    auto buttons = InputFocus::widgets_of(rows_);
    InputFocus::ButtonKeyFuncDirChkLR(buttons, [this](bool right) {
        // A tap may have selected the start button, which has no value that these keys could
        // change.
        if (cursor_ < Start::Max()) step_value(cursor_, right ? 1 : -1);
        return false;  // the focus stays on the row
    });
    buttons.push_back(start_.get());
    InputFocus::SetFocusAdd(app, Layer, buttons, [this](int button) { select_button(button); });
    InputFocus::ButtonKeyConnectUD(buttons);
    InputFocus::FocusSet(app, start_.get(), Bridge::IsKeyInput(app));
    Bridge::BackBtn::Init(app);
}

void Title06_newgame00_Controller::Run() {
    for (const auto& row : rows_) row->Run();
    start_->Run();
}

// Moves the selection to one button and clears it on the others. `cursor_` has to be set first,
// because `show_description` reads it.
void Title06_newgame00_Controller::select_button(int button) {
    cursor_ = button;
    for (const auto& row : rows_) row->SetCursor(row->Id == button);
    start_->SetCursor(start_->Id == button);
    // After a tap, the keys continue from the tapped button.
    ISelectable* focused_button = start_.get();
    if (button < Start::Max()) focused_button = rows_[button].get();
    constexpr bool kShowsCursor = false;  // `SetCursor` has already done that
    InputFocus::FocusSet(app, focused_button, kShowsCursor);
    show_description();
}

/// Handles a press on a button. The first press selects the button. The next press changes the
/// value or starts the game.
void Title06_newgame00_Controller::on_button_pressed(int button) {
    if (button != cursor_) {
        Bridge::Sound::PlaySe(app, ESound::Select);
        return select_button(button);
    }
    // Pressing a selected row works like its right arrow. `step_value` plays the sound itself, so
    // none is played here.
    if (button < Start::Max()) return step_value(button, 1);
    Bridge::Sound::PlaySe(app, ESound::OK);
    // Without progress that exists only in the automatic save, the game starts at once. Otherwise
    // this method returns with the question open, and the callback starts the game.
    if (!has_progress_only_in_autosave(app)) return start_game();
    Bridge::ask_question(
        app, this,
        {.text = message::new_game_replaces_automatic_save, .answers = {"始める", "やめておく"}},
        [this] { start_game(); });
}

void Title06_newgame00_Controller::start_game() {
    // Set before the screen ends, to mark that the player confirmed. `Back` ends the screen
    // without setting it.
    app.startOptionIdx = Start::confirmed;
    Bridge::XdGUIEnd(app);
}

void Title06_newgame00_Controller::step_value(int row, int by) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // An arrow can be tapped on a row that isn't selected yet. Selecting it also writes the
    // description, but before the value changes, so the description is written again at the end.
    if (row != cursor_) select_button(row);
    Start::Step(app, row, by);
    rows_[row]->SetText(Start::GetValue(app, row));
    show_description();
}

void Title06_newgame00_Controller::show_description() {
    // `cursor_` may equal `Start::Max()`, so the start button needs a heading and a sentence too.
    const auto [heading, sentence] = Start::GetSetumei(app, cursor_);
    screen().get<rt::ui::Text>("heading")->text = heading;
    screen().get<rt::ui::Text>("setumei")->text = sentence;
}

bool Title06_newgame00_Controller::Back() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    Bridge::SetFadeSpeed(app, Driver::FadeSpdEnd);
    Bridge::XdGUIEnd(app, ETransition::FadeLayer);
    return true;
}

namespace {

const Screen<Title06_newgame00_Controller> kTitle06newgame00{"Title06_newgame00"};

}  // namespace

}  // namespace seirinki::XdGUI

#include "ui/screens/system/start_settings.h"

#include "platform/saves.h"
#include "say/system.h"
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
    for (rt::Object* copy : Layout::make_copies(screen(), "select_data", Start::Max(), true)) {
        const Mapper parts(*copy);
        const int row = static_cast<int>(rows_.size());
        parts.get<rt::ui::Text>("name")->text = Start::GetName(row);
        UiButtonArrow& button = *rows_.emplace_back(
            std::make_unique<UiButtonArrow>(app, *parts.object("value_button"), row));
        button.SetText(Start::GetValue(app, row));
        button.SetCursor(false);
        button.SetOnClickListener([this](int id) { press(id); });
        button.SetOnClickListenerL([this](int id) { step(id, -1); });
        button.SetOnClickListenerR([this](int id) { step(id, 1); });
    }
    cursor_ = Start::Max();
    start_ = std::make_unique<UiButton>(app, *screen().object("kettei_sc_button"), cursor_);
    start_->SetOnClickListener([this](int id) { press(id); });
    start_->SetCursor(true);
    tell();
}

void Title06_newgame00_Controller::Setup() {
    auto buttons = InputFocus::widgets_of(rows_);
    InputFocus::ButtonKeyFuncDirChkLR(buttons, [this](bool right) {
        // A tap may have selected the start button, which has no value that these keys could
        // change.
        if (cursor_ < Start::Max()) step(cursor_, right ? 1 : -1);
        return false;
    });
    buttons.push_back(start_.get());
    InputFocus::SetFocusAdd(app, Layer, buttons, [this](int button) { select(button); });
    InputFocus::ButtonKeyConnectUD(buttons);
    InputFocus::FocusSet(app, start_.get(), Bridge::IsKeyInput(app));
    Bridge::BackBtn::Init(app, false);
}

void Title06_newgame00_Controller::Run() {
    for (const auto& row : rows_) row->Run();
    start_->Run();
}

void Title06_newgame00_Controller::select(int button) {
    cursor_ = button;
    for (const auto& row : rows_) row->SetCursor(row->Id == button);
    start_->SetCursor(start_->Id == button);
    // After a tap, the keys continue from the tapped button.
    ISelectable* marked = start_.get();
    if (button < Start::Max()) marked = rows_[button].get();
    InputFocus::FocusSet(app, marked, false);
    tell();
}

/// Handles a press on a button. The first press selects the button. The next press changes the
/// value or starts the game.
void Title06_newgame00_Controller::press(int button) {
    if (button != cursor_) {
        Bridge::Sound::PlaySe(app, ESound::Select);
        return select(button);
    }
    if (button < Start::Max()) return step(button, 1);
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (!only_saved_by_itself(app)) return begin();
    Bridge::ask(
        app, this,
        {.text = say::new_game_replaces_automatic_save, .answers = {"始める", "やめておく"}},
        [this] { begin(); });
}

void Title06_newgame00_Controller::begin() {
    app.startOptionIdx = Start::confirmed;
    Bridge::XdGUIEnd(app);
}

void Title06_newgame00_Controller::step(int row, int by) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (row != cursor_) select(row);
    Start::Step(app, row, by);
    rows_[row]->SetText(Start::GetValue(app, row));
    tell();
}

void Title06_newgame00_Controller::tell() {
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

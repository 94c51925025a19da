/*
 * Lets the player change a character's name, either in a text field over the old name or with a
 * table of letters. Both start from `name_` and write their result back to it, while the name in
 * the game changes only in `confirm`. `is_typing_` is true while the text field is open. During
 * that time the typed text is in the field and not in `name_`, so `end_typing` must run before the
 * name is stored or passed to the table.
 */
#include "ui/screens/party/rename.h"

#include "messages/party.h"
#include "party/names.h"
#include "runtime/devices.h"
#include "runtime/ui/box.h"
#include "state/game_system.h"
#include "ui/framework/bridge.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/key_input.h"
#include "ui/framework/pages.h"
#include "ui/framework/sound.h"
#include "ui/framework/text_input.h"
#include "ui/screens/parts/profile.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// Whether the player needs the table of letters: a gamepad has no letters, and a device with a
/// touch screen may have no keyboard.
bool needs_letter_table(const GameLib& app) {
    // If keys are in use, the gamepad alone decides. Otherwise the table is needed if there are
    // touches and no keyboard has been used. Without device data the answer is false.
    if (Bridge::IsKeyInput(app)) return Bridge::KeyInput::is_gamepad_active(app);
    const rt::Devices* devices = app.sys->devices;
    return devices && !devices->touches().empty() && !devices->keyboard_used();
}

}  // namespace

void Rename::Initialize() {
    UtilityUI::SetTitleText(screen(), "名前変更");
    constexpr std::size_t kCharacterParam = 1;  // after the member's position
    const std::vector<int> param = Bridge::GetParamArray(app, Layer);
    // The parameters {2, 7} give character 7, while {2} alone gives character 0.
    character_ = param.size() > kCharacterParam ? param[kCharacterParam] : 0;
    name_ = get_chr_name(app, character_);
    portrait_ = std::make_unique<StatusPortrait>(app, screen());
    portrait_->Show(character_);
    show_profile(app, screen(), character_);
    enum ButtonId : int { kConfirm, kEdit };
    edit_button_ = std::make_unique<UiButton>(app, *screen().object("w140_YN_button_2L"), kEdit);
    confirm_button_ =
        std::make_unique<UiButton>(app, *screen().object("w140_YN_button_2R"), kConfirm);
    letters_ = std::make_unique<LetterTable>(app, screen(), Layer);
    letters_->on_closed = [this](std::string name) {
        // An empty result keeps the previous name.
        if (!name.empty()) name_ = std::move(name);
        show_name();
        InputFocus::FocusSet(app, confirm_button_.get(), Bridge::IsKeyInput(app));
    };
    show_name();
}

void Rename::Setup() {
    // The first press starts the typing, and a press during the typing switches to the table of
    // letters. `show_name` changes the label of the button to match.
    edit_button_->SetOnClickListener([this](int) {
        if (is_typing_) {
            open_letter_table();
        } else {
            start_typing();
        }
    });
    confirm_button_->SetOnClickListener([this](int) { confirm(); });
    screen().get<rt::ui::Button>("name_chg_button")->on_click.add(while_alive(this, [this] {
        start_typing();
    }));
    const InputFocus::Widgets buttons{edit_button_.get(), confirm_button_.get()};
    InputFocus::SetFocusAdd(app, Layer, buttons);
    InputFocus::ButtonKeyConnectLR(buttons);
    InputFocus::FocusSet(app, edit_button_.get(), Bridge::IsKeyInput(app));
}

void Rename::show_name() {
    screen().get<rt::ui::Text>("name_box/TEXT1")->text = name_;
    // The text field covers this text, so it is hidden during the typing.
    screen().object("name_box/TEXT1")->set_active(!is_typing_);
    edit_button_->SetText(is_typing_ ? "文字を選ぶ" : "名前を入力");
}

void Rename::start_typing() {
    // `name_chg_button` can lead here during the typing, too. Starting again would pass the old
    // `name_` to the field in place of the typed text.
    if (is_typing_) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (needs_letter_table(app)) return open_letter_table();
    is_typing_ = true;
    confirm_button_->SetCursor(false);
    show_name();
    auto& box = *screen().get<rt::ui::Box>("name_box");
    Bridge::TextInit(app, view()->GetScreenRect(box), name_);
    TextInput::OnInputField2(app);
}

void Rename::open_letter_table() {
    // This moves the typed text to `name_`, so that the table starts with it.
    if (is_typing_) end_typing();
    letters_->Open(name_);
}

void Rename::end_typing() {
    TextInput::OffInputField2(app);  // an empty field restores the original name
    TextInput::CheckString2(app);
    // The text is read after the check and before `Delete` discards the input.
    name_ = TextInput::InputText2(app);
    TextInput::Delete(app);
    is_typing_ = false;
    show_name();
    InputFocus::FocusSet(app, confirm_button_.get(), Bridge::IsKeyInput(app));
    // The cursor also shows mouse users that the name isn't confirmed yet, and that Enter confirms
    // it.
    confirm_button_->SetCursor(true);
}

void Rename::Run() {
    edit_button_->Run();
    confirm_button_->Run();
    portrait_->Run();
    letters_->Run();
    // The listeners of the buttons may have ended the typing in this same frame, so the flag is
    // tested after they have run.
    if (!is_typing_) return;
    TextInput::CheckString2(app);
    if (TextInput::EndFlag(app)) end_typing();
}

/// Handles the back key. While the player is typing, it only ends the typing. A name that wasn't
/// confirmed is discarded.
bool Rename::Back() {
    if (letters_->is_open()) {
        Bridge::Sound::PlaySe(app, ESound::Cancel);
        letters_->Close();
        return true;
    }
    // Returning false leaves the key to the caller, as there is nothing here to close.
    if (!is_typing_) return false;
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    // The typed text stays in `name_`, and the player can still confirm it.
    end_typing();
    return true;
}

void Rename::confirm() {
    // Without this, a press during the typing would store the name from before the typing.
    if (is_typing_) end_typing();
    Bridge::Sound::PlaySe(app, ESound::OK);
    // If the name is refused, the page stays open and `name_` keeps the refused text, so the
    // player can correct it.
    if (!set_chr_name(app, character_, name_))
        return show_message(message::name_of_one_to_five, [this] { start_typing(); });
    const bool was_page = Bridge::leave_page(app);
    if (!was_page) Bridge::XdGUIEnd(app, ETransition::FadeLayer);  // an event has opened the screen
}

// The page can be closed during the typing, before `end_typing` has deleted the input.
void Rename::DestroyBegin() { TextInput::Delete(app); }

namespace {

const Screen<Rename> kDialogStatusName02{"Dialog_Status_Name02"};

}  // namespace

}  // namespace seirinki::XdGUI

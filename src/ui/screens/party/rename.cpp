#include "ui/screens/party/rename.h"

#include "party/names.h"
#include "runtime/devices.h"
#include "runtime/ui/box.h"
#include "say/party.h"
#include "state/game_system.h"
#include "ui/framework/bridge.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/key_input.h"
#include "ui/framework/pages.h"
#include "ui/framework/sound.h"
#include "ui/framework/text_input.h"
#include "ui/framework/titles.h"
#include "ui/screens/parts/profile.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// Whether the player needs the table of letters: a gamepad has no letters, and a device with a
/// touch screen may have no keyboard.
bool needs_table(const GameLib& app) {
    if (Bridge::IsKeyInput(app)) return Bridge::KeyInput::is_pad(app);
    const rt::Devices* devices = app.sys->devices;
    return devices && !devices->touches().empty() && !devices->keyboard_used();
}

}  // namespace

void Rename::Initialize() {
    UtilityUI::SetTitleText(screen(), "名前変更");
    const std::vector<int> param = Bridge::GetParamArray(app, Layer);
    character_ = param.size() > 1 ? param[1] : 0;
    name_ = get_chr_name(app, character_);
    portrait_ = std::make_unique<StatusPortrait>(app, screen());
    portrait_->Show(character_);
    show_profile(app, screen(), character_);
    change_ = std::make_unique<UiButton>(app, *screen().object("w140_YN_button_2L"), 1);
    take_ = std::make_unique<UiButton>(app, *screen().object("w140_YN_button_2R"), 0);
    letters_ = std::make_unique<LetterTable>(app, screen(), Layer);
    letters_->on_done = [this](std::string name) {
        if (!name.empty()) name_ = std::move(name);
        show();
        InputFocus::FocusSet(app, take_.get(), Bridge::IsKeyInput(app));
    };
    show();
}

void Rename::Setup() {
    change_->SetOnClickListener([this](int) { typing_ ? choose_letters() : type(); });
    take_->SetOnClickListener([this](int) { confirm(); });
    screen().get<rt::ui::Button>("name_chg_button")->on_click.add(while_alive(this, [this] {
        type();
    }));
    const InputFocus::Widgets buttons{change_.get(), take_.get()};
    InputFocus::SetFocusAdd(app, Layer, buttons);
    InputFocus::ButtonKeyConnectLR(buttons);
    InputFocus::FocusSet(app, change_.get(), Bridge::IsKeyInput(app));
}

void Rename::show() {
    screen().get<rt::ui::Text>("name_box/TEXT1")->text = name_;
    screen().object("name_box/TEXT1")->set_active(!typing_);
    change_->SetText(typing_ ? "文字を選ぶ" : "名前を入力");
}

void Rename::type() {
    if (typing_) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (needs_table(app)) return choose_letters();
    typing_ = true;
    take_->SetCursor(false);
    show();
    auto& box = *screen().get<rt::ui::Box>("name_box");
    Bridge::TextInit(app, view()->GetScreenRect(box, false), name_);
    TextInput::OnInputField2(app);
}

void Rename::choose_letters() {
    if (typing_) end_typing();
    letters_->Open(name_);
}

void Rename::end_typing() {
    TextInput::OffInputField2(app);  // an empty field restores the original name
    TextInput::CheckString2(app);
    name_ = TextInput::InputText2(app);
    TextInput::Delete(app);
    typing_ = false;
    show();
    InputFocus::FocusSet(app, take_.get(), Bridge::IsKeyInput(app));
    // The cursor also shows mouse users that the name isn't confirmed yet, and that Enter confirms
    // it.
    take_->SetCursor(true);
}

void Rename::Run() {
    change_->Run();
    take_->Run();
    portrait_->Run();
    letters_->Run();
    if (!typing_) return;
    TextInput::CheckString2(app);
    if (TextInput::EndFlag(app)) end_typing();
}

/// Handles the back key. While the player is typing, it only ends the typing. A name that wasn't
/// confirmed is discarded.
bool Rename::Back() {
    if (letters_->open()) {
        Bridge::Sound::PlaySe(app, ESound::Cancel);
        letters_->Close();
        return true;
    }
    if (!typing_) return false;
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    end_typing();
    return true;
}

void Rename::confirm() {
    if (typing_) end_typing();
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (!set_chr_name(app, character_, name_))
        return say(say::name_of_one_to_five, [this] { type(); });
    if (!Bridge::leave_page(app)) Bridge::XdGUIEnd(app, ETransition::FadeLayer);
}

void Rename::DestroyBegin() { TextInput::Delete(app); }

namespace {

const Screen<Rename> kDialogStatusName02{"Dialog_Status_Name02"};

}  // namespace

}  // namespace seirinki::XdGUI

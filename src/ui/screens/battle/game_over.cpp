/*
 * Shows hints and choices after a defeat and starts the fade-out once a choice is confirmed. The
 * view fills the texts and makes the buttons, and the controller then links them for keys and
 * clicks. Clicks and the back key share `OnClickButton`, which either explains why a choice is
 * greyed out or asks for confirmation. Only `accept_choice` ends the choosing, and it sets
 * `has_chosen_` so that later input is ignored.
 */
#include "ui/screens/battle/game_over.h"

#include <string>
#include <utility>

#include "battle/flow/game_over.h"
#include "state/game_lib.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

void Btl03_GameOver_View::Initialize(const Mapper& screen) {
    const auto write = [&](const std::string& path, std::string_view text) {
        screen.get<rt::ui::Text>(path)->text = std::string(text);
    };
    const auto hints = GetBtlGameOverHintText(app);
    for (std::size_t i = 0; i < hints.size(); ++i) {
        // The text objects count from 1: the first hint goes to `TEXT1`.
        write("advice_data/TEXT" + std::to_string(i + 1), hints[i]);
    }
    write("item_data_text", GetGameOverItemText(app));
    const auto names = GetGameOverButtonText(app);
    for (std::size_t i = 0; i < names.size(); ++i) {
        // One number serves as the suffix of the object's name, as the button's id and as the
        // choice that the battle code is asked about.
        const int choice = static_cast<int>(i);
        rt::Object& button = *screen.object("game_over_button" + std::to_string(choice));
        choices.push_back(std::make_unique<UiButton>(app, button, choice));
        choices.back()->SetText(names[i]);
        choices.back()->SetGrayDown(IsGameOverGrayDown(app, choice));
    }
}

void Btl03_GameOver_Controller::Setup() {
    const auto buttons = InputFocus::widgets_of(view().choices);
    InputFocus::SetFocusAdd(app, Layer, buttons);
    InputFocus::ButtonKeyConnectUD(buttons);
    std::size_t first = 0;  // the first choice that isn't greyed out
    while (first + 1 < buttons.size() && IsGameOverGrayDown(app, static_cast<int>(first))) ++first;
    InputFocus::FocusSet(app, buttons[first], Driver::state(app).KeyInputFlag);
    for (const auto& button : view().choices) {
        button->SetOnClickListener([this](int choice) { OnClickButton(choice); });
    }
}

void Btl03_GameOver_Controller::Run() {
    for (const auto& button : view().choices) button->Run();
}

void Btl03_GameOver_Controller::OnClickButton(int choice) {
    // The buttons keep running after the confirmation, and another click must not ask again.
    if (has_chosen_) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    // This applies to the back key as well: if giving up is greyed out, the player gets the
    // message and no question.
    if (IsGameOverGrayDown(app, choice)) {
        return show_message(std::string(GetGrayDownDialog(app)));
    }
    const auto [consequence, confirmation] = GetGameOverSelectText(app, choice);
    std::string question = std::string(consequence) + '\n' + std::string(confirmation);
    // Insert a line break after the first clause of the question.
    constexpr std::string_view kComma = "、";
    if (const std::size_t comma = question.find(kComma); comma != question.npos) {
        // Positions in the string are bytes, and the comma takes several of them in UTF-8. Adding
        // its full size puts the break behind the character and not inside it.
        question.insert(comma + kComma.size(), 1, '\n');
    }
    // The cursor starts on "yes" only for retrying the battle, because the player loses nothing by
    // that.
    const bool is_retry = choice == game_over_choice::retry;
    Bridge::ask_question(app, this, {.text = std::move(question), .is_harmless = is_retry},
                         [this] { accept_choice(); });
}

void Btl03_GameOver_Controller::accept_choice() {
    // Set on confirmation and not on the click, so a player who declines can still choose
    // something else.
    has_chosen_ = true;
    SetGameOverFadeOut(app);
}

/// Handles the back key. It means giving up, which has to be confirmed as well.
void Btl03_GameOver_Controller::RecieveCommand(ECommand command, int) {
    if (command == ECommand::Back && has_view()) OnClickButton(game_over_choice::give_up);
}

namespace {

const Screen<Btl03_GameOver_View, Btl03_GameOver_Controller> kBtl03GameOver{"Btl03_GameOver"};

}  // namespace

}  // namespace seirinki::XdGUI

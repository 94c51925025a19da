/*
 * Keeps buttons and their actions in two lists with the same index, which is also the button's id.
 * Taps and the Y key go through `press`, which either moves the selection or runs the action;
 * moves of the focus arrive through the callback set in `take_focus`. Both update `selected_`,
 * where the focus starts the next time.
 */
#include "ui/screens/activities/button_grid.h"

#include "ui/framework/bridge.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

UiButtonExt& ButtonGrid::add(GameLib& app, const Mapper& mapper, std::string_view caption,
                             std::function<void()> action) {
    constexpr bool kGreysOutAllImages = true;
    const int id = static_cast<int>(buttons_.size());
    // Each button is allocated separately, so the returned reference and the listeners' pointers
    // stay valid when the list grows.
    UiButtonExt& button = *buttons_.emplace_back(
        std::make_unique<UiButtonExt>(app, *mapper.root(), id, kGreysOutAllImages));
    button.SetText(caption);
    button.SetOnClickListener([this, &app](int pressed_button) { press(app, pressed_button); });
    actions_.push_back(std::move(action));
    return button;
}

void ButtonGrid::take_focus(GameLib& app, int columns, int first) {
    if (first >= 0) selected_ = first;
    const auto widgets = InputFocus::widgets_of(buttons_);
    InputFocus::SetFocusAdd(app, screen_.Layer, widgets, [this](int button) {
        selected_ = button;
        if (on_select) on_select(button);
    });
    InputFocus::ButtonKeyConnectAll(widgets, columns);
    // Needs at least one button and a `selected_` within the list; neither is checked.
    InputFocus::FocusSet(app, widgets[selected_], Bridge::IsKeyInput(app));
    if (on_select) select(selected_);
}

void ButtonGrid::bind_y_key(GameLib& app) {
    // Follows the same rule as a tap: with `on_select` set and another button selected, the first
    // press only selects button 0.
    InputFocus::SetSpecialKeyActionSet(
        app, [this, &app] { press(app, 0); }, InputFocus::SPECIAL_KEY_Y, screen_.Layer,
        (*this)[0].Root());
}

void ButtonGrid::animate_cursor() { (*this)[selected_].Run(); }

void ButtonGrid::press(GameLib& app, int button) {
    // With button 0 selected, a tap on 2 selects it and a second tap runs its action. Without
    // `on_select`, the first tap does.
    if (on_select && button != selected_) {
        Bridge::Sound::PlaySe(app, ESound::Select);
        // When the player switches to keys, the cursor starts on this button.
        constexpr bool kShowsCursor = false;
        InputFocus::FocusSet(app, buttons_[button].get(), kShowsCursor);
        return select(button);
    }
    selected_ = button;
    Bridge::Sound::PlaySe(app, ESound::OK);
    actions_[button]();
}

void ButtonGrid::select(int button) {
    selected_ = button;
    // Goes through all buttons, so the previous one loses its cursor without being remembered.
    for (const auto& each : buttons_) each->SetCursor(each->Id == button);
    on_select(button);
}

}  // namespace seirinki::XdGUI

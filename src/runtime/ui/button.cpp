/*
 * Shows on an image whether a button is held, and passes clicks on to listeners while the button
 * is interactable.
 */
#include "runtime/ui/button.h"

namespace rt::ui {

void Button::on_created() {
    if (!state_image) state_image = object().get<Image>();
}

void Button::handle_click(const Pointer&) {
    if (interactable) on_click.call();
}

void Button::show_pressed(bool is_pressed) {
    // A release is accepted even if the button was disabled while held, so its normal look
    // returns.
    if (!state_image || (is_pressed && !interactable)) return;
    constexpr Colour kPressedTint{0.78f, 0.78f, 0.78f, 1};
    if (transition == Transition::tint)
        state_image->state_tint = is_pressed ? kPressedTint : Colour();
    if (transition != Transition::swap || !pressed_sprite) return;
    // A second press without a release must not save the pressed sprite as the normal one.
    if (is_pressed && !normal_sprite_)
        normal_sprite_ = std::exchange(state_image->sprite, pressed_sprite);
    if (!is_pressed && normal_sprite_) state_image->sprite = std::exchange(normal_sprite_, nullptr);
}

}  // namespace rt::ui

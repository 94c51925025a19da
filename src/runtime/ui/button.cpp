#include "runtime/ui/button.h"

namespace rt::ui {

void Button::created() {
    if (!face) face = object().get<Image>();
}

void Button::clicked(const Pointer&) {
    if (interactable) on_click.call();
}

void Button::show_pressed(bool is_pressed) {
    if (!face || (is_pressed && !interactable)) return;
    constexpr Colour kPressedTint{0.78f, 0.78f, 0.78f, 1};
    if (transition == Transition::tint) face->state_tint = is_pressed ? kPressedTint : Colour();
    if (transition != Transition::swap || !pressed_sprite) return;
    if (is_pressed && !normal_sprite_) normal_sprite_ = std::exchange(face->sprite, pressed_sprite);
    if (!is_pressed && normal_sprite_) face->sprite = std::exchange(normal_sprite_, nullptr);
}

}  // namespace rt::ui

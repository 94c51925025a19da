#include "runtime/ui/button.h"

namespace rt::ui {

void Button::created() {
    if (!face) face = object().get<Image>();
}

void Button::clicked(const Pointer&) {
    if (interactable) on_click.call();
}

void Button::show_held(bool held) {
    if (!face || (held && !interactable)) return;
    constexpr Colour kHeld{0.78f, 0.78f, 0.78f, 1};
    if (transition == Transition::tint) face->shade = held ? kHeld : Colour();
    if (transition != Transition::swap || !held_sprite) return;
    if (held && !resting_sprite_) resting_sprite_ = std::exchange(face->sprite, held_sprite);
    if (!held && resting_sprite_) face->sprite = std::exchange(resting_sprite_, nullptr);
}

}  // namespace rt::ui

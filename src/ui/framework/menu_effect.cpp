/*
 * Holds up a screen until an effect is over. `Play` stores the callback, whose presence marks the
 * effect as playing, and `Run` waits for the effect object to disappear. `Skip` destroys it early;
 * both finish in `end`.
 */
#include "ui/framework/menu_effect.h"

#include <utility>

#include "ui/framework/driver_fades.h"
#include "ui/framework/layers.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

void MenuEffect::Play(int effect, std::function<void()> on_finished, rt::Vec2 position) {
    if (Playing()) return;
    on_finished_ = std::move(on_finished);
    effect_ = Bridge::Effect::Request(app, static_cast<int>(position.x),
                                      static_cast<int>(position.y), effect);
    Driver::SetInteractableOtherLayer(app, DialogLayer, false);
}

void MenuEffect::Run() {
    if (Playing() && !effect_) end();
}

bool MenuEffect::Skip() {
    if (!Playing()) return false;
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    if (effect_) effect_->destroy();
    end();
    return true;
}

void MenuEffect::end() {
    Driver::SetInteractableOtherLayer(app, DialogLayer, true);
    // The callback is moved out first, so that `Playing` is already false and a nested `Play`
    // isn't ignored.
    const std::function<void()> on_finished = std::exchange(on_finished_, {});
    on_finished();  // may play another effect
}

}  // namespace seirinki::XdGUI

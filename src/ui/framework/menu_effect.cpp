#include "ui/framework/menu_effect.h"

#include <utility>

#include "ui/framework/driver.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

void MenuEffect::Play(int effect, std::function<void()> then, rt::Vec2 at) {
    if (Playing()) return;
    then_ = std::move(then);
    effect_ = Bridge::Effect::Request(app, static_cast<int>(at.x), static_cast<int>(at.y), effect);
    Driver::state(app).isTabLock = true;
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
    Driver::state(app).isTabLock = false;
    std::exchange(then_, {})();
}

}  // namespace seirinki::XdGUI

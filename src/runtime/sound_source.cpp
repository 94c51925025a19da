#include "runtime/sound_source.h"

#include "runtime/machine.h"

namespace rt {

void SoundSource::created() {
    if (scene().machine) player_ = std::make_unique<Player>(scene().machine->mixer);
}

void SoundSource::play(float after) {
    due_ = scene().clock.now + static_cast<double>(after);
    if (after <= 0) update();
}

void SoundSource::update() {
    if (due_ < 0 || scene().clock.now < due_) return;
    due_ = -1;
    if (!player_ || !clip) return;
    player_->set_clip(clip);
    player_->play();
}

}  // namespace rt

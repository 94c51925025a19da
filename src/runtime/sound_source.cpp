#include "runtime/sound_source.h"

#include "runtime/machine.h"

namespace rt {

void SoundSource::created() {
    if (!scene().machine) return;
    player_ = std::make_unique<Player>(scene().machine->mixer);
    player_->set_volume(volume_);
}

void SoundSource::play(float after) {
    due_ = scene().clock.now + static_cast<double>(after);
    if (after <= 0) update();
}

void SoundSource::stop() {
    due_ = -1;
    if (player_) player_->stop();
}

void SoundSource::set_volume(float volume) {
    volume_ = volume;
    if (player_) player_->set_volume(volume);
}

void SoundSource::update() {
    if (due_ < 0 || scene().clock.now < due_) return;
    due_ = -1;
    if (!player_ || !clip) return;
    player_->set_clip(clip);
    player_->play();
}

}  // namespace rt

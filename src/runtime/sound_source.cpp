/*
 * Plays a clip at a time on the scene's clock: `play` only stores the time and `update` waits for
 * it, so another `play` before then replaces the first.
 */
#include "runtime/sound_source.h"

#include "runtime/machine.h"

namespace rt {

void SoundSource::on_created() {
    if (scene().machine) player_ = std::make_unique<Player>(scene().machine->mixer);
}

void SoundSource::play(float delay) {
    start_time_ = scene().clock.now + static_cast<double>(delay);
    if (delay <= 0) update();  // starts the sound immediately
}

void SoundSource::update() {
    if (start_time_ < 0 || scene().clock.now < start_time_) return;
    // Reset before the checks below, so a request without a player or clip is dropped, not
    // retried.
    start_time_ = -1;
    if (!player_ || !clip) return;
    player_->set_clip(clip);
    player_->play();
}

}  // namespace rt

#pragma once

#include <memory>

#include "runtime/audio/audio.h"
#include "runtime/scene.h"

namespace rt {

/// A sound that belongs to an object, such as an effect. It stops when the object is destroyed.
class SoundSource : public Component {
  public:
    explicit SoundSource(std::shared_ptr<const Clip> clip) : clip(std::move(clip)) {}
    SoundSource(const SoundSource& other)
        : Component(other), clip(other.clip), start_delay(other.start_delay) {}

    std::shared_ptr<const Clip> clip;
    /// Delay in seconds after it is first shown; below 0 = wait for `play`.
    float start_delay = -1;

    /// Plays the sound from its start after `delay` scaled seconds.
    void play(float delay = 0);

  protected:
    void on_created() override;
    void start() override {
        if (start_delay >= 0) play(start_delay);
    }
    void update() override;

  private:
    std::unique_ptr<Player> player_;  ///< null if the scene has no machine to play sounds
    double start_time_ = -1;  ///< time at which the sound starts; below 0 = no sound is pending
};

}  // namespace rt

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
        : Component(other), clip(other.clip), starts(other.starts) {}

    std::shared_ptr<const Clip> clip;
    float starts = -1;  ///< delay in seconds after it is first shown; below 0 = wait for `play`

    /// Plays the sound from its start after a delay of `after` scaled seconds.
    void play(float after = 0);

  protected:
    void created() override;
    void start() override {
        if (starts >= 0) play(starts);
    }
    void update() override;

  private:
    std::unique_ptr<Player> player_;  ///< null if the scene has no machine to play sounds
    double due_ = -1;  ///< time at which the sound starts; below 0 = no sound is pending
};

}  // namespace rt

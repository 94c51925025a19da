#pragma once

#include <memory>

#include "runtime/audio/audio.h"
#include "runtime/scene.h"

namespace rt {

/// A sound that belongs to an object, such as an effect. It ends with the object.
class SoundSource : public Component {
  public:
    explicit SoundSource(std::shared_ptr<const Clip> clip) : clip(std::move(clip)) {}
    SoundSource(const SoundSource& other)
        : Component(other), clip(other.clip), starts(other.starts) {}

    std::shared_ptr<const Clip> clip;
    float starts = -1;  ///< seconds after it was first shown; below 0 it waits for `play`

    /// Plays the sound from its start, after a delay in scaled seconds.
    void play(float after = 0);

  protected:
    void created() override;
    void start() override {
        if (starts >= 0) play(starts);
    }
    void update() override;

  private:
    std::unique_ptr<Player> player_;  ///< none where no machine mixes sound
    double due_ = -1;                 ///< when the sound begins; below 0: no sound waits
};

}  // namespace rt

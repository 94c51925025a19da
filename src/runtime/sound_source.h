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
        : Component(other), clip(other.clip), starts(other.starts), volume_(other.volume_) {}

    std::shared_ptr<const Clip> clip;
    float starts = -1;  ///< seconds after it was first shown; below 0 it waits for `play`

    /// Plays it from its start, after a while of scaled seconds.
    void play(float after = 0);
    void stop();
    float volume() const { return volume_; }
    void set_volume(float volume);

  protected:
    void created() override;
    void start() override {
        if (starts >= 0) play(starts);
    }
    void update() override;

  private:
    std::unique_ptr<Player> player_;  ///< none where no machine mixes sound
    float volume_ = 1;
    double due_ = -1;  ///< when it begins; below 0: no longer awaited
};

}  // namespace rt

#pragma once

#include <cstddef>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "runtime/files/files.h"

namespace rt {

class Voice;

/// A sound: an Ogg Vorbis file that is unpacked while it plays.
class Clip {
  public:
    /// None, and a line in the log that names it, when the bytes are no sound.
    static std::shared_ptr<const Clip> from(Bytes bytes, const std::string& name);
    static std::shared_ptr<const Clip> load(const std::filesystem::path& file);
    /// A clip for music: its file stays on the disk and is read bit by bit while it plays.
    static std::shared_ptr<const Clip> stream(const FilePlace& place);

    float seconds() const { return seconds_; }
    std::size_t size() const { return part_ ? part_->size() : bytes_.size(); }
    /// Copies bytes of the packed file from position `at`, and returns how many there were.
    std::size_t read(std::size_t at, std::span<std::byte> to) const;

  private:
    static std::shared_ptr<const Clip> checked(std::shared_ptr<Clip> clip, const std::string& name);

    Bytes bytes_;
    std::unique_ptr<FilePart> part_;
    float seconds_ = 0;
};

/// Mixes the sound of all players and sends it to the sound device. In headless runs, and when no
/// device can be had, it mixes into memory; then `advance` moves its time on.
class Mixer {
  public:
    static constexpr int kRate = 44100;  ///< frames a second, each with a left and a right sample

    enum class Output { device, memory };

    explicit Mixer(Output output = Output::memory);
    ~Mixer();
    Mixer(const Mixer&) = delete;
    Mixer& operator=(const Mixer&) = delete;

    /// Call this once a frame. It moves a mix into memory on by `seconds`, and looks for a device
    /// that was lost. A device keeps its own time.
    void advance(double seconds);
    /// Stops or resumes all sound, as when the window is hidden and shown again. On resuming, it
    /// looks for a device if there was none.
    void set_paused(bool paused);

    /// Keeps what is mixed into memory from now on, for `recording`.
    void record();
    /// What was mixed since `record`: left, right, left …, from -1 to 1.
    const std::vector<float>& recording() const;

    struct Inside;

  private:
    friend class Player;
    std::shared_ptr<Inside> inside_;
};

/// Plays one clip, which can loop, and any number of short sounds over it. All have the player's
/// volume.
class Player {
  public:
    explicit Player(Mixer& mixer);
    ~Player();
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

    const std::shared_ptr<const Clip>& clip() const { return clip_; }
    /// Changes the clip for `play`, or removes it. The clip that plays now fades out in `leaves`
    /// seconds.
    void set_clip(std::shared_ptr<const Clip> clip, float leaves = 0);
    /// Plays the clip from its start.
    void play(bool loop = false);
    /// Plays the clip in a loop, from where the loop would be after `seconds`. It fades in within
    /// `rise` seconds.
    void loop_from(double seconds, float rise);
    /// For how many seconds the clip has been playing.
    double position() const;
    /// Ends the clip and everything that `play_once` started.
    void stop();
    /// Whether the clip or a short sound can still be heard.
    bool playing() const;

    /// Plays a sound once, over whatever this player is already playing.
    void play_once(const std::shared_ptr<const Clip>& clip);

    void set_volume(float volume);

    struct Inside;

  private:
    void begin(std::shared_ptr<Voice> voice, float other_leaves);

    std::shared_ptr<const Clip> clip_;
    std::shared_ptr<Inside> inside_;
    std::shared_ptr<Mixer::Inside> mixer_;
};

}  // namespace rt

#pragma once

#include <cstddef>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "runtime/files/files.h"

namespace rt {

class Voice;

/// A sound: an Ogg Vorbis file that is decoded while it plays.
class Clip {
  public:
    /// Returns null and logs the name if the bytes are not a valid sound.
    static std::shared_ptr<const Clip> from_bytes(Bytes bytes, const std::string& name);
    static std::shared_ptr<const Clip> load(const std::filesystem::path& file);
    /// Creates a clip for music. Its file stays on disk and is read in pieces while it plays.
    static std::shared_ptr<const Clip> stream(const FileRange& range);

    float seconds() const { return seconds_; }
    std::size_t size() const { return file_part_ ? file_part_->size() : bytes_.size(); }
    /// Copies bytes of the encoded file, starting at position `at`. Returns the number of bytes
    /// copied.
    std::size_t read(std::size_t at, std::span<std::byte> to) const;

  private:
    static std::shared_ptr<const Clip> validated(std::shared_ptr<Clip> clip,
                                                 const std::string& name);

    Bytes bytes_;
    std::unique_ptr<FilePart> file_part_;
    float seconds_ = 0;
};

/// Mixes the sound of all players and sends it to the sound device. In headless runs, or if no
/// device is available, `advance` moves the sound forward in time instead, and only mixes it
/// (into memory) after a call of `record`.
class Mixer {
  public:
    /// Frames per second; a frame has a left and a right sample.
    static constexpr int kSampleRate = 44100;

    enum class Output { device, memory };

    explicit Mixer(Output output = Output::memory);
    ~Mixer();
    Mixer(const Mixer&) = delete;
    Mixer& operator=(const Mixer&) = delete;

    /// Call once per frame. Tries to reopen a lost sound device. Without a device, this also
    /// advances the sound by `seconds`; a device does so by itself.
    void advance(double seconds);
    /// Pauses or resumes all sound, for example when the window is hidden and shown again. When
    /// resuming without a device, it tries to open one.
    void set_paused(bool paused);

    /// Starts recording the sound in memory. Has no effect while there is a sound device.
    void record();
    /// Returns the samples mixed since `record`, alternating left and right, from -1 to 1.
    const std::vector<float>& recording() const;

    struct Impl;

  private:
    friend class Player;
    std::shared_ptr<Impl> impl_;
};

/// Plays one clip, which can loop, and several short sounds at the same time. The player's volume
/// applies to all of them.
class Player {
  public:
    explicit Player(Mixer& mixer);
    ~Player();
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

    const std::shared_ptr<const Clip>& clip() const { return clip_; }
    /// Sets the clip for `play`, or removes it. The clip that is playing fades out within
    /// `fade_out_seconds` seconds.
    void set_clip(std::shared_ptr<const Clip> clip, float fade_out_seconds = 0);
    /// Plays the clip from its start.
    void play(bool loop = false);
    /// Plays the clip in a loop, starting at the position that the loop would have reached after
    /// `seconds`. The clip fades in within `fade_in_seconds`.
    void loop_from(double seconds, float fade_in_seconds);
    /// Returns how many seconds the clip has been playing, plus the `seconds` with which
    /// `loop_from` started it. Returns 0 if the clip isn't playing.
    double position() const;
    /// Stops the clip and all sounds started by `play_once`.
    void stop();
    /// Whether the clip or a short sound is still playing.
    bool is_playing() const;

    /// Plays a sound once, over whatever this player is already playing.
    void play_once(const std::shared_ptr<const Clip>& clip);

    void set_volume(float volume);

    struct Impl;

  private:
    void start_voice(std::shared_ptr<Voice> voice, float fade_out_seconds);

    std::shared_ptr<const Clip> clip_;
    std::shared_ptr<Impl> impl_;
    std::shared_ptr<Mixer::Impl> mixer_;
};

}  // namespace rt

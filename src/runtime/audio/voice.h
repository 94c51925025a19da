#pragma once

#include <SDL_audio.h>
#include <vorbis/vorbisfile.h>

#include <memory>
#include <span>

#include "runtime/audio/audio.h"

namespace rt {

/// Decodes an Ogg Vorbis file.
class Decoder {
  public:
    explicit Decoder(const Clip& clip);
    ~Decoder();
    Decoder(const Decoder&) = delete;
    Decoder& operator=(const Decoder&) = delete;

    bool is_valid() const { return is_valid_; }
    int channels() { return ov_info(&file_, -1)->channels; }
    int rate() { return static_cast<int>(ov_info(&file_, -1)->rate); }
    double seconds() { return ov_time_total(&file_, -1); }
    /// Fills `buffer` with the next 16-bit samples. Returns the number of bytes written, or 0 at
    /// the end.
    std::size_t read(std::span<char> buffer);
    /// Returns to the start of the loop: the sample given by the file's LOOPSTART comment, or the
    /// start of the file if there is none.
    bool rewind();
    /// Seeks to the position that the loop reaches after playing for `seconds`.
    void seek_time(double seconds);

  private:
    ogg_int64_t loop_start();
    static std::size_t read_data(void* to, std::size_t size, std::size_t count, void* self);
    static int seek(void* self, ogg_int64_t offset, int whence);
    static long tell(void* self);

    const Clip& clip_;
    std::size_t position_ = 0;
    OggVorbis_File file_{};
    bool is_valid_ = false;
};

/// A clip that is being played.
class Voice {
  public:
    Voice(std::shared_ptr<const Clip> clip, bool loop);
    /// Creates a looping voice that starts at the position the loop would have reached after
    /// `start_seconds` and fades in within `fade_in_seconds`.
    Voice(std::shared_ptr<const Clip> clip, double start_seconds, float fade_in_seconds);

    void fade_out(float seconds) { is_fading_out_ = true, fade_seconds_ = seconds; }
    bool is_fading_out() const { return is_fading_out_; }
    /// Returns how many seconds the clip has been playing, plus the `start_seconds` of the
    /// constructor.
    double position() const {
        return start_seconds_ + static_cast<double>(frames_) / Mixer::kSampleRate;
    }

    /// Decodes the next samples for `mix_into`. The mixer calls this without holding its lock.
    void decode(std::size_t count);
    /// Adds the samples from `decode` to `mix`. The volume changes gradually to `gain` to avoid
    /// clicks; a voice that is being removed fades to silence.
    void mix_into(std::span<float> mix, float gain);
    /// Advances the voice without playing it. The skipped samples are only decoded once the voice
    /// is audible again.
    void skip(std::size_t frames, float gain);
    /// Whether the voice has finished and will produce no more sound.
    bool ended() const { return ended_ || (is_fading_out_ && gain_ == 0); }

  private:
    /// Returns the volume after `frames` more frames of fading to `gain` or to silence.
    float advance_fade(float gain, std::size_t frames);
    void fill_converter(std::size_t bytes);
    /// Fills `samples_` with the next samples. There are fewer of them at the end of the clip.
    void read_samples(std::size_t count);

    std::shared_ptr<const Clip> clip_;
    Decoder decoder_;
    std::unique_ptr<SDL_AudioStream, decltype(&SDL_FreeAudioStream)> converter_;
    std::vector<float> samples_;
    std::size_t frames_ = 0;  ///< frames played or skipped so far
    /// How many of the latest frames were skipped without decoding.
    std::size_t skipped_frames_ = 0;
    bool loop_;
    bool is_fading_out_ = false;
    bool is_decoded_ = false;   ///< `samples_` is filled and has not been added to the mix yet
    bool reached_end_ = false;  ///< the end of the file was reached
    bool ended_ = false;
    float gain_ = -1;  ///< volume of the last sample; below 0 before the first
    double start_seconds_ = 0;
    float fade_seconds_ = 0;  ///< duration of the fade-in or fade-out in seconds
    float fade_level_ = 1;    ///< fade level: 0 before the fade-in and after the fade-out
};

}  // namespace rt

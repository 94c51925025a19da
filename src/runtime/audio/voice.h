#pragma once

#include <SDL_audio.h>
#include <vorbis/vorbisfile.h>

#include <memory>
#include <span>

#include "runtime/audio/audio.h"

namespace rt {

/// Unpacks an Ogg Vorbis file.
class Decoder {
  public:
    explicit Decoder(const Clip& clip);
    ~Decoder();
    Decoder(const Decoder&) = delete;
    Decoder& operator=(const Decoder&) = delete;

    bool good() const { return good_; }
    int channels() { return ov_info(&file_, -1)->channels; }
    int rate() { return static_cast<int>(ov_info(&file_, -1)->rate); }
    double seconds() { return ov_time_total(&file_, -1); }
    /// Fills `buffer` with the next 16-bit samples. Returns how many bytes there were; 0 at the
    /// end.
    std::size_t read(std::span<char> buffer);
    /// Goes back to where the loop starts: at the sample that the file's comment LOOPSTART names,
    /// or else at the file's start.
    bool rewind();
    /// Goes to where the loop is after it has played for so many seconds.
    void go_to(double seconds);

  private:
    ogg_int64_t repeats_from();
    static std::size_t take(void* to, std::size_t size, std::size_t count, void* self);
    static int seek(void* self, ogg_int64_t offset, int whence);
    static long tell(void* self);

    const Clip& clip_;
    std::size_t at_ = 0;
    OggVorbis_File file_{};
    bool good_ = false;
};

/// A clip while it plays.
class Voice {
  public:
    Voice(std::shared_ptr<const Clip> clip, bool loop);
    /// A loop that starts where it would be after `from` seconds, and fades in within `rise`
    /// seconds.
    Voice(std::shared_ptr<const Clip> clip, double from, float rise);

    void leave(float seconds) { leaves_ = true, glide_ = seconds; }
    bool leaves() const { return leaves_; }
    /// For how many seconds its clip has been playing.
    double position() const { return from_ + static_cast<double>(frames_) / Mixer::kRate; }

    /// Unpacks the next samples for `add_to`. Only the mixer calls this, without holding its lock.
    void unpack(std::size_t count);
    /// Adds the samples from `unpack` to `mix`. The loudness glides to `gain` within them, so that
    /// no change clicks; a leaving voice glides into silence.
    void add_to(std::span<float> mix, float gain);
    /// Moves on without being heard. What is skipped is only unpacked when the sound is heard
    /// again.
    void pass(std::size_t frames, float gain);
    /// Whether nothing more will be heard of it.
    bool ended() const { return ended_ || (leaves_ && gain_ == 0); }

  private:
    /// The loudness after so many more frames, on its way to `gain` or to silence.
    float moved(float gain, std::size_t frames);
    void fetch(std::size_t bytes);
    /// Fills `samples_` with the next samples, fewer at the end.
    void take(std::size_t count);

    std::shared_ptr<const Clip> clip_;
    Decoder decoder_;
    std::unique_ptr<SDL_AudioStream, decltype(&SDL_FreeAudioStream)> converter_;
    std::vector<float> samples_;
    std::size_t frames_ = 0;   ///< frames that have gone by
    std::size_t unheard_ = 0;  ///< how many of these, at the end, were not unpacked
    bool loop_;
    bool leaves_ = false;
    bool ready_ = false;    ///< `samples_` wait to be added
    bool drained_ = false;  ///< the file has nothing more to give
    bool ended_ = false;
    float gain_ = -1;  ///< loudness of the last sample; below 0 before the first
    double from_ = 0;
    float glide_ = 0;     ///< seconds that fading in or out takes
    float presence_ = 1;  ///< 0 before it fades in and after it has faded out
};

}  // namespace rt

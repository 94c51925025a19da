/*
 * Turns the Ogg Vorbis data of a clip into stereo float samples and adds them to a mix. Vorbisfile
 * pulls its bytes from the clip through callbacks, an SDL audio stream converts the decoded
 * samples to the mixer's rate, and `samples_` carries one block from `decode` to `mix_into`, so
 * each mixed block needs a `decode` first. A skipped voice only counts frames, and the next
 * `decode` catches up.
 */
#include "runtime/audio/voice.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <string_view>
#include <utility>

namespace rt {

namespace {
constexpr bool kIsLooping = true;
}

Decoder::Decoder(const Clip& clip) : clip_(clip) {
    // Vorbisfile keeps `this` for the callbacks, so a copied decoder would go on reading through
    // the old one. There is no close callback because the clip isn't owned here.
    is_valid_ = ov_open_callbacks(this, &file_, nullptr, 0, {read_data, seek, nullptr, tell}) == 0;
}

Decoder::~Decoder() {
    if (is_valid_) ov_clear(&file_);
}

std::size_t Decoder::read_data(void* to, std::size_t size, std::size_t count, void* self) {
    auto& decoder = *static_cast<Decoder*>(self);
    const std::size_t taken =
        decoder.clip_.read(decoder.position_, {static_cast<std::byte*>(to), size * count});
    decoder.position_ += taken;
    return taken / size;
}

int Decoder::seek(void* self, ogg_int64_t offset, int whence) {
    auto& decoder = *static_cast<Decoder*>(self);
    const auto size = static_cast<ogg_int64_t>(decoder.clip_.size());
    if (whence == SEEK_CUR) offset += static_cast<ogg_int64_t>(decoder.position_);
    if (whence == SEEK_END) offset += size;
    // Vorbisfile seeks to the very end to learn the length, so an offset equal to the size has to
    // succeed.
    if (offset < 0 || offset > size) return -1;
    decoder.position_ = static_cast<std::size_t>(offset);
    return 0;
}

long Decoder::tell(void* self) { return static_cast<long>(static_cast<Decoder*>(self)->position_); }

std::size_t Decoder::read(std::span<char> buffer) {
    constexpr int kLittleEndian = 0, kBytesPerSample = 2, kSigned = 1;
    for (;;) {
        int section = 0;
        const long got = ov_read(&file_, buffer.data(), static_cast<int>(buffer.size()),
                                 kLittleEndian, kBytesPerSample, kSigned, &section);
        // Decoding can go on after a gap in the data, so a hole is retried. Other errors are
        // negative and are reported as 0, like the end.
        if (got != OV_HOLE) return got > 0 ? static_cast<std::size_t>(got) : 0;
    }
}

ogg_int64_t Decoder::loop_start() {
    constexpr std::string_view kStart = "LOOPSTART=";
    ogg_int64_t start = 0;
    const vorbis_comment& comments = *ov_comment(&file_, -1);
    for (int i = 0; i < comments.comments; ++i) {
        const std::string comment(comments.user_comments[i],
                                  static_cast<std::size_t>(comments.comment_lengths[i]));
        if (comment.starts_with(kStart)) start = std::atol(comment.c_str() + kStart.size());
    }
    return start;
}

bool Decoder::rewind() { return ov_pcm_seek(&file_, loop_start()) == 0; }

void Decoder::seek_time(double seconds) {
    const ogg_int64_t start = loop_start(), end = ov_pcm_total(&file_, -1);
    auto at = static_cast<ogg_int64_t>(seconds * rate());
    // Wraps a position past the end into the loop. With a loop from 100 to 500, position 1000
    // becomes 100 + 900 % 400 = 200. Requiring `end > start` avoids a modulo by zero.
    if (at >= end && end > start) at = start + (at - start) % (end - start);
    ov_pcm_seek(&file_, at);
}

Voice::Voice(std::shared_ptr<const Clip> clip, bool loop)
    : clip_(std::move(clip)),
      decoder_(*clip_),
      converter_(SDL_NewAudioStream(AUDIO_S16LSB, static_cast<Uint8>(decoder_.channels()),
                                    decoder_.rate(), AUDIO_F32SYS, 2, Mixer::kSampleRate),
                 SDL_FreeAudioStream),
      loop_(loop),
      ended_(!converter_) {}

Voice::Voice(std::shared_ptr<const Clip> clip, double start_seconds, float fade_in_seconds)
    : Voice(std::move(clip), kIsLooping) {
    decoder_.seek_time(start_seconds);
    start_seconds_ = start_seconds;
    fade_seconds_ = fade_in_seconds;
    fade_level_ = gain_ = 0;
}

float Voice::advance_fade(float gain, std::size_t frames) {
    const float change =
        fade_seconds_ > 0
            ? static_cast<float>(frames) / (fade_seconds_ * static_cast<float>(Mixer::kSampleRate))
            : 1;
    // Continues from the current level, so a fade-out during a fade-in starts at the volume
    // reached so far. Half a second of frames in a 2 second fade changes the level by 0.25.
    fade_level_ = std::clamp(fade_level_ + (is_fading_out_ ? -change : change), 0.0F, 1.0F);
    return gain * fade_level_;
}

void Voice::fill_converter(std::size_t bytes) {
    char buffer[4096];
    while (!reached_end_ && SDL_AudioStreamAvailable(converter_.get()) < static_cast<int>(bytes)) {
        std::size_t got = decoder_.read(buffer);
        // If the read after the rewind is empty too, even a looping voice ends. Otherwise a loop
        // without samples would keep this running forever.
        if (got == 0 && loop_ && decoder_.rewind()) got = decoder_.read(buffer);
        if (got > 0) {
            SDL_AudioStreamPut(converter_.get(), buffer, static_cast<int>(got));
        } else {
            reached_end_ = true;
            SDL_AudioStreamFlush(converter_.get());
        }
    }
}

void Voice::read_samples(std::size_t count) {
    samples_.resize(count);
    const std::size_t bytes = count * sizeof(float);
    fill_converter(bytes);
    const int got = SDL_AudioStreamGet(converter_.get(), samples_.data(), static_cast<int>(bytes));
    samples_.resize(got > 0 ? static_cast<std::size_t>(got) / sizeof(float) : 0);
}

void Voice::decode(std::size_t count) {
    if (ended_) return;
    // Decodes the skipped frames without using them. `kMaxFrames` limits the memory for this.
    constexpr std::size_t kMaxFrames = 4096;
    while (skipped_frames_ > 0) {
        const std::size_t frames = std::min(skipped_frames_, kMaxFrames);
        read_samples(2 * frames);
        skipped_frames_ -= frames;
    }
    read_samples(count);
    is_decoded_ = true;
}

void Voice::mix_into(std::span<float> mix, float gain) {
    if (ended_ || !is_decoded_) return;
    is_decoded_ = false;
    const std::size_t frames = mix.size() / 2;  // each has a sample for the left and the right
    gain = advance_fade(gain, frames);
    const bool is_first_mix = gain_ < 0;
    // There is no earlier volume to ramp from, so the first block starts at `gain`. A fade-in has
    // set `gain_` to 0 and does ramp.
    if (is_first_mix) gain_ = gain;
    const float step = (gain - gain_) / static_cast<float>(mix.size());
    // `decode` must have been asked for `mix.size()` samples: more would be written past the mix,
    // and fewer would count as the end of the clip below.
    for (std::size_t i = 0; i < samples_.size(); ++i) {
        mix[i] += samples_[i] * (gain_ + step * static_cast<float>(i));
    }
    gain_ = gain;
    frames_ += frames;
    ended_ = samples_.size() < mix.size();
}

void Voice::skip(std::size_t frames, float gain) {
    if (ended_) return;
    gain_ = advance_fade(gain, frames);
    frames_ += frames;
    skipped_frames_ += frames;
    // Nothing is decoded here, so the end is worked out from the clip's length.
    ended_ = !loop_ && static_cast<float>(frames_) > clip_->seconds() * Mixer::kSampleRate;
}

}  // namespace rt

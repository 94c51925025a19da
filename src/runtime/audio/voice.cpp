#include "runtime/audio/voice.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <string_view>
#include <utility>

namespace rt {

Decoder::Decoder(const Clip& clip) : clip_(clip) {
    good_ = ov_open_callbacks(this, &file_, nullptr, 0, {take, seek, nullptr, tell}) == 0;
}

Decoder::~Decoder() {
    if (good_) ov_clear(&file_);
}

std::size_t Decoder::take(void* to, std::size_t size, std::size_t count, void* self) {
    auto& decoder = *static_cast<Decoder*>(self);
    const std::size_t taken =
        decoder.clip_.read(decoder.at_, {static_cast<std::byte*>(to), size * count});
    decoder.at_ += taken;
    return taken / size;
}

int Decoder::seek(void* self, ogg_int64_t offset, int whence) {
    auto& decoder = *static_cast<Decoder*>(self);
    const auto size = static_cast<ogg_int64_t>(decoder.clip_.size());
    if (whence == SEEK_CUR) offset += static_cast<ogg_int64_t>(decoder.at_);
    if (whence == SEEK_END) offset += size;
    if (offset < 0 || offset > size) return -1;
    decoder.at_ = static_cast<std::size_t>(offset);
    return 0;
}

long Decoder::tell(void* self) { return static_cast<long>(static_cast<Decoder*>(self)->at_); }

std::size_t Decoder::read(std::span<char> buffer) {
    for (;;) {
        int section = 0;
        const long got =
            ov_read(&file_, buffer.data(), static_cast<int>(buffer.size()), 0, 2, 1, &section);
        if (got != OV_HOLE) return got > 0 ? static_cast<std::size_t>(got) : 0;
    }
}

ogg_int64_t Decoder::repeats_from() {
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

bool Decoder::rewind() { return ov_pcm_seek(&file_, repeats_from()) == 0; }

void Decoder::go_to(double seconds) {
    const ogg_int64_t start = repeats_from(), end = ov_pcm_total(&file_, -1);
    auto at = static_cast<ogg_int64_t>(seconds * rate());
    if (at >= end && end > start) at = start + (at - start) % (end - start);
    ov_pcm_seek(&file_, at);
}

Voice::Voice(std::shared_ptr<const Clip> clip, bool loop)
    : clip_(std::move(clip)),
      decoder_(*clip_),
      converter_(SDL_NewAudioStream(AUDIO_S16LSB, static_cast<Uint8>(decoder_.channels()),
                                    decoder_.rate(), AUDIO_F32SYS, 2, Mixer::kRate),
                 SDL_FreeAudioStream),
      loop_(loop),
      ended_(!converter_) {}

Voice::Voice(std::shared_ptr<const Clip> clip, double from, float rise)
    : Voice(std::move(clip), true) {
    decoder_.go_to(from);
    from_ = from;
    glide_ = rise;
    presence_ = gain_ = 0;
}

float Voice::moved(float gain, std::size_t frames) {
    const float way =
        glide_ > 0 ? static_cast<float>(frames) / (glide_ * static_cast<float>(Mixer::kRate)) : 1;
    presence_ = std::clamp(presence_ + (leaves_ ? -way : way), 0.0F, 1.0F);
    return gain * presence_;
}

void Voice::fetch(std::size_t bytes) {
    char buffer[4096];
    while (!drained_ && SDL_AudioStreamAvailable(converter_.get()) < static_cast<int>(bytes)) {
        std::size_t got = decoder_.read(buffer);
        if (got == 0 && loop_ && decoder_.rewind()) got = decoder_.read(buffer);
        if (got > 0) {
            SDL_AudioStreamPut(converter_.get(), buffer, static_cast<int>(got));
        } else {
            drained_ = true;
            SDL_AudioStreamFlush(converter_.get());
        }
    }
}

void Voice::take(std::size_t count) {
    samples_.resize(count);
    const std::size_t bytes = count * sizeof(float);
    fetch(bytes);
    const int got = SDL_AudioStreamGet(converter_.get(), samples_.data(), static_cast<int>(bytes));
    samples_.resize(got > 0 ? static_cast<std::size_t>(got) / sizeof(float) : 0);
}

void Voice::unpack(std::size_t count) {
    if (ended_) return;
    for (constexpr std::size_t kAtOnce = 4096; unheard_ > 0;) {
        const std::size_t frames = std::min(unheard_, kAtOnce);
        take(2 * frames);
        unheard_ -= frames;
    }
    take(count);
    ready_ = true;
}

void Voice::add_to(std::span<float> mix, float gain) {
    if (ended_ || !std::exchange(ready_, false)) return;
    gain = moved(gain, mix.size() / 2);
    if (gain_ < 0) gain_ = gain;
    const float step = (gain - gain_) / static_cast<float>(mix.size());
    for (std::size_t i = 0; i < samples_.size(); ++i) {
        mix[i] += samples_[i] * (gain_ + step * static_cast<float>(i));
    }
    gain_ = gain;
    frames_ += mix.size() / 2;
    ended_ = samples_.size() < mix.size();
}

void Voice::pass(std::size_t frames, float gain) {
    if (ended_) return;
    gain_ = moved(gain, frames);
    frames_ += frames;
    unheard_ += frames;
    ended_ = !loop_ && static_cast<float>(frames_) > clip_->seconds() * Mixer::kRate;
}

}  // namespace rt

#include "runtime/audio/audio.h"

#include <SDL.h>

#include <algorithm>
#include <mutex>
#include <utility>

#include "runtime/audio/voice.h"
#include "runtime/log.h"

namespace rt {
namespace {

/// Maximum number of sounds that one player plays at the same time. More of them would only be
/// heard as noise, so the oldest short sound is stopped.
constexpr std::size_t kMaxShortSounds = 24;

}  // namespace

std::shared_ptr<const Clip> Clip::from_bytes(Bytes bytes, const std::string& name) {
    auto clip = std::make_shared<Clip>();
    clip->bytes_ = std::move(bytes);
    return validated(std::move(clip), name);
}

std::shared_ptr<const Clip> Clip::stream(const FileRange& range) {
    auto clip = std::make_shared<Clip>();
    clip->file_part_ = std::make_unique<FilePart>(range);
    return validated(std::move(clip), range.file.string());
}

std::size_t Clip::read(std::size_t at, std::span<std::byte> to) const {
    if (file_part_) return file_part_->read(at, to);
    const std::size_t count = std::min(to.size(), bytes_.size() - std::min(at, bytes_.size()));
    std::copy_n(bytes_.data() + at, count, to.data());
    return count;
}

std::shared_ptr<const Clip> Clip::validated(std::shared_ptr<Clip> clip, const std::string& name) {
    Decoder decoder(*clip);
    if (decoder.is_valid()) clip->seconds_ = static_cast<float>(decoder.seconds());
    if (clip->seconds_ > 0) return clip;
    log_once("not a readable sound: " + name);
    return nullptr;
}

std::shared_ptr<const Clip> Clip::load(const std::filesystem::path& file) {
    FileContent content = read_file(file);
    if (content) return from_bytes(std::move(content.bytes), file.string());
    log_once("missing sound: " + file.string());
    return nullptr;
}

/// Data shared by the player and the mixing thread, protected by the mixer's lock.
struct Player::Impl {
    float volume = 1;
    Voice* clip_voice = nullptr;  ///< the voice in `voices` that plays the player's clip
    std::vector<std::shared_ptr<Voice>> voices;

    void mix_into(std::span<float> mix) {
        for (const auto& voice : voices) voice->mix_into(mix, volume);
        remove_ended();
    }
    void skip(std::size_t frames) {
        for (const auto& voice : voices) voice->skip(frames, volume);
        remove_ended();
    }
    void remove_ended() {
        std::erase_if(voices, [&](const auto& voice) {
            if (voice->ended() && voice.get() == clip_voice) clip_voice = nullptr;
            return voice->ended();
        });
    }
};

struct Mixer::Impl {
    std::mutex lock;
    std::vector<std::shared_ptr<Player::Impl>> players;
    bool paused = false;
    Output output = Output::memory;
    SDL_AudioDeviceID device = 0;
    /// Seconds until the next attempt to reopen a lost device; 0 = no device was lost.
    double retry_seconds = 0;
    double pending_frames = 0;  ///< fraction of a sample that `advance` still has to mix
    bool is_recording = false;
    std::vector<float> recording;
    std::vector<float> mix_buffer;

    void mix(std::span<float> out) {
        std::ranges::fill(out, 0.0f);
        // Reading and decoding take time, so they are done without holding the lock. Otherwise,
        // changing a volume would have to wait for them.
        const std::vector<std::shared_ptr<Voice>> active_voices = voices();
        for (const auto& voice : active_voices) voice->decode(out.size());
        const std::lock_guard hold(lock);
        for (const auto& player : players) player->mix_into(out);
        for (float& sample : out) sample = std::clamp(sample, -1.0f, 1.0f);
    }
    /// Returns the voices that are currently playing, or none while paused.
    std::vector<std::shared_ptr<Voice>> voices() {
        const std::lock_guard hold(lock);
        std::vector<std::shared_ptr<Voice>> all;
        if (paused) return all;
        for (const auto& player : players)
            all.insert(all.end(), player->voices.begin(), player->voices.end());
        return all;
    }
    void skip(std::size_t frames) {
        const std::lock_guard hold(lock);
        if (paused) return;
        for (const auto& player : players) player->skip(frames);
    }
    void open_device();
    void close_device();
    void reopen_lost_device(double seconds);
    static void feed_device(void* self, Uint8* stream, int length) {
        static_cast<Impl*>(self)->mix(
            {reinterpret_cast<float*>(stream), static_cast<std::size_t>(length) / sizeof(float)});
    }
};

void Mixer::Impl::open_device() {
    SDL_AudioSpec wanted{};
    wanted.freq = kSampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.callback = &Impl::feed_device;
    wanted.userdata = this;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        if (device == 0) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    if (device == 0) return log_once(std::string("playing without sound: ") + SDL_GetError());
    SDL_PauseAudioDevice(device, 0);
}

void Mixer::Impl::close_device() {
    if (device == 0) return;
    SDL_CloseAudioDevice(std::exchange(device, 0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

/// Detects a lost device and reopens it after a while. After a sound server restarts, programs have
/// to reconnect to it.
void Mixer::Impl::reopen_lost_device(double seconds) {
    constexpr double kRetrySeconds = 2;
    if (device != 0 && SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED) {
        // Keeps using the same driver, because any other one could block the sound server from
        // using the device.
        SDL_SetHint(SDL_HINT_AUDIODRIVER, SDL_GetCurrentAudioDriver());
        close_device();
        retry_seconds = kRetrySeconds;
    }
    if (retry_seconds <= 0) return;
    retry_seconds -= seconds;
    if (retry_seconds > 0) return;
    open_device();
    retry_seconds = device == 0 ? kRetrySeconds : 0;
}

Mixer::Mixer(Output output) : impl_(std::make_shared<Impl>()) {
    impl_->output = output;
    if (output == Output::device) impl_->open_device();
}

Mixer::~Mixer() { impl_->close_device(); }

void Mixer::advance(double seconds) {
    impl_->reopen_lost_device(seconds);
    if (impl_->device != 0) return;
    const double frames = impl_->pending_frames + seconds * kSampleRate;
    const auto whole_frames = static_cast<std::size_t>(std::max(0.0, frames));
    impl_->pending_frames = frames - static_cast<double>(whole_frames);
    if (!impl_->is_recording) return impl_->skip(whole_frames);
    impl_->mix_buffer.resize(whole_frames * 2);
    impl_->mix(impl_->mix_buffer);
    impl_->recording.insert(impl_->recording.end(), impl_->mix_buffer.begin(),
                            impl_->mix_buffer.end());
}

void Mixer::set_paused(bool paused) {
    // If the game had no sound device when it was paused, try to open one now: the player may have
    // turned on the sound in the meantime.
    const bool lacks_device = impl_->output == Output::device && impl_->device == 0;
    if (!paused && lacks_device && impl_->retry_seconds <= 0) impl_->open_device();
    const std::lock_guard hold(impl_->lock);
    impl_->paused = paused;
}

void Mixer::record() {
    impl_->is_recording = true;
    impl_->recording.clear();
}

const std::vector<float>& Mixer::recording() const { return impl_->recording; }

Player::Player(Mixer& mixer) : impl_(std::make_shared<Impl>()), mixer_(mixer.impl_) {
    const std::lock_guard hold(mixer_->lock);
    mixer_->players.push_back(impl_);
}

Player::~Player() {
    const std::lock_guard hold(mixer_->lock);
    std::erase(mixer_->players, impl_);
}

void Player::set_clip(std::shared_ptr<const Clip> clip, float fade_out_seconds) {
    const std::lock_guard hold(mixer_->lock);
    if (impl_->clip_voice) impl_->clip_voice->fade_out(fade_out_seconds);
    impl_->clip_voice = nullptr;
    clip_ = std::move(clip);
}

void Player::play(bool loop) {
    constexpr float kFadeOutSeconds = 0;
    if (clip_) start_voice(std::make_shared<Voice>(clip_, loop), kFadeOutSeconds);
}

void Player::loop_from(double seconds, float fade_in_seconds) {
    if (clip_)
        start_voice(std::make_shared<Voice>(clip_, seconds, fade_in_seconds), fade_in_seconds);
}

/// Replaces the voice that plays the clip. Callers create the new voice before this function locks
/// the mixer, because creating it opens a file.
void Player::start_voice(std::shared_ptr<Voice> voice, float fade_out_seconds) {
    const std::lock_guard hold(mixer_->lock);
    if (impl_->clip_voice) impl_->clip_voice->fade_out(fade_out_seconds);
    impl_->clip_voice = voice.get();
    impl_->voices.push_back(std::move(voice));
}

double Player::position() const {
    const std::lock_guard hold(mixer_->lock);
    return impl_->clip_voice ? impl_->clip_voice->position() : 0;
}

void Player::stop() {
    const std::lock_guard hold(mixer_->lock);
    for (const auto& voice : impl_->voices) voice->fade_out(0);
    impl_->clip_voice = nullptr;
}

bool Player::is_playing() const {
    const std::lock_guard hold(mixer_->lock);
    return std::ranges::any_of(impl_->voices, [](const auto& voice) {
        return !voice->is_fading_out() && !voice->ended();
    });
}

void Player::play_once(const std::shared_ptr<const Clip>& clip) {
    if (!clip) return;
    constexpr bool kLoop = false;
    auto voice = std::make_shared<Voice>(clip, kLoop);
    const std::lock_guard hold(mixer_->lock);
    auto& voices = impl_->voices;
    if (voices.size() >= kMaxShortSounds) {
        const auto oldest = std::ranges::find_if(
            voices, [&](const auto& voice) { return voice.get() != impl_->clip_voice; });
        voices.erase(oldest);
    }
    voices.push_back(std::move(voice));
}

void Player::set_volume(float volume) {
    const std::lock_guard hold(mixer_->lock);
    impl_->volume = volume;
}

}  // namespace rt

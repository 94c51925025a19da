#include "bake/music_renderer.h"

#include <fluidsynth.h>

#include <algorithm>
#include <cmath>
#include <mutex>
#include <stdexcept>

namespace bake {
namespace {

constexpr const char* kSoundfont = "/usr/share/sounds/sf2/TimGM6mb.sf2";

/// Held while a synth is created or deleted, because the library doesn't lock what synths share:
/// - The first synth initialises the volume tables. Another one created at the same time would have
///   none.
/// - Synths share the samples of the soundfont. If one is deleted while another one loads them, the
///   library uses freed memory and crashes.
std::mutex synth_mutex;

void delete_synth(fluid_synth_t* synth) {
    const std::lock_guard hold(synth_mutex);
    delete_fluid_synth(synth);
}

using Settings = std::unique_ptr<fluid_settings_t, decltype(&delete_fluid_settings)>;
using Synth = std::unique_ptr<fluid_synth_t, decltype(&delete_synth)>;

/// Creates a synth with the instruments of the soundfont, or returns null if that fails.
Synth new_synth(fluid_settings_t* settings) {
    const std::lock_guard hold(synth_mutex);
    constexpr int kResetPresets = 1;
    fluid_synth_t* const synth = new_fluid_synth(settings);
    if (synth && fluid_synth_sfload(synth, kSoundfont, kResetPresets) == FLUID_FAILED) {
        delete_fluid_synth(synth);
        return {nullptr, delete_synth};
    }
    return {synth, delete_synth};
}

struct Event {
    std::size_t frame = 0;
    int channel = 0, key = 0;
    int velocity = 0;  ///< 0 ends the note
};

/// Returns the start and end of each note, in the order of time.
std::vector<Event> events_of(const Tune& tune, double seconds, Playback playback) {
    std::vector<Event> events;
    const auto frame_at = [](double time) {
        return static_cast<std::size_t>(std::lround(time * kSoundRate));
    };
    const int repetitions =
        playback == Playback::loop ? 1 + static_cast<int>(seconds / tune.seconds) : 1;
    for (int repetition = 0; repetition < repetitions; ++repetition) {
        const double offset = repetition * tune.seconds;
        for (const Instrument& instrument : tune.instruments) {
            for (const Note& note : instrument.notes) {
                // End each note 4 ms early, so that the same note can follow it.
                const double start = offset + note.start, end = start + note.length - 0.004;
                events.push_back({frame_at(start), instrument.channel, note.key, note.velocity});
                events.push_back({frame_at(end), instrument.channel, note.key, 0});
            }
        }
    }
    std::ranges::stable_sort(events, {}, &Event::frame);
    return events;
}

Settings new_settings() {
    Settings settings(new_fluid_settings(), delete_fluid_settings);
    fluid_settings_setnum(settings.get(), "synth.sample-rate", kSoundRate);
    fluid_settings_setnum(settings.get(), "synth.gain", 0.4);
    fluid_settings_setint(settings.get(), "synth.chorus.active", 0);
    fluid_settings_setnum(settings.get(), "synth.reverb.room-size", 0.6);
    fluid_settings_setnum(settings.get(), "synth.reverb.damp", 0.3);
    fluid_settings_setnum(settings.get(), "synth.reverb.level", 0.7);
    return settings;
}

/// Returns the volume of one half second of a sound. `quantile` selects it by its loudness, from
/// the quietest (0) to the loudest (1). Returns 0 for silence.
double loudness_of(const Sound& sound, double quantile) {
    std::vector<double> powers;
    const std::size_t length = kChannels * kSoundRate / 2;  // half a second
    for (std::size_t at = 0; at < sound.samples.size(); at += length) {
        const std::size_t end = std::min(at + length, sound.samples.size());
        double power = 0;
        for (std::size_t i = at; i < end; ++i) power += sound.samples[i] * sound.samples[i];
        powers.push_back(power / static_cast<double>(end - at));
    }
    std::ranges::sort(powers);
    if (powers.empty() || powers.back() <= 0) return 0;
    const auto index = static_cast<std::size_t>(quantile * static_cast<double>(powers.size() - 1));
    return std::sqrt(powers[index]);
}

}  // namespace

Sound render_tune(const Tune& tune, double seconds, Playback playback) {
    fluid_set_log_function(FLUID_WARN, nullptr, nullptr);
    fluid_set_log_function(FLUID_INFO, nullptr, nullptr);
    const Settings settings = new_settings();
    const Synth synth = new_synth(settings.get());
    if (!synth) {
        throw std::runtime_error(std::string("cannot load the instruments of ") + kSoundfont);
    }
    for (const Instrument& instrument : tune.instruments) {
        fluid_synth_program_change(synth.get(), instrument.channel, instrument.program);
        for (const auto& [control, value] : instrument.controls) {
            fluid_synth_cc(synth.get(), instrument.channel, control, value);
        }
    }

    Sound sound;
    sound.resize(seconds);
    std::size_t rendered = 0;
    const auto play_until = [&](std::size_t frame) {
        frame = std::min(frame, sound.frames());
        if (frame <= rendered) return;
        // The left and right samples alternate, so each channel has an offset and a step.
        float* out = sound.samples.data() + kChannels * rendered;
        fluid_synth_write_float(synth.get(), static_cast<int>(frame - rendered), out, 0, kChannels,
                                out, 1, kChannels);
        rendered = frame;
    };
    for (const Event& event : events_of(tune, seconds, playback)) {
        play_until(event.frame);
        if (event.velocity > 0) {
            fluid_synth_noteon(synth.get(), event.channel, event.key, event.velocity);
        } else {
            fluid_synth_noteoff(synth.get(), event.channel, event.key);
        }
    }
    play_until(sound.frames());
    return sound;
}

void fade_out(Sound& sound, double seconds) {
    const auto fade = static_cast<std::size_t>(kChannels * seconds * kSoundRate);
    const std::size_t end = sound.samples.size();
    for (std::size_t i = 0; i < std::min(fade, end); ++i)
        sound.samples[end - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
}

void normalise_volume(Sound& sound, double headroom_db, double quantile) {
    const double loudness = loudness_of(sound, quantile);
    if (loudness == 0) return;
    const auto factor = static_cast<float>(std::pow(10, -headroom_db / 20) / loudness);
    constexpr float kKnee = 0.6f, kCeiling = 0.9f;
    for (float& sample : sound.samples) {
        const float amplitude = std::abs(sample * factor);
        const float excess = std::max(0.0f, amplitude - kKnee) / (kCeiling - kKnee);
        const float limited = std::min(amplitude, kKnee) + (kCeiling - kKnee) * std::tanh(excess);
        sample = std::copysign(limited, sample);
    }
}

}  // namespace bake

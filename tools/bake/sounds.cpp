#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "bake/abc.h"
#include "bake/baker.h"
#include "bake/music_renderer.h"
#include "bake/ogg.h"
#include "bake/sound_recipes.h"

namespace bake {
namespace {

constexpr double kMusicHeadroom = 17, kMusicQuantile = 0.75;  ///< see `normalise_volume`
constexpr double kMusicQuality = 0.3, kEffectQuality = 0.2;

/// Renders a looping piece. The file contains the piece and the first seconds of its repetition,
/// over which the last notes fade out. At the end of the file, playback jumps back by the length of
/// the piece, so that it continues at the same note.
std::string render_loop(const Tune& tune) {
    constexpr double kFadeSeconds = 4;
    constexpr std::size_t kBlend = kSoundRate / 5;  // a fifth of a second
    Sound sound = render_tune(tune, tune.seconds + kFadeSeconds, Playback::loop);
    const auto start = static_cast<std::size_t>(std::lround(kFadeSeconds * kSoundRate));
    const std::size_t end =
        start + static_cast<std::size_t>(std::lround(tune.seconds * kSoundRate));
    sound.samples.resize(kChannels * std::min(end, sound.frames()));
    // Blend the last samples into those before the position where the loop continues.
    const std::size_t last = sound.frames() - kBlend, before = start - kBlend;
    for (std::size_t i = 0; i < kChannels * kBlend; ++i) {
        const float weight = static_cast<float>(i) / (kChannels * kBlend);
        float& sample = sound.samples[kChannels * last + i];
        sample = std::lerp(sample, sound.samples[kChannels * before + i], weight);
    }
    normalise_volume(sound, kMusicHeadroom - tune.volume_db, kMusicQuantile);
    return encode_ogg(sound, kChannels, kMusicQuality, start);
}

/// Renders the background sound of a place as a loop: its last second is blended into its first.
std::string render_background_loop(Sound sound, int channels) {
    constexpr std::size_t kBlend = kChannels * kSoundRate;  // a second
    constexpr std::size_t kLoopStart = 0;
    const std::size_t length = sound.samples.size() - kBlend;
    for (std::size_t i = 0; i < kBlend; ++i) {
        const float weight = static_cast<float>(i) / kBlend;
        sound.samples[i] = std::sqrt(weight) * sound.samples[i] +
                           std::sqrt(1 - weight) * sound.samples[length + i];
    }
    sound.samples.resize(length);
    return encode_ogg(sound, channels, kEffectQuality, kLoopStart);
}

/// Renders a jingle, which ends when its last note has faded out.
std::string render_jingle(const Tune& tune) {
    constexpr double kFadeSeconds = 0.8;
    Sound sound = render_tune(tune, tune.seconds + kFadeSeconds, Playback::once);
    fade_out(sound, kFadeSeconds);
    normalise_volume(sound, kMusicHeadroom - tune.volume_db, kMusicQuantile);
    return encode_ogg(sound, kChannels, kMusicQuality);
}

}  // namespace

/// Creates music and jingles from ABC notation, and sound effects from recipes. "bgm_…" files loop.
std::vector<Job> sound_jobs(const Folders& folders) {
    std::vector<Job> jobs;
    const auto output = [&](const std::string& name) {
        return folders.assets / "sounds" / (name + ".ogg");
    };
    for (const fs::path& file : files_below(folders.content / "music", {".abc"})) {
        const std::string name = file.stem().string();
        const fs::path ogg = output(name);
        jobs.push_back({"music " + name, {file}, {ogg}, [file, name, ogg] {
                            const Tune tune = read_abc(file);
                            write_file(ogg, name.starts_with("bgm") ? render_loop(tune)
                                                                    : render_jingle(tune));
                        }});
    }
    for (const fs::path& file : files_below(folders.content / "sounds", {".sounds"})) {
        for (const Recipe& recipe : read_recipes(file)) {
            const fs::path ogg = output(recipe.name);
            const auto make = [recipe, ogg] {
                const int channels = recipe.channel_count();
                write_file(ogg, recipe.is_background()
                                    ? render_background_loop(render_recipe(recipe), channels)
                                    : encode_ogg(render_recipe(recipe), channels, kEffectQuality));
            };
            jobs.push_back({"sound " + recipe.name, {}, {ogg}, make, recipe.text()});
        }
    }
    const std::vector<fs::path> code =
        code_files({"sounds.cpp", "abc.cpp", "abc.h", "music_renderer.cpp", "music_renderer.h",
                    "ogg.cpp", "sound_recipes.cpp"});
    for (Job& job : jobs) job.code = code;
    return jobs;
}

}  // namespace bake

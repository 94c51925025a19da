#include "platform/sound_driver.h"

#include <algorithm>
#include <map>
#include <memory>

#include "common/text.h"
#include "platform/bundles.h"
#include "platform/sound.h"
#include "runtime/audio/audio.h"
#include "runtime/resources.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// A group of sounds: the start of their file names, and their numbers.
struct SoundKind {
    const char* name;
    int first, count;
};
constexpr SoundKind kSounds[] = {
    {"bgm_", 0, 14},    {"jin_", 14, 4},   {"se_", 18, 80},   {"se2_", 104, 16},
    {"bgm2_", 120, 11}, {"se3_", 160, 15}, {"air_", 200, 11},
};

constexpr float kMusicGain = 0.5f, kEffectGain = 0.7f, kAmbienceGain = 0.5f;
/// While no music plays, the background sound of a place becomes louder by this factor. The change
/// takes this number of frames.
constexpr float kAmbienceBoost = 2.8f, kAmbienceBoostFrames = 120;
constexpr float kMusicFadeInFrames = 30;
/// Tunes that characters hum, whistle or play on a harp. They are in a different key from the
/// music, so the music becomes quieter meanwhile.
constexpr int kCharacterTunes[] = {113, 116, 160, 161, 162, 163, 164};
constexpr float kDuckedMusicGain = 0.28f, kDuckFrames = 8;
constexpr float kResumeFadeSeconds = 1, kMusicFadeOutSeconds = 0.4f,
                kAmbienceFadeSeconds = 1.5f;  // seconds
/// A scene that starts when the party arrives at a place chooses its own music, or none, within
/// this number of seconds. The place's music has hardly been heard by then, so it ends immediately.
constexpr float kBarelyHeardSeconds = 0.5f, kShortFadeSeconds = 0.05f;

using ClipPtr = std::shared_ptr<const rt::Clip>;

}  // namespace

std::string sound_name(int no) {
    for (const SoundKind& kind : kSounds) {
        const int number = no - kind.first + 1;  // file names start at 01
        if (number < 1 || number > kind.count) continue;
        return kind.name + ZeroFill(number, 2);
    }
    return {};
}

struct SoundState {
    SoundState(rt::Mixer& its_mixer, const rt::Resources& its_resources)
        : mixer(its_mixer), resources(its_resources) {}

    rt::Mixer& mixer;
    const rt::Resources& resources;
    rt::Player music{mixer}, ambience{mixer}, effects{mixer}, effects2{mixer}, jingle{mixer};
    rt::Player character_tune{mixer};
    std::map<int, ClipPtr> clips;            ///< short sounds loaded so far
    std::map<int, double> resume_positions;  ///< where pieces of music were interrupted, in seconds
    double start_position = 0;               ///< position in seconds at which the music was started
    bool is_resumed = false;  ///< whether the music continues an interrupted piece, and so fades in
    float music_volume = 1, effect_volume = 1;
    /// Current share of the music's volume: 0 during a jingle, less than 1 while a character hums.
    float ducking_gain = 1;
    /// Factor for the volume of the place's background sound: more than 1 while no music plays.
    float ambience_boost = 1;
    int now_bgm = -1, last_snd_no = -1, current_ambience = -1;
    bool waits_for_jingle = false;  ///< the music waits for a jingle to end
    bool paused = false;

    void apply_volumes() {
        music.set_volume(music_volume * kMusicGain * ducking_gain);
        jingle.set_volume(effect_volume * kMusicGain);
        ambience.set_volume(effect_volume * kAmbienceGain * ambience_boost);
        for (rt::Player* player : {&effects, &effects2, &character_tune})
            player->set_volume(SndDrv::get_se_vol_adjust(effect_volume));
    }
    void start_music() {
        waits_for_jingle = false;
        ducking_gain = 1;
        apply_volumes();
        constexpr bool kLoop = true;
        if (is_resumed)
            music.loop_from(start_position, kResumeFadeSeconds);
        else
            music.play(kLoop);
    }
    void stop_music(float seconds) {
        if (music.clip() && !waits_for_jingle) {
            const double heard_seconds = music.position() - start_position;
            if (heard_seconds >= 0 && heard_seconds < kBarelyHeardSeconds)
                seconds = kShortFadeSeconds;
            resume_positions[now_bgm] = music.position();
        }
        music.set_clip(nullptr, seconds);
        waits_for_jingle = false;
        now_bgm = -1;
    }
    ClipPtr load(int no) const {
        const std::string name = sound_name(no);
        return name.empty() ? nullptr : rt::Clip::load(resources.find("sounds/" + name, ".ogg"));
    }
    ClipPtr load_music(const GameLib& app, int no) const {
        if (const auto bundled = bundled_music(app, no)) return rt::Clip::stream(*bundled);
        const std::filesystem::path file = resources.find("sounds/" + sound_name(no), ".ogg");
        std::error_code missing;
        const std::size_t size = std::filesystem::file_size(file, missing);
        return missing ? load(no) : rt::Clip::stream({file, 0, size});
    }
    const ClipPtr& cached_clip(int no) {
        const auto [found, is_new] = clips.try_emplace(no);
        if (is_new) found->second = load(no);
        return found->second;
    }
};

namespace SndDrv {

void snd_init(GameLib& app, rt::Mixer& mixer, const rt::Resources& resources) {
    app.sys->sound = std::make_shared<SoundState>(mixer, resources);
    app.sys->sound->apply_volumes();
}

void bgm_req(GameLib& app, int no, bool resume) {
    SoundState* state = app.sys->sound.get();
    if (!state || (no == state->now_bgm && state->music.clip())) return;
    // The old music keeps fading out after its clip has been replaced.
    state->stop_music(kMusicFadeOutSeconds);
    state->music.set_clip(state->load_music(app, no));
    state->is_resumed = resume;
    state->start_position = resume ? state->resume_positions[no] : 0;
    state->now_bgm = state->last_snd_no = no;
    state->waits_for_jingle = state->jingle.is_playing();
    if (!state->waits_for_jingle) state->start_music();
}

void bgm_stop(GameLib& app, float seconds) {
    if (app.sys->sound) app.sys->sound->stop_music(seconds);
}

void clear_resume_positions(GameLib& app) {
    if (app.sys->sound) app.sys->sound->resume_positions.clear();
}

void play_ambience(GameLib& app, int no) {
    SoundState* state = app.sys->sound.get();
    if (!state || no == state->current_ambience) return;
    state->current_ambience = no;
    state->ambience.set_clip(state->load(no), kAmbienceFadeSeconds);
    state->ambience.loop_from(0, kAmbienceFadeSeconds);
}

void se_req(GameLib& app, int no, int ch) {
    SoundState* state = app.sys->sound.get();
    if (!state || state->paused) return;
    const ClipPtr& clip = state->cached_clip(no);
    if (!clip) return;
    if (ch == kChannelJingle) {
        state->jingle.set_clip(clip, kMusicFadeOutSeconds);
        state->jingle.play();
        state->ducking_gain = 0;
        state->apply_volumes();
        return;
    }
    rt::Player* player = ch == kChannelEffect2 ? &state->effects2 : &state->effects;
    if (std::ranges::count(kCharacterTunes, no)) player = &state->character_tune;
    player->play_once(clip);
}

void se_stop(GameLib& app, int ch) {
    SoundState* state = app.sys->sound.get();
    if (!state) return;
    // Negative numbers also work while the game is paused. Here, all numbers do.
    if (ch < 0) ch = -ch - 1;
    if (ch == kChannelMusic) {
        state->stop_music(kMusicFadeOutSeconds);
    } else if (ch == kChannelEffect2) {
        state->effects2.stop();
    } else if (ch == kChannelJingle) {
        state->jingle.set_clip(nullptr, kShortFadeSeconds);
    } else {
        state->effects.stop();
        state->character_tune.stop();
        state->jingle.stop();
    }
}

void snd_drv_ctrl(GameLib& app) {
    SoundState* state = app.sys->sound.get();
    if (!state || state->jingle.is_playing()) return;
    if (state->waits_for_jingle) return state->start_music();
    const float target_gain = state->character_tune.is_playing() ? kDuckedMusicGain : 1;
    const float target_boost = state->music.clip() ? 1 : kAmbienceBoost;
    if (state->ducking_gain == target_gain && state->ambience_boost == target_boost) return;
    state->ducking_gain = std::clamp(target_gain, state->ducking_gain - 1 / kDuckFrames,
                                     state->ducking_gain + 1 / kMusicFadeInFrames);
    constexpr float kBoostPerFrame = (kAmbienceBoost - 1) / kAmbienceBoostFrames;
    state->ambience_boost = std::clamp(target_boost, state->ambience_boost - kBoostPerFrame,
                                       state->ambience_boost + kBoostPerFrame);
    state->apply_volumes();
}

void snd_pause(GameLib& app) {
    if (!app.sys->sound) return;
    app.sys->sound->paused = true;
    app.sys->sound->mixer.set_paused(true);
}

void snd_resume(GameLib& app) {
    if (!app.sys->sound) return;
    app.sys->sound->paused = false;
    app.sys->sound->mixer.set_paused(false);
}

void vol_set(GameLib& app, float music, float effects) {
    SoundState* state = app.sys->sound.get();
    if (!state) return;
    if (music >= 0) state->music_volume = music;
    if (effects >= 0) state->effect_volume = effects;
    state->apply_volumes();
}

float get_se_vol_adjust(float volume) { return volume * kEffectGain; }

int now_bgm(const GameLib& app) { return app.sys->sound ? app.sys->sound->now_bgm : -1; }
int last_snd_no(const GameLib& app) { return app.sys->sound ? app.sys->sound->last_snd_no : -1; }
int current_ambience(const GameLib& app) {
    return app.sys->sound ? app.sys->sound->current_ambience : -1;
}

}  // namespace SndDrv
}  // namespace seirinki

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

constexpr float kMusicRate = 0.5f, kEffectRate = 0.7f, kAirRate = 0.5f;
/// While no music plays, the background sound of a place becomes louder by this factor. The change
/// takes this number of frames.
constexpr float kAlone = 2.8f, kNearerFrames = 120;
constexpr float kReturnFrames = 30;
/// Tunes that characters hum, whistle or play on a harp. They are in a different key from the
/// music, so the music becomes quieter meanwhile.
constexpr int kOwnTunes[] = {113, 116, 160, 161, 162, 163, 164};
constexpr float kStepsBack = 0.28f, kStepFrames = 8;
constexpr float kReturns = 1, kGivesWay = 0.4f, kAirChanges = 1.5f;  // seconds
/// A scene that starts when the party arrives at a place chooses its own music, or none, within
/// this number of seconds. The place's music has hardly been heard by then, so it ends immediately.
constexpr float kHardlyBegun = 0.5f, kAtOnce = 0.05f;

using ClipPtr = std::shared_ptr<const rt::Clip>;

}  // namespace

std::string sound_name(int no) {
    for (const SoundKind& kind : kSounds) {
        const int number = no - kind.first + 1;
        if (number < 1 || number > kind.count) continue;
        return kind.name + ZeroFill(number, 2);
    }
    return {};
}

struct SoundWork {
    SoundWork(rt::Mixer& its_mixer, const rt::Resources& its_resources)
        : mixer(its_mixer), resources(its_resources) {}

    rt::Mixer& mixer;
    const rt::Resources& resources;
    rt::Player music{mixer}, air{mixer}, effects{mixer}, effects2{mixer}, jingle{mixer};
    rt::Player own_tune{mixer};
    std::map<int, ClipPtr> clips;   ///< short sounds loaded so far
    std::map<int, double> left_at;  ///< where pieces of music were interrupted, in seconds
    double began_at = 0;            ///< position in seconds at which the music was started
    bool goes_on = false;  ///< whether the music continues an interrupted piece, and so fades in
    float music_volume = 1, effect_volume = 1;
    /// Current share of the music's volume: 0 during a jingle, less than 1 while a character hums.
    float presence = 1;
    /// Factor for the volume of the place's background sound: more than 1 while no music plays.
    float nearness = 1;
    int now_bgm = -1, last_snd_no = -1, now_air = -1;
    bool waits = false;  ///< the music waits for a jingle to end
    bool paused = false;

    void apply_volumes() {
        music.set_volume(music_volume * kMusicRate * presence);
        jingle.set_volume(effect_volume * kMusicRate);
        air.set_volume(effect_volume * kAirRate * nearness);
        for (rt::Player* player : {&effects, &effects2, &own_tune})
            player->set_volume(SndDrv::get_se_vol_adjust(effect_volume));
    }
    void begin_music() {
        waits = false;
        presence = 1;
        apply_volumes();
        if (goes_on)
            music.loop_from(began_at, kReturns);
        else
            music.play(true);
    }
    void stop_music(float seconds) {
        if (music.clip() && !waits) {
            const double heard = music.position() - began_at;
            if (heard >= 0 && heard < kHardlyBegun) seconds = kAtOnce;
            left_at[now_bgm] = music.position();
        }
        music.set_clip(nullptr, seconds);
        waits = false;
        now_bgm = -1;
    }
    ClipPtr load(int no) const {
        const std::string name = sound_name(no);
        return name.empty() ? nullptr : rt::Clip::load(resources.find("sounds/" + name, ".ogg"));
    }
    ClipPtr music_of(const GameLib& app, int no) const {
        if (const auto bundled = bundled_music(app, no)) return rt::Clip::stream(*bundled);
        const std::filesystem::path file = resources.find("sounds/" + sound_name(no), ".ogg");
        std::error_code missing;
        const std::size_t size = std::filesystem::file_size(file, missing);
        return missing ? load(no) : rt::Clip::stream({file, 0, size});
    }
    const ClipPtr& short_sound(int no) {
        const auto [found, fresh] = clips.try_emplace(no);
        if (fresh) found->second = load(no);
        return found->second;
    }
};

namespace SndDrv {

void snd_init(GameLib& app, rt::Mixer& mixer, const rt::Resources& resources) {
    app.sys->sound = std::make_shared<SoundWork>(mixer, resources);
    app.sys->sound->apply_volumes();
}

void bgm_req(GameLib& app, int no, bool goes_on) {
    SoundWork* work = app.sys->sound.get();
    if (!work || (no == work->now_bgm && work->music.clip())) return;
    work->stop_music(kGivesWay);
    work->music.set_clip(work->music_of(app, no));
    work->goes_on = goes_on;
    work->began_at = goes_on ? work->left_at[no] : 0;
    work->now_bgm = work->last_snd_no = no;
    work->waits = work->jingle.playing();
    if (!work->waits) work->begin_music();
}

void bgm_stop(GameLib& app, float seconds) {
    if (app.sys->sound) app.sys->sound->stop_music(seconds);
}

void forget_pieces(GameLib& app) {
    if (app.sys->sound) app.sys->sound->left_at.clear();
}

void air_req(GameLib& app, int no) {
    SoundWork* work = app.sys->sound.get();
    if (!work || no == work->now_air) return;
    work->now_air = no;
    work->air.set_clip(work->load(no), kAirChanges);
    work->air.loop_from(0, kAirChanges);
}

void se_req(GameLib& app, int no, int ch) {
    SoundWork* work = app.sys->sound.get();
    if (!work || work->paused) return;
    const ClipPtr& clip = work->short_sound(no);
    if (!clip) return;
    if (ch == kChannelJingle) {
        work->jingle.set_clip(clip, kGivesWay);
        work->jingle.play();
        work->presence = 0;
        work->apply_volumes();
        return;
    }
    rt::Player* player = ch == kChannelEffect2 ? &work->effects2 : &work->effects;
    if (std::ranges::count(kOwnTunes, no)) player = &work->own_tune;
    player->play_once(clip);
}

void se_stop(GameLib& app, int ch) {
    SoundWork* work = app.sys->sound.get();
    if (!work) return;
    if (ch < 0) ch = -ch - 1;
    if (ch == kChannelMusic) {
        work->stop_music(kGivesWay);
    } else if (ch == kChannelEffect2) {
        work->effects2.stop();
    } else if (ch == kChannelJingle) {
        work->jingle.set_clip(nullptr, kAtOnce);
    } else {
        work->effects.stop();
        work->own_tune.stop();
        work->jingle.stop();
    }
}

void snd_drv_ctrl(GameLib& app) {
    SoundWork* work = app.sys->sound.get();
    if (!work || work->jingle.playing()) return;
    if (work->waits) return work->begin_music();
    const float music = work->own_tune.playing() ? kStepsBack : 1;
    const float place = work->music.clip() ? 1 : kAlone;
    if (work->presence == music && work->nearness == place) return;
    work->presence =
        std::clamp(music, work->presence - 1 / kStepFrames, work->presence + 1 / kReturnFrames);
    constexpr float kNearer = (kAlone - 1) / kNearerFrames;
    work->nearness = std::clamp(place, work->nearness - kNearer, work->nearness + kNearer);
    work->apply_volumes();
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
    SoundWork* work = app.sys->sound.get();
    if (!work) return;
    if (music >= 0) work->music_volume = music;
    if (effects >= 0) work->effect_volume = effects;
    work->apply_volumes();
}

float get_se_vol_adjust(float volume) { return volume * kEffectRate; }

int now_bgm(const GameLib& app) { return app.sys->sound ? app.sys->sound->now_bgm : -1; }
int last_snd_no(const GameLib& app) { return app.sys->sound ? app.sys->sound->last_snd_no : -1; }
int now_air(const GameLib& app) { return app.sys->sound ? app.sys->sound->now_air : -1; }

}  // namespace SndDrv
}  // namespace seirinki

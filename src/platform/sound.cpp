/*
 * Passes requests for music, effects and vibration on to the device, depending on the player's
 * options. Music can be delayed: bgm_req then only stores its number and a countdown, which
 * bgm_req_ctrl lowers by one per call until it starts the music. The number in shared_data.bgm_no
 * is that of the last music started, even if it was inaudible. Vibration likewise waits in vib_cnt
 * until vib_ctrl runs.
 */
#include "platform/sound.h"

#include "platform/device_services.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Numbers that scripts use instead of a piece of music.
constexpr int kNoMusic = -1, kStoreCurrentMusic = 100;
constexpr int kNoVibration = 99;
constexpr int kMinRepeatFrames = 2;

bool is_audible(const GameLib& app, SavedValue volume) {
    return get(app, volume) != 0 && get(app, saved::sound_muted) == 0;
}

/// Plays music after `frames` frames. If it is already requested or playing, nothing changes.
void request_delayed_music(GameLib& app, int no, int frames) {
    gameSystem& sys = *app.sys;
    // A repeated request must not restart the countdown. Otherwise, music requested in every frame
    // with a wait of 30 would never begin.
    const bool is_requested = sys.bgm_req_wait >= 1 && sys.bgm_req_wait_no == no;
    if (is_requested || no == SndDrv::now_bgm(app)) return;
    sys.bgm_req_wait = frames;
    sys.bgm_req_wait_no = no;
}

}  // namespace

void bgm_req(GameLib& app, int no, int wait) {
    gameSystem& sys = *app.sys;
    if (no == kNoMusic) return;
    if (no == kStoreCurrentMusic) {
        app.bk_bgm = sys.shared_data.bgm_no;
        return;
    }
    if (wait >= 1) return request_delayed_music(app, no, wait);
    // An immediate request cancels a delayed one, which would otherwise replace this music later.
    sys.bgm_req_wait = 0;
    if (is_audible(app, saved::option_music_volume)) SndDrv::bgm_req(app, no);
    sys.shared_data.bgm_no = no;
}

void resume_bgm(GameLib& app, int no) {
    if (no == kNoMusic) return;
    constexpr bool kResume = true;
    app.sys->bgm_req_wait = 0;
    if (is_audible(app, saved::option_music_volume)) SndDrv::bgm_req(app, no, kResume);
    app.sys->shared_data.bgm_no = no;
}

void play_ambience(GameLib& app, int no) { SndDrv::play_ambience(app, no); }

void bgm_stop(GameLib& app, float seconds) {
    SndDrv::bgm_stop(app, seconds);
    app.sys->shared_data.bgm_no = -1;
}

void bgm_req_ctrl(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (sys.bgm_req_wait < 1) return;
    --sys.bgm_req_wait;
    // With a wait of 3, the third call starts the music. Volume and mute are checked only now, not
    // when the request was made.
    if (sys.bgm_req_wait == 0) bgm_req(app, sys.bgm_req_wait_no);
}

void bgm_req_ctrl_init(GameLib& app) { app.sys->bgm_req_wait = 0; }

void snd_req_sub(GameLib& app, int no, int ch) {
    gameSystem& sys = *app.sys;
    const bool is_repeated = no == sys.plyKeepSe && sys.plyKeepSeTime != 0;
    // Only the effect channel drops quick repeats; on other channels the same number can be
    // requested again at once.
    if (ch == kChannelEffect && is_repeated) return;
    const SavedValue volume =
        ch == kChannelMusic ? saved::option_music_volume : saved::option_effect_volume;
    if (is_audible(app, volume)) SndDrv::se_req(app, no, ch);
    if (ch != kChannelEffect) return;
    sys.plyKeepSe = no;
    sys.plyKeepSeTime = kMinRepeatFrames;
}

void snd_stop(GameLib& app, int ch) { SndDrv::se_stop(app, ch); }

int SndVolGet(const GameLib& app) { return get(app, saved::option_music_volume); }
int SeVolGet(const GameLib& app) { return get(app, saved::option_effect_volume); }

void snd_vol_chg(GameLib& app) {
    const float music = static_cast<float>(SndVolGet(app)) / 100;
    SndDrv::vol_set(app, music, static_cast<float>(SeVolGet(app)) / 100);
}

void snd_vol_chg_idx(GameLib& app, int idx, int vol) {
    constexpr int kMusicIndex = 0, kEffectsIndex = 1;
    constexpr float kUnchanged = -1;
    const float volume = static_cast<float>(vol) / 100;
    // Index 1 with volume 50 passes -1 and 0.5, so the music keeps its volume. The saved options
    // don't change.
    SndDrv::vol_set(app, idx == kMusicIndex ? volume : kUnchanged,
                    idx == kEffectsIndex ? volume : kUnchanged);
}

void vib_time_set(GameLib& app, int time) {
    // The counter is set rather than increased, so several requests before the next vib_ctrl cause
    // a single vibration.
    if (time != kNoVibration && get(app, saved::option_vibration) != 0) app.vib_cnt = 1;
}

void vib_ctrl(GameLib& app) {
    if (app.vib_cnt < 1) return;
    vibrate(app);
    --app.vib_cnt;
}

}  // namespace seirinki

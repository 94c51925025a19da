#include "script/sounds.h"

#include "field/map/map_music.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Plays a piece of music or runs a music command. Numbers up to 13 = pieces of music, 14 to 17 =
/// jingles, 18 to 89 = the piece with this number + 100, from 90 on = commands.
void play_music(GameLib& app, int number) {
    enum {
        kFirstJingle = 14,
        kFirstExtraMusic = 18,
        kMapMusic = 90,
        kResetMapMusic = 95,
        kResumeStoredMusic,
        kStoreMusic,
        kResumeInterrupted,
        kInterrupt
    };
    constexpr int kRememberOnly = 100, kExtraMusicOffset = 100;
    constexpr float kFadeSeconds = 1.5F;
    if (number == kStoreMusic) {
        app.sys->scr_snd_memo = app.sys->shared_data.bgm_no;
        return;
    }
    app.map_bgm_req_flg = false;
    if (number < kFirstJingle) return bgm_req(app, number);
    if (number < kFirstExtraMusic) return snd_req_sub(app, number, kChannelJingle);
    if (number < kMapMusic) return bgm_req(app, number + kExtraMusicOffset);
    switch (number) {
        case kResetMapMusic:
            set(app, saved::music_request, -1);
            [[fallthrough]];
        case kMapMusic:
            return map_bgm_req_set(app);
        case kResumeStoredMusic:
            return resume_bgm(app, app.sys->scr_snd_memo);
        case kResumeInterrupted:
            return resume_bgm(app, app.bk_bgm);
        case kInterrupt:
            bgm_req(app, kRememberOnly);
            return bgm_stop(app, kFadeSeconds);
        default:
            return;
    }
}

}  // namespace

void scr_snd_req(GameLib& app, int channel, int number) {
    constexpr int kExtraSoundChannel = 4, kExtraSoundOffset = 100, kEffectSoundOffset = 13;
    if (channel == kChannelMusic) return play_music(app, number);
    if (channel == kExtraSoundChannel)
        return snd_req_sub(app, number + kExtraSoundOffset, kChannelEffect);
    snd_req_sub(app, number + kEffectSoundOffset, channel);
}

}  // namespace seirinki

#include "script/sounds.h"

#include "field/map/map_music.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Plays a piece of music or runs a music command. Numbers up to 13 = pieces of music, 14 to 17 =
/// jingles, 18 to 89 = the piece with this number + 100, from 90 on = commands.
void play_music(GameLib& app, int number) {
    enum {
        kFirstJingle = 14,
        kFirstLater = 18,
        kMapMusic = 90,
        kMapMusicAgain = 95,
        kRemembered,
        kRemember,
        kGoOn,
        kInterrupt
    };
    constexpr int kRememberOnly = 100, kLater = 100;
    constexpr float kSoftly = 1.5F;  // seconds
    if (number == kRemember) {
        app.sys->scr_snd_memo = app.sys->shared_data.bgm_no;
        return;
    }
    app.map_bgm_req_flg = false;
    if (number < kFirstJingle) return bgm_req(app, number);
    if (number < kFirstLater) return snd_req_sub(app, number, kChannelJingle);
    if (number < kMapMusic) return bgm_req(app, number + kLater);
    switch (number) {
        case kMapMusicAgain:
            set(app, place::music_request, -1);
            [[fallthrough]];
        case kMapMusic:
            return map_bgm_req_set(app);
        case kRemembered:
            return bgm_go_on(app, app.sys->scr_snd_memo);
        case kGoOn:
            return bgm_go_on(app, app.bk_bgm);
        case kInterrupt:
            bgm_req(app, kRememberOnly);
            return bgm_stop(app, kSoftly);
        default:
            return;
    }
}

}  // namespace

void scr_snd_req(GameLib& app, int channel, int number) {
    constexpr int kLaterSounds = 4, kFirstLater = 100, kFirstEffect = 13;
    if (channel == kChannelMusic) return play_music(app, number);
    if (channel == kLaterSounds) return snd_req_sub(app, number + kFirstLater, kChannelEffect);
    snd_req_sub(app, number + kFirstEffect, channel);
}

}  // namespace seirinki

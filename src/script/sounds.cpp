/*
 * Sorts the numbers of a text into pieces of music, jingles, sound effects and commands, and
 * shifts some of them to reach higher numbers. Two separate fields remember a piece:
 * `scr_snd_memo` for storing and `bk_bgm` for interrupting, so an interruption doesn't overwrite a
 * stored piece.
 */
#include "script/sounds.h"

#include "field/map/map_music.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Commands that a text can select instead of a piece of music.
enum MusicCommand {
    kMapMusic = 90,
    kResetMapMusic = 95,
    kResumeStoredMusic,
    kStoreMusic,
    kResumeInterrupted,
    kInterrupt
};

void run_music_command(GameLib& app, int command) {
    constexpr float kFadeSeconds = 1.5F;
    switch (command) {
        case kResetMapMusic:
            set(app, saved::music_request, -1);
            [[fallthrough]];
        case kMapMusic:
            return map_bgm_req_set(app);
        case kStoreMusic:
            app.sys->scr_snd_memo = app.sys->shared_data.bgm_no;
            return;
        case kResumeStoredMusic:
            return resume_bgm(app, app.sys->scr_snd_memo);
        case kInterrupt:
            app.bk_bgm = app.sys->shared_data.bgm_no;
            return bgm_stop(app, kFadeSeconds);
        case kResumeInterrupted:
            return resume_bgm(app, app.bk_bgm);
        default:
            // Numbers 91 to 94 end here and start nothing, though `play_music` has already cleared
            // `map_bgm_req_flg`.
            return;
    }
}

/// Plays a piece of music or a jingle, or runs a music command, depending on the number.
void play_music(GameLib& app, int number) {
    constexpr int kFirstJingle = 14, kFirstExtraMusic = 18, kFirstCommand = kMapMusic;
    constexpr int kExtraMusicOffset = 100;
    const bool changes_music = number != kStoreMusic;
    // Storing only copies the current number, so it alone leaves this flag as it is.
    if (changes_music) app.map_bgm_req_flg = false;
    // 14 to 17 are jingles, and 18 to 89 become 118 to 189: 20 plays piece 120.
    if (number < kFirstJingle)
        bgm_req(app, number);
    else if (number < kFirstExtraMusic)
        snd_req_sub(app, number, kChannelJingle);
    else if (number < kFirstCommand)
        bgm_req(app, number + kExtraMusicOffset);
    else
        run_music_command(app, number);
}

}  // namespace

void scr_snd_req(GameLib& app, int channel, int number) {
    constexpr int kExtraSoundChannel = 4, kExtraSoundOffset = 100, kEffectSoundOffset = 13;
    if (channel == kChannelMusic) return play_music(app, number);
    // On channel 4, number 5 becomes 105; on the other sound channels it becomes 18.
    if (channel == kExtraSoundChannel)
        return snd_req_sub(app, number + kExtraSoundOffset, kChannelEffect);
    snd_req_sub(app, number + kEffectSoundOffset, channel);
}

}  // namespace seirinki

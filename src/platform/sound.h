#pragma once

#include "platform/sound_driver.h"

// Requests for music and sounds. The volumes and the sound switch in the settings decide which
// requests reach the driver. They never affect the state of the game.

namespace seirinki {
struct GameLib;

/// The channels on which sounds play. All sounds share one numbering: 0 to 13 = music, 14 to 17 =
/// jingles, 18 to 97 = effects. Later additions: 104 to 119 and 160 to 199 = effects, 120 to 159 =
/// music, from 200 on = background sounds of places.
enum SoundChannel : int {
    kChannelMusic = 0,
    kChannelEffect = 1,
    kChannelEffect2 = 2,  ///< for effects that are stopped separately
    kChannelJingle = 3,   ///< the music is silent for as long as it lasts
};

/// Sound effects that the code itself plays.
namespace sound {
inline constexpr int door = 18, stairs = 20, cursor = 26, confirm = 27, window = 28, coins = 29,
                     equipped = 30, landing = 32, running_away = 34, lid = 37, saved = 39,
                     level_gained = 40, learned = 41, airship_rises = 43, airship_lands = 45,
                     companion_defeated = 70;
}

/// Plays music `no`, immediately or after `wait` frames. -1 does nothing. 100 only stores the
/// number of the current music in `bk_bgm`.
void bgm_req(GameLib& app, int no, int wait = 0);
/// Plays the music of a place, and continues where a battle or a scene interrupted it.
void resume_bgm(GameLib& app, int no);
/// Fades the music out within this number of seconds.
void bgm_stop(GameLib& app, float seconds = 0.6F);
/// Plays the background sound of a place, such as rain or running water, below its music; -1 =
/// none.
void play_ambience(GameLib& app, int no);
/// Counts down to a delayed request for music. Call once per frame.
void bgm_req_ctrl(GameLib& app);

/// Plays a sound once. The same effect isn't started twice within two frames.
void snd_req_sub(GameLib& app, int no, int ch);
void snd_stop(GameLib& app, int ch);

/// Volume options, 0 to 100, and their default.
inline constexpr int kDefaultVolume = 50;
int SndVolGet(const GameLib& app);
int SeVolGet(const GameLib& app);
/// Passes the volume options on to the driver.
void snd_vol_chg(GameLib& app);

/// Requests one vibration, unless `time` is 99 or the player has switched vibration off.
void vib_time_set(GameLib& app, int time);
/// Vibrates if that was requested. Call once per frame.
void vib_ctrl(GameLib& app);

// Not called yet.

/// Cancels a delayed request for music.
void bgm_req_ctrl_init(GameLib& app);
/// Previews a volume from 0 to 100. `idx`: 0 = music, 1 = effects.
void snd_vol_chg_idx(GameLib& app, int idx, int vol);

}  // namespace seirinki

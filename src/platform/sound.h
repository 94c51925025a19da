#pragma once

#include "platform/sound_driver.h"

// What the game asks to be heard. The player's volumes and the sound switch decide here what goes
// on to the driver; the game's own state never depends on them.

namespace seirinki {
struct GameLib;

/// Sounds are numbered through: music 0 to 13, jingles 14 to 17, effects 18 to 97; what came later
/// has effects 104 to 119 and from 160 on, and music 120 to 159.
enum SoundChannel : int {
    kChannelMusic = 0,
    kChannelEffect = 1,
    kChannelEffect2 = 2,  ///< stopped apart from the first
    kChannelJingle = 3,   ///< the music is silent for as long as it lasts
};

/// Effects that the game itself asks for.
namespace sound {
inline constexpr int door = 18, stairs = 20, cursor = 26, confirm = 27, window = 28, coins = 29,
                     equipped = 30, landing = 32, running_away = 34, lid = 37, saved = 39,
                     level_gained = 40, learned = 41, airship_rises = 43, airship_lands = 45,
                     companion_falls = 70;
}

/// Plays music `no`, at once or `wait` frames later. -1 does nothing; 100 only remembers in
/// `bk_bgm` what plays.
void bgm_req(GameLib& app, int no, int wait = 0);
/// The music of a place, which goes on from where it was when a battle or a scene began.
void bgm_go_on(GameLib& app, int no);
/// The music leaves within so many seconds.
void bgm_stop(GameLib& app, float seconds = 0.6F);
/// What a place sounds like besides its music, or -1.
void air_req(GameLib& app, int no);
/// Counts a delayed request down. Once a frame.
void bgm_req_ctrl(GameLib& app);

/// Plays a sound once. The same effect isn't started twice within two frames.
void snd_req_sub(GameLib& app, int no, int ch);
void snd_stop(GameLib& app, int ch);

/// Volume options, 0 to 100, and where they begin.
inline constexpr int kUsualVolume = 50;
int SndVolGet(const GameLib& app);
int SeVolGet(const GameLib& app);
/// Hands the volume options on to the driver.
void snd_vol_chg(GameLib& app);

/// Asks for one vibration, unless `time` is 99 or the player wants none.
void vib_time_set(GameLib& app, int time);
/// Vibrates when that was asked for. Once a frame.
void vib_ctrl(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Forgets a delayed request.
void bgm_req_ctrl_init(GameLib& app);
/// Tries out a volume from 0 to 100: `idx` 0 music, 1 effects.
void snd_vol_chg_idx(GameLib& app, int idx, int vol);

}  // namespace seirinki

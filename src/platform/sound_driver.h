#pragma once

#include <string>

namespace rt {
class Mixer;
class Resources;
}  // namespace rt

namespace seirinki {
struct GameLib;

/// File name of a sound without its ending: "bgm_01", "jin_01", "se_01" …; empty outside of the
/// table.
std::string sound_name(int no);

/// Plays one looping piece of music, the background sound of a place below it, short sounds over
/// it, and jingles that silence the music: two tunes never sound at once. Without `snd_init`, as in
/// tests of rules, everything stays silent.
namespace SndDrv {

void snd_init(GameLib& app, rt::Mixer& mixer, const rt::Resources& resources);

/// Plays music from its start; music that already plays continues. During a jingle the music waits
/// for the jingle to end. With `goes_on` it continues from where it was last interrupted.
void bgm_req(GameLib& app, int no, bool goes_on = false);
/// Fades the music out within so many seconds.
void bgm_stop(GameLib& app, float seconds);
/// Forgets where pieces of music were interrupted, so that each one begins at its start again.
void forget_pieces(GameLib& app);
/// Loops the background sound of a place, below its music; -1 for none.
void air_req(GameLib& app, int no);
/// Plays a sound once on a channel.
void se_req(GameLib& app, int no, int ch);
/// Stops the sound on a channel. -1 also stands for the music.
void se_stop(GameLib& app, int ch);

/// Fades the music in again after a jingle, over 30 frames, and lowers it while a character hums.
/// Called once a frame.
void snd_drv_ctrl(GameLib& app);

/// Pause all sounds, and resume them where they stopped.
void snd_pause(GameLib& app);
void snd_resume(GameLib& app);

/// Sets the volumes, from 0 to 1; a volume below 0 stays as it was.
void vol_set(GameLib& app, float music, float effects);
/// Converts the volume option of effects into the volume at which they are played. For visual
/// effects that play their own sounds.
float get_se_vol_adjust(float volume);

/// The music that plays, or -1; and the music that was started last, also when it has ended.
int now_bgm(const GameLib& app);
int last_snd_no(const GameLib& app);
/// The background sound of the place, or -1.
int now_air(const GameLib& app);

}  // namespace SndDrv
}  // namespace seirinki

#pragma once

#include <string>

namespace rt {
class Mixer;
class Resources;
}  // namespace rt

namespace seirinki {
struct GameLib;

/// Returns the file name of a sound without its extension: "bgm_01", "jin_01", "se_01" …, or "" if
/// there is no such sound.
std::string sound_name(int no);

/// Plays one looping piece of music, the background sound of a place, short sounds, and jingles. A
/// jingle silences the music, so that two tunes never play at once. Without `snd_init`, for example
/// in tests of the game's rules, everything stays silent.
namespace SndDrv {

void snd_init(GameLib& app, rt::Mixer& mixer, const rt::Resources& resources);

/// Plays music from the start. Music that is already playing continues. During a jingle, the music
/// waits until the jingle has ended. With `resume`, it continues where it was last interrupted.
void bgm_req(GameLib& app, int no, bool resume = false);
/// Fades the music out within this number of seconds.
void bgm_stop(GameLib& app, float seconds);
/// Clears the positions at which pieces of music were interrupted, so that each one starts from the
/// beginning.
void clear_resume_positions(GameLib& app);
/// Loops the background sound of a place, below its music; -1 for none.
void play_ambience(GameLib& app, int no);
/// Plays a sound once on a channel.
void se_req(GameLib& app, int no, int ch);
/// Stops the sound on a channel. `kChannelEffect` also stops a jingle. Channels can also be given
/// as negative numbers: -1 = channel 0, -2 = channel 1, and so on.
void se_stop(GameLib& app, int ch);

/// Fades the music in again after a jingle, over 30 frames, and lowers it while a character hums.
/// Call once per frame.
void snd_drv_ctrl(GameLib& app);

/// Pause all sounds, and resume them where they stopped.
void snd_pause(GameLib& app);
void snd_resume(GameLib& app);

/// Sets the volumes, from 0 to 1. A negative value leaves a volume unchanged.
void vol_set(GameLib& app, float music, float effects);
/// Converts the volume of sound effects, as set by `vol_set`, into the volume at which they are
/// played.
float get_se_vol_adjust(float volume);

/// Return the music that is playing, or -1, and the music that was started last, even if it has
/// ended.
int now_bgm(const GameLib& app);
int last_snd_no(const GameLib& app);
/// Returns the background sound of the place, or -1.
int current_ambience(const GameLib& app);

}  // namespace SndDrv
}  // namespace seirinki

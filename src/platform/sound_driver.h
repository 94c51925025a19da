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

/// One looping piece of music, the sound of a place below it, short sounds over it, and jingles
/// that silence the music: two tunes never sound at once. Without `snd_init`, as in tests of rules,
/// everything stays silent.
namespace SndDrv {

void snd_init(GameLib& app, rt::Mixer& mixer, const rt::Resources& resources);

/// Plays music from its start, or lets it go on when it already plays. During a jingle it waits
/// for its end. `goes_on`: from where it was when it last gave way.
void bgm_req(GameLib& app, int no, bool goes_on = false);
/// The music leaves within so many seconds.
void bgm_stop(GameLib& app, float seconds);
/// Every piece begins at its start when it is next heard.
void forget_pieces(GameLib& app);
/// What a place sounds like besides its music: a loop, or -1 for nothing.
void air_req(GameLib& app, int no);
/// Plays a sound once on a channel.
void se_req(GameLib& app, int no, int ch);
/// Ends what a channel plays. -1 also means the music.
void se_stop(GameLib& app, int ch);

/// Brings the music back after a jingle, over 30 frames, and lowers it while somebody hums. Once a
/// frame.
void snd_drv_ctrl(GameLib& app);

/// Everything stands still, and goes on where it stood.
void snd_pause(GameLib& app);
void snd_resume(GameLib& app);

/// Volumes from 0 to 1; one below 0 stays as it is.
void vol_set(GameLib& app, float music, float effects);
/// An effect's volume as it is played, for sounds that effects on screen carry themselves.
float get_se_vol_adjust(float volume);

/// The music that plays, or -1; and the music that was started last, also when it has ended.
int now_bgm(const GameLib& app);
int last_snd_no(const GameLib& app);
/// What the place sounds like, or -1.
int now_air(const GameLib& app);

}  // namespace SndDrv
}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// Plays the sound or the piece of music that a text selects by a channel and a two-digit number.
/// On the music channel some numbers are commands, such as resuming an earlier piece. Channel 4
/// plays the sounds from number 100 on, which two digits can't express.
void scr_snd_req(GameLib& app, int channel, int number);

}  // namespace seirinki

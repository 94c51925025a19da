#pragma once

namespace seirinki {
struct GameLib;

/// Plays what a text asks for by a channel and a number of two digits: a sound or a piece of music.
/// On the music's channel some numbers are commands, such as going on with an earlier piece.
/// Channel 4 plays the sounds from 100 on, which two digits can't name.
void scr_snd_req(GameLib& app, int channel, int number);

}  // namespace seirinki

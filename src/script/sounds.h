#pragma once

namespace seirinki {
struct GameLib;

/// What texts ask for by a channel and a number of two digits: a tune, or what else a number means
/// on the music's channel. On channel 4 are the sounds that these don't reach.
void scr_snd_req(GameLib& app, int channel, int number);

}  // namespace seirinki

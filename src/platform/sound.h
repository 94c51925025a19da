#pragma once

namespace seirinki {
struct GameLib;

/// Plays sound `no` on channel `ch`: 0 music, 1 effects.
void snd_req_sub(GameLib& app, int no, int ch);

}  // namespace seirinki

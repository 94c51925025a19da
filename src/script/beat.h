#pragma once

namespace seirinki {
struct GameLib;

/// A script may have a value count 0, 1, 0, 1 … while the player is free: S[48], to which people
/// and places answer with their conditions. S[49] counts frames, S[50] is how long a beat lasts (0:
/// none), S[51] how many there are, with a sound for beat 1 in its upper half.
void beat_step(GameLib& app);

}  // namespace seirinki

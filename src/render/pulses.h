#pragma once

namespace seirinki {
struct GameLib;

// Numbers that swing with time, for the brightness and size of things that should catch the eye.

/// The pulsing brightness, in percent, of the item that the cursor is on.
int gpad_col_par_get(const GameLib& app);

/// Swings from `max` down by `num` and back, `spd` steps a frame. Nobody calls it yet.
int ping_pong_num_get2(const GameLib& app, int max, int num, int spd);
/// Moves evenly from `num` to `max` and back, once every `spd` seconds.
int ping_pong_num_getT(const GameLib& app, int max, int num, float spd);

// Nobody calls these yet; each says what it is for.

/// Swings from `max` down by `num` and back, one step every `spd` frames.
int ping_pong_num_get(const GameLib& app, int max, int num, int spd);

}  // namespace seirinki

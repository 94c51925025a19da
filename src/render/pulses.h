#pragma once

namespace seirinki {
struct GameLib;

// Values that oscillate over time, for the brightness and size of elements that should attract
// attention.

/// Returns the pulsing brightness, in percent, of the item under the cursor.
int gpad_col_par_get(const GameLib& app);

/// Swings from `max` down by `num` and back, `spd` steps a frame. Not called yet.
int ping_pong_num_get2(const GameLib& app, int max, int num, int spd);
/// Returns a value that moves linearly from `num` to `max` and back, once every `spd` seconds.
int ping_pong_num_getT(const GameLib& app, int max, int num, float spd);

// Not called yet: the function below.

/// Returns a value that falls from `max` by `num` and rises again, one step every `spd` frames.
int ping_pong_num_get(const GameLib& app, int max, int num, int spd);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

// Numbers that swing with time, for light and size of what shall catch the eye.

/// Brightness in percent of whatever the cursor is on.
int gpad_col_par_get(const GameLib& app);

/// The same, `spd` steps a frame. Nobody calls it yet.
int ping_pong_num_get2(const GameLib& app, int max, int num, int spd);
/// Swings evenly between `num` and `max` in `spd` seconds.
int ping_pong_num_getT(const GameLib& app, int max, int num, float spd);

// Nobody calls these yet; each says what it is for.

/// Swings from `max` down by `num` and back, one step every `spd` frames.
int ping_pong_num_get(const GameLib& app, int max, int num, int spd);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// Lets an attacker run up to its target, strike after `hit` frames, and return to its exact place.
/// `beside` leaves room for a partner who strikes too.
void run_up(GameLib& app, int attacker, int target, int hit, bool beside);

/// Each hit of a skill has its swing: it lands after `hit` frames. Whoever strikes `around` goes on
/// to each target; everybody stays until the last hit.
void swing(GameLib& app, int attacker, int target, int hit, bool around);

/// Nobody goes home before the last of its blows has struck, as a critical one does later. Once a
/// frame.
void stay_for_blows(GameLib& app);

}  // namespace seirinki

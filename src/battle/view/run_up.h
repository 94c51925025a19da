#pragma once

namespace seirinki {
struct GameLib;

/// Lets an attacker run up to its target, strike after `hit` frames, and return to its exact place.
/// `beside` leaves room for a partner who strikes too.
void run_up(GameLib& app, int attacker, int target, int hit, bool beside);

/// Shows the swing for one hit of a skill, which lands after `hit` frames. With `around`, the
/// attacker moves on to each target. It returns only after the last hit.
void swing(GameLib& app, int attacker, int target, int hit, bool around);

/// Keeps attackers from returning before the last of their blows has landed; critical hits land
/// later than others. Once a frame.
void stay_for_blows(GameLib& app);

}  // namespace seirinki

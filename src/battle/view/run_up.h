#pragma once

namespace seirinki {
struct GameLib;

/// Makes an attacker run up to its target, hit it after `hit` frames, and return to its exact
/// place. `beside` leaves room for a partner who attacks as well.
void run_up(GameLib& app, int attacker, int target, int hit, bool beside);

/// Shows the swing for one hit of a skill, which lands after `hit` frames. If `around` is true, the
/// attacker moves on to each target. The attacker returns only after the last hit.
void swing(GameLib& app, int attacker, int target, int hit, bool around);

/// Prevents attackers from returning before their last hit has landed, because critical hits land
/// later than others. Call once per frame.
void stay_for_blows(GameLib& app);

}  // namespace seirinki

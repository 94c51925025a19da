#pragma once

namespace seirinki {
struct GameLib;

/// Makes an attacker run up to its target, hit it after `hit_frame` frames, and return to its exact
/// place. With `has_partner`, it leaves room for a partner who attacks as well.
void run_and_hit(GameLib& app, int attacker, int target, int hit_frame, bool has_partner);

/// Shows the swing for one hit of a skill, which lands after `hit_frame` frames. If
/// `moves_to_target` is true, the attacker moves on to each target. The attacker returns only after
/// the last hit.
void show_swing(GameLib& app, int attacker, int target, int hit_frame, bool moves_to_target);

/// Prevents attackers from returning before their last hit has landed, because critical hits land
/// later than others. Call once per frame.
void delay_attacker_returns(GameLib& app);

}  // namespace seirinki

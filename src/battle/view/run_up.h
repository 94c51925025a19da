#pragma once

namespace seirinki {
struct GameLib;

/// Lets an attacker run up to its target, strike after `hit` frames, and return to its exact place.
/// Somebody who strikes together with others has a place beside them.
enum class Beside { nobody, partner };
void run_up(GameLib& app, int attacker, int target, int hit, Beside beside = Beside::nobody);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// Lets battlers that have fallen deal a last blow if they were prepared for it: a member strikes
/// back at the attacker, an enemy blows up and hurts the whole party. Returns whether any did.
bool deal_last_blows(GameLib& app);

}  // namespace seirinki

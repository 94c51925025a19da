#pragma once

namespace seirinki {
struct GameLib;

/// What an enemy brings along by nature: resistances, mirrors, counters and the like, and two
/// resistances by luck for a large variant.
void apply_enemy_traits(GameLib& app, int idx);

}  // namespace seirinki

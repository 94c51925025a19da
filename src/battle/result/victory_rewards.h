#pragma once

namespace seirinki {
struct GameLib;

/// Calculates the rewards of a won battle, including bonuses from formations, equipment and boosts,
/// and pays out the gold. Experience and skill points are stored in `btl_get_exp`,
/// `btl_get_skill_point` and their bonus fields, and are given out later.
void BtlResultInit(GameLib& app);

}  // namespace seirinki

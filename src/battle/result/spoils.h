#pragma once

namespace seirinki {
struct GameLib;

/// Works out what a won battle pays, including bonuses from formations, gear and boosts, and pays
/// the gold. Experience and skill points wait in `btl_get_exp`, `btl_get_skill_point` and their
/// bonuses.
void BtlResultInit(GameLib& app);

}  // namespace seirinki

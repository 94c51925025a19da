#pragma once

namespace seirinki {
struct gameSystem;

/// From now on battles are seen: what they ask of their stage (`BattleStage`) is done here.
void connect_battle_view(gameSystem& sys);

}  // namespace seirinki

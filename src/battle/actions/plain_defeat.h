#pragma once

namespace seirinki {
struct GameLib;

/// Why a battler leaves.
enum class Defeat : int { fallen = 0, in_union = 2 };

/// Takes a battler that has no HP left out of the battle.
void BtlDeathSet(GameLib& app, int idx, Defeat how);

}  // namespace seirinki

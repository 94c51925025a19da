#pragma once

namespace seirinki {
struct GameLib;

/// What an enemy brings along by nature: resistances, mirrors, counters and the like, and two
/// resistances by luck for a large variant.
void apply_enemy_traits(GameLib& app, int idx);

/// Applies what belongs to a battler for the whole battle: an enemy's nature, or what a member's
/// equipment holds up. Also when it comes back, or has lost its states (`at_start` false).
void BtlJyouchuuKoukaChk(GameLib& app, int idx, bool at_start);

}  // namespace seirinki

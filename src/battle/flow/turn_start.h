#pragma once

namespace seirinki {
struct GameLib;

/// Prepares the turn of the next battler: counts the turn, fills a member's break gauge a little,
/// and clears all flags of the previous action. A turn that continues with a prepared skill isn't
/// counted again.
void BtlInitEveryTurn(GameLib& app);

}  // namespace seirinki

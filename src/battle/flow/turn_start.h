#pragma once

namespace seirinki {
struct GameLib;

/// Prepares the turn of the next battler: counts it, fills a member's break gauge a little, and
/// clears every mark of the previous action. A turn that goes on with a prepared skill isn't
/// counted again.
void BtlInitEveryTurn(GameLib& app);

}  // namespace seirinki

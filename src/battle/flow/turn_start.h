#pragma once

namespace seirinki {
struct GameLib;

/// Prepares the turn of whoever is next: counts it, fills the break gauge a little, and forgets
/// every mark of the action before. A turn that goes on with a prepared skill isn't counted again.
void BtlInitEveryTurn(GameLib& app);

}  // namespace seirinki

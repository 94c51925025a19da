#pragma once

namespace seirinki {
struct GameLib;

/// Whoever has fallen prepared may hurt others once more: strike back at its killer, or blow up
/// among the party. True when somebody did.
bool deal_last_blows(GameLib& app);

}  // namespace seirinki

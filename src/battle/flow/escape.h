#pragma once

namespace seirinki {
struct GameLib;

/// Runs one frame of the prompt that asks whether to escape. The cursor starts on "no".
void BtlPlyEscapeAskCtrl(GameLib& app);

/// Runs one frame of the party's attempt to escape. The faster the acting member is compared with
/// the enemies, the more likely the attempt succeeds.
void BtlPlyEscapeCtrl(GameLib& app);

/// Runs one frame of an enemy's escape.
void BtlActionEscapeEmy(GameLib& app);

}  // namespace seirinki

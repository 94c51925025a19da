#pragma once

namespace seirinki {
struct GameLib;

/// Runs one frame of the question whether to run away. The cursor starts on "no".
void BtlPlyEscapeAskCtrl(GameLib& app);

/// Runs one frame of the party's attempt to run away. It is the likelier to succeed the faster the
/// acting member is compared with the enemies.
void BtlPlyEscapeCtrl(GameLib& app);

/// Runs one frame of an enemy's escape.
void BtlActionEscapeEmy(GameLib& app);

}  // namespace seirinki

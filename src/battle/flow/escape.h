#pragma once

namespace seirinki {
struct GameLib;

/// A frame of the question whether to run away. No stands first.
void BtlPlyEscapeAskCtrl(GameLib& app);

/// A frame of the party's attempt to run away: the faster whoever leads it is beside the enemies,
/// the better.
void BtlPlyEscapeCtrl(GameLib& app);

/// A frame of an enemy's escape.
void BtlActionEscapeEmy(GameLib& app);

}  // namespace seirinki

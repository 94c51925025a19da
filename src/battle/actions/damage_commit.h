#pragma once

namespace seirinki {
struct GameLib;

/// Applies all filed damage requests for good: HP, EP and break gauges change, battlers without HP
/// fall, and sleepers that were hurt wake up. After an action, a battler that was hit may strike
/// back; after the losses at the start of a turn (`at_turn_start`) nobody does.
void BtlDamageCommit(GameLib& app, bool at_turn_start);

}  // namespace seirinki

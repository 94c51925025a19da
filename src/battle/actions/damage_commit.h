#pragma once

namespace seirinki {
struct GameLib;

/// Applies everything that was filed for good: HP, EP and gauges change, the fallen fall, sleepers
/// wake. After an action somebody may strike back; the turn's own losses (`at_turn_start`) leave
/// that out.
void BtlDamageCommit(GameLib& app, bool at_turn_start);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// Applies all queued damage requests permanently: updates HP, EP and break gauges, kills battlers
/// without HP, and wakes sleeping battlers that were hurt. After an action, a battler that was hit
/// may counterattack. After the losses at the start of a turn (`at_turn_start`), there are no
/// counterattacks.
void BtlDamageCommit(GameLib& app, bool at_turn_start);

}  // namespace seirinki

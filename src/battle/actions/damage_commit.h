#pragma once

namespace seirinki {
struct GameLib;

/// Applies all queued damage requests permanently: updates HP, EP and break gauges, kills battlers
/// without HP, and wakes sleeping battlers that were hurt. After an action, a battler that was hit
/// may counterattack. If `at_turn_start` is true, the damage is that of the start of a turn, such
/// as poison, and there are no counterattacks.
void BtlDamageCommit(GameLib& app, bool at_turn_start = false);

}  // namespace seirinki

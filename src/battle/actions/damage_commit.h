#pragma once

namespace seirinki {
struct GameLib;

/// What has caused the damage: an action, or states such as poison at the start of a turn.
enum class DamageCause { action, turn_start };
/// Applies all queued damage requests permanently: updates HP, EP and break gauges, kills battlers
/// without HP, and wakes sleeping battlers that were hurt. After an action, a battler that was hit
/// may counterattack.
void BtlDamageCommit(GameLib& app, DamageCause cause = DamageCause::action);

}  // namespace seirinki

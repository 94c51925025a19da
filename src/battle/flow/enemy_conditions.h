#pragma once

namespace seirinki {
struct GameLib;
struct BehaviourEntry;

// When a line of an enemy's behaviour script holds.

/// For choosing what to do in its turn.
bool holds_in_turn(GameLib& app, int idx, const BehaviourEntry& entry);
/// For events, which are looked for at the start of everybody's turn.
bool holds_as_event(const GameLib& app, int idx, const BehaviourEntry& entry);
/// The second condition of a line. `event_skill` tells that a skill out of turn is looked for.
bool BtlEmyAdditionalConditionCheck(const GameLib& app, int idx, int condition, bool event_skill);

}  // namespace seirinki

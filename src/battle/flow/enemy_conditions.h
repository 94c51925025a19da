#pragma once

namespace seirinki {
struct GameLib;
struct BehaviourEntry;

// Evaluates the conditions in the lines of enemies' behaviour scripts.

/// Whether a line's condition holds when the enemy chooses its action in its turn.
bool holds_in_turn(GameLib& app, int idx, const BehaviourEntry& entry);
/// Whether a line's condition holds as an event. Events are checked at the start of every battler's
/// turn.
bool holds_as_event(const GameLib& app, int idx, const BehaviourEntry& entry);
/// Whether the second condition of a line holds. `event_skill` is true when looking for a skill
/// that is used out of turn.
bool BtlEmyAdditionalConditionCheck(const GameLib& app, int idx, int condition, bool event_skill);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;
struct BehaviourEntry;

// When a line of an enemy's behaviour script holds.

/// Whether a line holds when the enemy chooses what to do in its turn.
bool holds_in_turn(GameLib& app, int idx, const BehaviourEntry& entry);
/// Whether a line holds as an event. Events are looked for at the start of every battler's turn.
bool holds_as_event(const GameLib& app, int idx, const BehaviourEntry& entry);
/// Whether the second condition of a line holds. `event_skill` is true while looking for a skill
/// that is used out of turn.
bool BtlEmyAdditionalConditionCheck(const GameLib& app, int idx, int condition, bool event_skill);

}  // namespace seirinki

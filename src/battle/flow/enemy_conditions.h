#pragma once

namespace seirinki {
struct GameLib;
struct BehaviourEntry;

// Evaluates the conditions in the lines of enemies' behaviour scripts.

/// Whether the condition of a script line holds when the enemy chooses its action in its turn. The
/// condition `odd_turn_count` also counts the turn, so call this only once per choice.
bool evaluate_turn_condition(GameLib& app, int idx, const BehaviourEntry& entry);
/// Whether the condition of a script line holds for an event. Events are checked at the start of
/// every battler's turn.
bool is_event_condition_met(const GameLib& app, int idx, const BehaviourEntry& entry);
/// Whether the second condition of a script line holds. `is_out_of_turn` is true when looking for a
/// skill that is used out of turn.
bool BtlEmyAdditionalConditionCheck(const GameLib& app, int idx, int condition,
                                    bool is_out_of_turn);

}  // namespace seirinki

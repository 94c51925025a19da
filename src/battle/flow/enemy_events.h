#pragma once

namespace seirinki {
struct GameLib;
struct BehaviourEntry;

// Events: what enemies say and do out of turn. All enemies are checked for events at the start of
// every turn.

/// Finds the next enemy with an event and starts the event. If there is none, the turn continues.
void BtlEmyEventChk(GameLib& app);
/// Runs one frame of the current event.
void BtlEmyEventSet(GameLib& app);

/// Passed as `is_out_of_turn`, so that skills which are used out of turn count as well.
inline constexpr bool kOutOfTurn = true;
/// Returns the event that is due for an enemy, or null, and stores its number in `emyThinkNo`.
const BehaviourEntry* BtlEmyEventChk_2(GameLib& app, int enemy_index, bool is_out_of_turn = false);
/// Marks the event `emyThinkNo` of an enemy as done, so that it isn't repeated immediately.
void BtlEmyEventEndSet(GameLib& app, int enemy_index);

}  // namespace seirinki

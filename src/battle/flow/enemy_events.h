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

/// Returns the event that is due for an enemy, or null, and stores its number in `emyThinkNo`. If
/// `is_out_of_turn` is true, looks for skills that are used out of turn.
const BehaviourEntry* BtlEmyEventChk_2(GameLib& app, int enemy_index, bool is_out_of_turn);
/// Marks the event `emyThinkNo` of an enemy as done, so that it isn't repeated immediately.
void BtlEmyEventEndSet(GameLib& app, int enemy_index);

}  // namespace seirinki

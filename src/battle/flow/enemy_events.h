#pragma once

namespace seirinki {
struct GameLib;
struct BehaviourEntry;

// Events: what enemies say and do out of turn. They are looked for among all enemies at the start
// of every turn.

/// Looks for the next enemy with an event and starts that. If there is none, the turn goes on.
void BtlEmyEventChk(GameLib& app);
/// Runs one frame of the event.
void BtlEmyEventSet(GameLib& app);

/// The event that is due for an enemy, or null; its number is written to `emyThinkNo`.
/// `event_skill` looks for skills out of turn.
const BehaviourEntry* BtlEmyEventChk_2(GameLib& app, int number, bool event_skill);
/// Marks the event `emyThinkNo` of an enemy as done, so that it doesn't happen again at once.
void BtlEmyEventEndSet(GameLib& app, int number);

}  // namespace seirinki

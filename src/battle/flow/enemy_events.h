#pragma once

namespace seirinki {
struct GameLib;
struct BehaviourEntry;

// What enemies say and do out of turn. At the start of every turn all of them are asked.

/// Looks for the next enemy with something to say or do. Without any the turn goes on.
void BtlEmyEventChk(GameLib& app);
/// A frame of it.
void BtlEmyEventSet(GameLib& app);

/// The event that is due for an enemy, or null; `emyThinkNo` is its number. `event_skill` looks for
/// skills out of turn.
const BehaviourEntry* BtlEmyEventChk_2(GameLib& app, int number, bool event_skill);
/// It happened: once is enough.
void BtlEmyEventEndSet(GameLib& app, int number);

}  // namespace seirinki

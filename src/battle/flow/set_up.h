#pragma once

namespace seirinki {
struct GameLib;

// The way from the field into a battle and back, one step a phase. Each writes the next phase.

/// Leaves the field.
void PhaBtlInit(GameLib& app);
/// Begins a battle, a lost one again, or the next of a chain.
void PhaBtlRetryInit(GameLib& app);
/// Has the scene ready.
void PhaBtlInitImg(GameLib& app);
/// Forgets the last battle and finds out which kind this one is.
void PhaBtlInitData(GameLib& app);
/// Loads one member's model in each frame.
void load_party(GameLib& app);
// `PhaBtlInitPlyMake` (start.h) and `PhaBtlInitEmyMake` (enemy_groups.h) come here.
/// Starts the timeline.
void PhaBtlInitData2(GameLib& app);

/// A frame of the battle.
void PhaBtlMain(GameLib& app);

/// The game went elsewhere while a battle was going on: nothing of it stays.
void leave_battle_for_good(GameLib& app);

/// Takes the battle away.
void PhaBtlEndInit(GameLib& app);
/// The party is itself again: healthy, and in its old order.
void party_after_battle(GameLib& app);
/// The field comes back for it.
void PhaBtlEndCtrl(GameLib& app);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

// The steps from the field into a battle and back. Each is a main phase (`gamPha`) and sets the
// next one.

/// Leaves the field.
void PhaBtlInit(GameLib& app);
/// Begins a battle: a new one, a lost one again, or the next of a chain.
void PhaBtlRetryInit(GameLib& app);
/// Loads the scene of the battle, which may take several frames.
void PhaBtlInitImg(GameLib& app);
/// Clears the data of the last battle and finds out whether this one belongs to a chain.
void PhaBtlInitData(GameLib& app);
/// Loads one member's model in each frame.
void load_party(GameLib& app);
// The next steps are `PhaBtlInitPlyMake` (start.h) and `PhaBtlInitEmyMake` (enemy_groups.h).
/// Starts the timeline, applies what happens at the start of a battle, and shows the scene.
void PhaBtlInitData2(GameLib& app);

/// Runs and draws one frame of the battle.
void PhaBtlMain(GameLib& app);

/// Removes a battle that is still going on when the game changes to something else, such as the
/// title.
void leave_battle_for_good(GameLib& app);

/// Removes the scene of a battle that is over.
void PhaBtlEndInit(GameLib& app);
/// Heals the party after a battle and restores its old order.
void party_after_battle(GameLib& app);
/// Prepares the party, the music and the game speed for the field, and returns there.
void PhaBtlEndCtrl(GameLib& app);

}  // namespace seirinki

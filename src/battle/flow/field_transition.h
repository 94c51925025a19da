#pragma once

namespace seirinki {
struct GameLib;

// The steps from the field into a battle and back. Each is a main phase (`gamPha`) and sets the
// next one.

/// Leaves the field.
void PhaBtlInit(GameLib& app);
/// Starts a battle: a new one, a lost one again, or the next one of a chain.
void PhaBtlRetryInit(GameLib& app);
/// Loads the scene of the battle, which may take several frames.
void PhaBtlInitImg(GameLib& app);
/// Clears the data of the last battle, and determines whether this one belongs to a chain.
void PhaBtlInitData(GameLib& app);
/// Loads the models of the party's members, one per frame.
void load_party_models(GameLib& app);
/// Starts the timeline, applies what happens at the start of a battle, and shows the scene.
/// `PhaBtlInitPlyMake` (start.h) and `PhaBtlInitEmyMake` (enemy_groups.h) run between
/// `load_party_models` and this step.
void PhaBtlInitData2(GameLib& app);

/// Runs and draws one frame of the battle.
void PhaBtlMain(GameLib& app);

/// Removes an unfinished battle when the game switches to something else, such as the title screen.
void abort_battle(GameLib& app);

/// Removes the scene of a finished battle.
void PhaBtlEndInit(GameLib& app);
/// Heals the party after a battle and restores its original order.
void restore_party_after_battle(GameLib& app);
/// Prepares the party, the music and the game speed for the field, and returns there.
void PhaBtlEndCtrl(GameLib& app);

}  // namespace seirinki

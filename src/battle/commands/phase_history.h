#pragma once

namespace seirinki {
struct GameLib;

// A command is given in steps: the menu, possibly a list, then a target. Each step is a phase of
// the battle from which the player can return to the previous one. The screens follow these phases
// automatically (see ui/screens/battle/phase_sync.h).

void enter_phase(GameLib& app, int phase);
/// Returns to the previous step. Does nothing at the first one.
void go_back(GameLib& app);
/// Forgets the steps once the command has been given, so that the player can't return to them.
void clear_phase_history(GameLib& app);

/// Whether the player is being asked to choose something.
bool is_player_choosing(const GameLib& app);
/// Whether the player came through this phase and can return to it.
bool came_through_phase(const GameLib& app, int phase);
/// Whether there is a previous step to return to.
bool can_go_back(const GameLib& app);
/// Whether the player wants to go back, by key, gamepad or the round button on the screen.
bool is_back_pressed(const GameLib& app);

}  // namespace seirinki

#pragma once

#include "common/number_types.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// How enemies and companions enter a battle that is already in progress, and how companions leave
// it.

/// Shows an enemy and moves it to its place within `frames` frames. It comes from the position of
/// `source_battler`. If that is -1, it comes from outside the screen, behind its own side.
void move_enemy_in(GameLib& app, int battler, int source_battler, int frames);
/// Makes an enemy grow out of the ground after `wait` frames.
void grow_enemy(GameLib& app, BattlerIndex battler, int wait);

/// Fades in a called companion that is `height` pixels high.
void show_companion(GameLib& app, int battler, int kind, int height);
/// Fades out a fallen companion and frees the place of its model.
void remove_companion(GameLib& app, int battler);

}  // namespace seirinki

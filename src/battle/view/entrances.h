#pragma once

#include "common/numbers.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// How enemies and companions enter a battle that has already begun, and how companions leave it.

/// Shows an enemy and moves it to its place within `frames` frames. It comes from where battler
/// `from` stands, or with -1 from outside the picture, behind its own side.
void arrive(GameLib& app, int battler, int from, int frames);
/// Lets an enemy grow from the ground after `wait` frames.
void rise(GameLib& app, BattlerNo battler, int wait);

/// Fades in a companion that was called, `height` dots high.
void arrive_as_companion(GameLib& app, int battler, int kind, int height);
/// Fades out a fallen companion and frees the place of its model.
void leave_as_companion(GameLib& app, int battler);

}  // namespace seirinki

#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;
struct Figure;
struct MoveStep;

// What people wear, carry, throw and hold between them while a scene plays. It ends with the scene.

/// Does what a step says about it; the frames until something thrown has landed.
int take_props(GameLib& app, int num, const MoveStep& step);
void end_props(GameLib& app);
/// Somebody else takes a number: what its last owner wore and held is none of theirs.
void end_props(GameLib& app, int num);

/// The picture that somebody shows: their own, or that of a pose.
int picture_of(const GameLib& app, int num);
bool kneels(const GameLib& app, int num);

/// Costume and load of a figure that looks to a side; first what is behind it, then the rest.
void draw_props_behind(GameLib& app, int num, const Figure& figure, int facing);
void draw_props_before(GameLib& app, int num, const Figure& figure, int facing);
/// What flies, and threads from hand to hand. Once a frame, above everybody.
void draw_flying_props(GameLib& app);

}  // namespace seirinki

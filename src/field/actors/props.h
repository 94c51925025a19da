#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;
struct Figure;
struct MoveStep;

// What characters wear, carry, throw and hold between them while a scene plays. All of it
// disappears when the scene ends.

/// Applies what a step of a way says about these things. Returns the frames until a thrown thing
/// has landed, else 0.
int take_props(GameLib& app, int num, const MoveStep& step);
void end_props(GameLib& app);
/// Removes the things of one character, when another character takes its number.
void end_props(GameLib& app, int num);

/// The picture that a character shows: its own, or that of a pose.
int picture_of(const GameLib& app, int num);
bool kneels(const GameLib& app, int num);

/// Draw the costume and the carried thing of a figure with this facing: first the parts behind the
/// figure, then those in front of it.
void draw_props_behind(GameLib& app, int num, const Figure& figure, int facing);
void draw_props_before(GameLib& app, int num, const Figure& figure, int facing);
/// Draws thrown things, and threads from hand to hand. Call it once a frame, above all characters.
void draw_flying_props(GameLib& app);

}  // namespace seirinki

#pragma once

#include "field/actors/bodies.h"

namespace seirinki {

// A walk is made of steps. Each step tests the next place and makes it the target; then the
// character moves there frame by frame, at its speed.

/// Returns the rank of what is in the way of a step to (x, y), land or a character; `blocked` tells
/// whether the step can be made. `Test::step` also stores the levels that the leading corners
/// reach.
enum class Test { step, question };
int mov_hit_chk(GameLib& app, int num, int x, int y, int facing, Test test = Test::step);

/// Whether the land lets a character slide to a place: 0 no, 1 yes, 2 yes, but a corner has no
/// floor.
int land_hit_chk(GameLib& app, int num, int x, int y, int slide_facing);

/// The place to which a blocked character can slide: beside the wall or person, where the way goes
/// on.
struct Slide {
    enum class Found { no, yes, talker } found = Found::no;
    Dot to{};
    int facing = 0;
};
Slide chr_nuru_move_chk(GameLib& app, int num, int facing, int speed);

/// Starts a step of `size` dots. A character that is blocked slides, pushes, turns around or stays,
/// depending on its kind.
void gctrl_gchr_move(GameLib& app, int num, int facing, int size, int speed);

/// Moves a character towards its target by one frame.
enum class Advance { stopped, arrived, going };
enum class Arrival { plain, resets_slip, on_the_dot };
Advance gctrl_gchr_move_add_sub(GameLib& app, int num, Arrival arrival);
/// The same for all characters but a player who walks freely; it also follows the ways that scripts
/// plan.
Advance gchr_move_add(GameLib& app, int num);

/// Ends the pushing of a block.
void end_push(GameLib& app);

}  // namespace seirinki

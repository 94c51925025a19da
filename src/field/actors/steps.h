#pragma once

#include "field/actors/bodies.h"

namespace seirinki {

// A walk is made of steps: a place is tested and becomes the target, then the character moves there
// by its speed, frame by frame.

/// The land and people in the way of a step to (x, y); see `blocked`. The leading corners take the
/// levels they come to, unless it is only a question.
enum class Test { step, question };
int mov_hit_chk(GameLib& app, int num, int x, int y, int facing, Test test = Test::step);

/// Whether the land lets somebody stand at a place it slides to; 2 when a corner has no floor.
int land_hit_chk(GameLib& app, int num, int x, int y, int slide_facing);

/// A place beside a wall or a person from which the way goes on.
struct Slide {
    enum class Found { no, yes, talker } found = Found::no;
    Dot to{};
    int facing = 0;
};
Slide chr_nuru_move_chk(GameLib& app, int num, int facing, int speed);

/// Begins a step of `size` dots. Whoever is blocked slides, pushes, turns or stays, by their kind.
void gctrl_gchr_move(GameLib& app, int num, int facing, int size, int speed);

/// One frame towards the target.
enum class Advance { stopped, arrived, going };
enum class Arrival { plain, resets_slip, on_the_dot };
Advance gctrl_gchr_move_add_sub(GameLib& app, int num, Arrival arrival);
/// The same for characters whose way a script has planned.
Advance gchr_move_add(GameLib& app, int num);

/// Ends the push of a block.
void end_push(GameLib& app);

}  // namespace seirinki

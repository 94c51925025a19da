#pragma once

#include "field/actors/character_flags.h"

namespace seirinki {

// A walk consists of steps. Each step tests the next position and makes it the target. Then the
// character moves there frame by frame, at its speed.

/// Bits of `player_walk_end_flg`: what the player has done since the last step was handled.
namespace walk_flag {
enum : int {
    walked = 1,
    pushed_or_scripted = 2,
    arrived = 4,  ///< a step has ended; the event or warp at its end hasn't been checked yet
    all = 7       ///< a move list has ended (move_lists.h)
};
}

/// Values of `gchr_curve_mode`: how a scripted move starts and ends.
enum MoveEase : int { kLinear = 0, kEaseInOut = 5, kEaseIn = 6, kEaseOut = 7 };

/// Tests a step to (x, y). Returns the terrain of what is in the way; pass it to `is_blocked` to
/// find out whether the step is possible. `CollisionTest::store_levels` also stores the height
/// levels that the leading corners reach.
enum class CollisionTest { store_levels, check_only };
int mov_hit_chk(GameLib& app, int num, int x, int y, int facing,
                CollisionTest test = CollisionTest::store_levels);

/// Whether the land lets a character slide to a position.
bool land_hit_chk(GameLib& app, int num, int x, int y, int slide_facing);

/// The position to which a blocked character can slide: beside the wall or person, where it can
/// continue.
struct SlideResult {
    enum class Found { no, yes, talker } found = Found::no;
    PixelPosition target{};
    int facing = 0;
};
SlideResult chr_nuru_move_chk(GameLib& app, int num, int facing, int speed);

/// Starts a step of `size` pixels. A character that is blocked slides, pushes, turns around or
/// stays, depending on its kind.
void gctrl_gchr_move(GameLib& app, int num, int facing, int size, int speed);

/// Moves a character towards its target by one frame.
enum class MoveProgress { stopped, arrived, moving };
enum class Arrival { plain, resets_slip, exact };
MoveProgress gctrl_gchr_move_add_sub(GameLib& app, int num, Arrival arrival);
/// Like `gctrl_gchr_move_add_sub`, but for all characters except a player who walks freely. Also
/// follows scripted paths.
MoveProgress gchr_move_add(GameLib& app, int num);

/// Ends the push of a block.
void end_push(GameLib& app);

}  // namespace seirinki

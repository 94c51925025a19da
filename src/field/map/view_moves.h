#pragma once

namespace seirinki {
struct GameLib;
struct Dot;

// Events send the view along a way of its own (see move_slots.h), evenly or with an eased start and
// end. Afterwards it glides back to whoever it follows.

/// One frame of that way.
void view_scrl_ctrl(GameLib& app);
/// Glides back; the event waits for it.
void CreateResetEventViewMove(GameLib& app);
/// The same at the end of an event, when the view is away and somebody can see it. True while the
/// event has to wait.
bool bring_view_back(GameLib& app);

/// Moves such a view and its way aside, because the screen has another width.
void shift_view(GameLib& app, int by);

/// What stands in the middle of a view that an event moves.
Dot view_middle(const GameLib& app);

/// Whether the view is away from whoever it follows. It stays true for two more frames.
bool IsViewMove(GameLib& app);
/// Whether it is between two places of its way.
bool IsMoveViewPosition(const GameLib& app);
/// Whether an event says where the view is, and whether the edges of the area hold it there.
bool IsViewScroll(GameLib& app);
bool IsScrollStop(GameLib& app);

/// The view is where it should be.
void ClearViewPosition(GameLib& app);
void ClearViewMove(GameLib& app);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;
struct Dot;

// Events can move the view along a path (see move_slots.h), at a constant speed or with an eased
// start and end. Afterwards it glides back to the character that it follows.

/// Moves the view along its path by a frame.
void view_scrl_ctrl(GameLib& app);
/// Starts the glide back to the followed character; the event waits for its end.
void CreateResetEventViewMove(GameLib& app);
/// Brings the view back at the end of an event: gliding if the way is short and visible, or else at
/// once. Returns true if the event has to wait for it.
bool bring_view_back(GameLib& app);

/// Moves a view that an event controls, and its path, sideways by `by` dots. Call it when the width
/// of the screen has changed.
void shift_view(GameLib& app, int by);

/// The place in the middle of a view that an event controls, in dots of the map.
Dot view_middle(const GameLib& app);

/// Whether an event has moved the view away from the character that it follows. It stays true for
/// two more frames.
bool IsViewMove(GameLib& app);
/// Whether the view is moving between two points of its path.
bool IsMoveViewPosition(const GameLib& app);
/// Whether an event controls the view's position.
bool IsViewScroll(GameLib& app);
/// Whether the view has to stay within the edges of the scroll area.
bool IsScrollStop(GameLib& app);

/// Stops the view's glide.
void ClearViewPosition(GameLib& app);
/// Stops the glide, and forgets how far an event has moved the view.
void ClearViewMove(GameLib& app);

}  // namespace seirinki

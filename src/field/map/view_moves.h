#pragma once

namespace seirinki {
struct GameLib;
struct PixelPosition;

// Events can move the view along a path (see move_slots.h), at a constant speed or with an eased
// start and end. Afterwards the view glides back to the character that it follows.

/// Moves the view along its path. Call once per frame.
void view_scrl_ctrl(GameLib& app);
/// Starts moving the view smoothly back to the followed character. The event waits until the view
/// has arrived.
void CreateResetEventViewMove(GameLib& app);
/// Returns the view to the followed character at the end of an event: smoothly if the distance is
/// short and in view, otherwise immediately. Returns true if the event has to wait for the view.
bool return_view(GameLib& app);

/// Shifts a view that an event controls, and its path, horizontally by `dx` pixels. Call when the
/// width of the screen has changed.
void shift_view(GameLib& app, int dx);

/// Returns the centre of a view that an event controls, in map pixels.
PixelPosition view_centre(const GameLib& app);

/// Whether an event has moved the view away from the character that it follows. Stays true for two
/// frames after the view has returned.
bool IsViewMove(GameLib& app);
/// Whether the view is moving between two points of its path.
bool IsMoveViewPosition(const GameLib& app);
/// Whether an event controls the view's position.
bool IsViewScroll(GameLib& app);
/// Whether the view has to stay within the edges of the scroll area.
bool IsScrollStop(GameLib& app);

/// Stops the current movement of the view.
void ClearViewPosition(GameLib& app);
/// Stops the current movement of the view, and resets the distance by which an event has moved it.
void ClearViewMove(GameLib& app);

}  // namespace seirinki

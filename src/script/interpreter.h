#pragma once

namespace seirinki {
struct GameLib;

/// Runs the event script for one frame: the message that is open, or byte code up to its next
/// pause. For a few frames around each page the script sees no key presses, so that the player
/// doesn't turn a page unread.
void scr_go(GameLib& app);

/// The most operations that may run in one frame; stops a script that never pauses.
inline constexpr int kMostOperations = 100'000;

}  // namespace seirinki

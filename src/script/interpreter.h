#pragma once

namespace seirinki {
struct GameLib;

/// Runs the event script for one frame: either the open message, or byte code up to its next pause.
/// Key presses are hidden from the script for a few frames around each page, so that the player
/// doesn't turn a page unread.
void scr_go(GameLib& app);
/// Keeps key presses visible to the script for some frames, even if a page is just starting.
void keep_keys_visible(GameLib& app, int frames);

/// The maximum number of operations in one frame. Stops a script that never pauses.
inline constexpr int kMaxOperationsPerFrame = 100'000;

}  // namespace seirinki

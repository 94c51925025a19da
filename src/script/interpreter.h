#pragma once

namespace seirinki {
struct GameLib;

/// The event script's frame: the message that runs, or byte code up to its next pause. Keys are
/// hidden from it for a few frames around each page, so that no page is missed.
void scr_go(GameLib& app);

/// Ends after so many operations even a script that never pauses.
inline constexpr int kMostOperations = 100'000;

}  // namespace seirinki

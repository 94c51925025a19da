#pragma once

namespace seirinki {
struct GameLib;

/// Runs one frame of the party on the map: turns keys, pad and taps into steps, conversations and
/// warps. Call while nothing else, such as a menu, is in control, and before the frame of the other
/// characters.
void gctrl_player_main(GameLib& app);

/// Whether the party stands on an event that hasn't started yet. The party's next step will start
/// it.
bool is_on_pending_event(GameLib& app);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// Starts the damage and healing requests whose delay is over: updates the displayed HP and EP,
/// plays the recoil animation of battlers that are hit, and counts hits and damage.
/// `draw_dam_num_chk` is true while numbers are shown or pending. Call once per battle frame.
void update_damage_requests(GameLib& app);

}  // namespace seirinki

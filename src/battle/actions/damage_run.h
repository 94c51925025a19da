#pragma once

namespace seirinki {
struct GameLib;

/// Called once per battle frame: starts the damage and healing requests whose delay is over. The
/// displayed points change, battlers that are hit recoil, and hits and damage are counted.
/// `draw_dam_num_chk` is true while numbers are shown or still to come.
void run_damage_requests(GameLib& app);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// Once a battle frame: requested damage and healing come to their turn. The points that the screen
/// shows move, whoever is hit flinches, hits and damage are counted. `draw_dam_num_chk` tells that
/// numbers still run.
void run_damage_requests(GameLib& app);

}  // namespace seirinki

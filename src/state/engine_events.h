#pragma once

#include <cstdint>
#include <vector>

namespace seirinki {

struct GameLib;

/// Things that happen in one room and that others follow. A room adds its steps when it is set up;
/// they run in that order.
struct GameEvents {
    using SlotStep = void (*)(GameLib& app, int slot);
    std::vector<SlotStep> before_save;  ///< put what lives elsewhere into the save areas
    std::vector<SlotStep> after_load;   ///< the save areas are new: follow them

    using Step = void (*)(GameLib& app);
    std::vector<Step> game_begun;      ///< a new game is set up
    std::vector<Step> leader_changed;  ///< somebody else leads on the map: set up the followers

    int game_q_save_flg = 0;  ///< 1 asks the field for an automatic save
    /// Running time when the player was last told that one has failed; -1 while they succeed.
    std::int64_t auto_save_failure_told = -1;
};

}  // namespace seirinki

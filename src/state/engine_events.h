#pragma once

#include <cstdint>
#include <vector>

namespace seirinki {

struct GameLib;

/// Events of one room (folder of the code) that other rooms react to. Each room adds its callbacks
/// when it is set up; they run in the order in which they were added.
struct GameEvents {
    using SlotStep = void (*)(GameLib& app, int slot);
    std::vector<SlotStep> before_save;  ///< copy state kept elsewhere into the save areas
    std::vector<SlotStep> after_load;   ///< the save areas have new contents: update other state

    using Step = void (*)(GameLib& app);
    std::vector<Step> game_begun;  ///< a new game has been set up
    /// The party has a new leader on the map: set up the followers.
    std::vector<Step> leader_changed;

    int game_q_save_flg = 0;  ///< 1 requests an automatic save from the field
    /// `running_time` when the player was last told that an automatic save had failed; -1 while
    /// automatic saves succeed.
    std::int64_t auto_save_failure_told = -1;
};

}  // namespace seirinki

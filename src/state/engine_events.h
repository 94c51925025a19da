#pragma once

#include <cstdint>
#include <vector>

namespace seirinki {

struct GameLib;

/// Callbacks for events that other parts of the code react to. Each part adds its callbacks when it
/// is set up, and they run in the order in which they were added.
struct GameEvents {
    using SlotCallback = void (*)(GameLib& app, int slot);
    /// Called before a save is written, so that state from elsewhere can be copied into it.
    std::vector<SlotCallback> before_save;
    /// Called after a save has been loaded, so that everything derived from it can be updated.
    std::vector<SlotCallback> after_load;

    using Callback = void (*)(GameLib& app);
    std::vector<Callback> after_new_game;  ///< called after a new game has been set up
    /// Called when the party has a new leader on the map, so that the followers can be placed
    /// again.
    std::vector<Callback> after_leader_change;

    int game_q_save_flg = 0;  ///< 1 = the field should save automatically
    /// `running_time` when the player was last told that an automatic save had failed, or -1 while
    /// automatic saves succeed.
    std::int64_t auto_save_failure_shown_at = -1;
};

}  // namespace seirinki

#pragma once

namespace seirinki {

struct GameLib;

/// Menus that an event can open. The rooms that make them put their own functions here. An event
/// that asks for one that isn't there goes on at once.
struct FeaturesForEvents {
    void (*menu_shop_init)(GameLib& app, int shop) = nullptr;
    void (*menu_shop_ctrl)(GameLib& app) = nullptr;
    void (*menu_warp_init)(GameLib& app) = nullptr;
    /// The map of the world while the player chooses a place on it.
    void (*world_map_ctrl)(GameLib& app) = nullptr;
    /// Warps to a place: 1 from the ground, 2 into the airship, 3 out of it.
    void (*menu_warp_exec)(GameLib& app, int place, int mode, int kind) = nullptr;
    /// The choice of who fights in the arena.
    void (*party_choice_ctrl)(GameLib& app) = nullptr;
    /// Offers to tell others of a success, 4 to 7.
    void (*share_post_req)(GameLib& app, int success) = nullptr;
};

}  // namespace seirinki

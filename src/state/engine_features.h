#pragma once

namespace seirinki {

struct GameLib;

/// Menus that an event can open. The rooms that make them put their own functions here. An event
/// that asks for one that isn't there goes on at once.
struct FeaturesForEvents {
    /// Offers to tell others of a success, 4 to 7.
    void (*share_post_req)(GameLib& app, int success) = nullptr;
};

}  // namespace seirinki

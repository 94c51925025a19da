#pragma once

namespace seirinki {
struct GameLib;

/// Goes where the last warp leads: at once on this map, else by asking for the other one.
void follow_warp(GameLib& app);

/// Sets out for `worpMap`: the saved place is that map's from now on, the party will stand where the
/// warp leads, and the map has to be loaded.
void leave_map(GameLib& app);

}  // namespace seirinki

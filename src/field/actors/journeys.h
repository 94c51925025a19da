#pragma once

namespace seirinki {
struct GameLib;

/// Goes where the event's parameters say: nothing (this map anew), a map, a place here, or a place
/// of a map. An iris closes first. `mode` 99 walks into the map.
void set_out(GameLib& app, int mode);

/// Sets out for `worpMap`: the saved place is that map's from now on, the party will stand where
/// the warp leads, and the map has to be loaded.
void leave_map(GameLib& app);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// Goes where the last warp leads: at once on this map, else by asking for the other one.
void follow_warp(GameLib& app);

/// Whether an event or a warp has asked for another map. Then the saved place is that map's, the
/// party will stand where the warp leads, and the map has to be loaded.
bool leaves_map(GameLib& app);

}  // namespace seirinki

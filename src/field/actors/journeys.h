#pragma once

namespace seirinki {
struct GameLib;

/// Starts the journey that the event's parameters describe: no parameter loads this map again, one
/// is a map, three are a place on this map, four a place on another map. The screen closes with an
/// iris first. With `mode` 99 the party walks into the new map.
void set_out(GameLib& app, int mode);

/// Leaves for the map `worpMap`: it becomes the saved map, it has to be loaded, and the party will
/// appear where the warp leads.
void leave_map(GameLib& app);

}  // namespace seirinki

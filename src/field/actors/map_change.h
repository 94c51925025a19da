#pragma once

namespace seirinki {
struct GameLib;

// One number stores a map and the part of that map.
constexpr int map_code(int map, int part) { return 4 * map + part; }
inline constexpr int kMapNumberBits = 63;
constexpr int map_from_code(int code) { return code >> 2 & kMapNumberBits; }
constexpr int map_part_from_code(int code) { return code & 3; }

/// Values of `worpWalk`, the number of steps that the party still has to walk into a new map: at
/// the start, and for the last step.
inline constexpr int kForcedSteps = 4, kLastForcedStep = 1;

/// Starts a journey. The destination depends on the number of the event's parameters: 0 = this map
/// again, 1 = a map, 3 = a position on this map, 4 = a position on another map. An iris transition
/// first closes the screen. With `mode` 99, the party walks into the new map.
void start_map_change(GameLib& app, int mode);

/// Prepares the change to the map `worpMap`: makes it the current map, and makes the party appear
/// at the warp's destination. The caller then has to load the map (`kPhaseMapChange`).
void prepare_map_change(GameLib& app);

}  // namespace seirinki

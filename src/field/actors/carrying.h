#pragma once

namespace seirinki {
struct GameLib;

// The party can lift a thing or a person, carry it over its head and set it down again. What it
// carries can't leave the map: it stays behind when the party does. Afterwards it keeps its place
// like a pushed block (kept_objects.h).

inline constexpr int kCanBeCarried = 3;  ///< `gchr_spc_type` of what the confirm key lifts

bool carries(const GameLib& app);
/// Lifts a character; does nothing if another one is already carried.
void lift(GameLib& app, int num);
/// Sets the carried character down ahead of the party. False if there is no room.
bool set_down(GameLib& app);
/// Keeps the carried character above the leader's head. Once a field frame, after all characters
/// have moved.
void keep_carried(GameLib& app);
/// Forgets the carried character when the party leaves the map: on the next one its number belongs
/// to another character.
void leave_carried(GameLib& app);
/// Lifts a newly created character again if it was carried when the game was saved.
void carried_comes(GameLib& app, int num);

}  // namespace seirinki

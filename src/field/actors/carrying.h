#pragma once

namespace seirinki {
struct GameLib;

// The party can lift a thing or a person, carry them over its head and set them down again.
// Nobody is carried off the map: they stay behind when the party leaves. What was carried keeps its
// place like a pushed block (kept_objects.h).

inline constexpr int kCanBeCarried = 3;  ///< `gchr_spc_type` of what the confirm key lifts

bool carries(const GameLib& app);
/// Lifts somebody; nothing while somebody else is carried.
void lift(GameLib& app, int num);
/// Sets them down ahead. False when there is no room.
bool set_down(GameLib& app);
/// Keeps who is carried above the leader's head. Once a field frame, after everybody has moved.
void keep_carried(GameLib& app);
/// The party leaves for another map: nobody there is to be taken for who was carried here.
void leave_carried(GameLib& app);
/// Somebody comes to the map who may have been carried when the game was saved.
void carried_comes(GameLib& app, int num);

}  // namespace seirinki

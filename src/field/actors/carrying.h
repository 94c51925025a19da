#pragma once

namespace seirinki {
struct GameLib;

// The party can lift an object or a person, carry it above its head and put it down again. The
// carried character can't leave the map: it stays behind when the party leaves. Once it has been
// put down, its position is kept like that of a pushed block (saved_objects.h).

inline constexpr int kCarriableType = 3;  ///< `gchr_spc_type` if the confirm key lifts it

bool is_carrying(const GameLib& app);
bool is_carried(const GameLib& app, int num);
/// Lifts a character; does nothing if another one is already carried.
void lift_character(GameLib& app, int num);
/// Puts the carried character down in front of the party. Returns false if there is no room.
bool put_down_carried(GameLib& app);
/// Keeps the carried character above the leader's head. Call once per field frame, after all
/// characters have moved.
void update_carried(GameLib& app);
/// Call when the party leaves the map. Clears the number of the carried character, because that
/// number belongs to another character on the next map.
void clear_carried(GameLib& app);
/// Lifts a newly created character again if the party was carrying it when the game was saved.
void restore_carried(GameLib& app, int num);

}  // namespace seirinki

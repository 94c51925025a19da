#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// A warp brings the party to another place at once and leaves its vehicles near that place.

enum class WarpTo : int { place, client, cabin };
/// Starts a warp: an iris closes over the picture, all screens end, and the party arrives. `to` is
/// the destination, or the client's row in the quest book. The cabin needs no `to`: the party goes
/// in, or out if it is inside.
void request_warp(GameLib& app, WarpTo kind, int to = 0);

/// The question before a warp. When the party is deep inside a cave, a tower or a shrine, a second
/// line says how it can get back to that spot.
std::string ask_about_warp(const GameLib& app, std::string question);

// These functions only note where the warp leads; their caller changes the map.

/// Sends the party to the world map, beside a place.
void warp_to_place(GameLib& app, int destination);
/// Sends the party to the client of a sub-quest, by the quest's row in the quest book.
void warp_to_client(GameLib& app, int row);
/// Whether a quest has no client whom the party could warp to.
bool IsNotWarpQuest(int row);

/// Sends the party into the cabin of the flying airship, which waits in the air meanwhile, and
/// back.
void enter_cabin(GameLib& app);
void leave_cabin(GameLib& app);
bool in_cabin(const GameLib& app);

/// The destination to which the story redirects warps to another one, or -1 for none.
int RuraMapChgChk(const GameLib& app, int destination);

}  // namespace seirinki

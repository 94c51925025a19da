#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// Warps take the party along and leave its vehicles near the place where it arrives.

enum class WarpTo : int { place, client, cabin };
/// Begins one: the picture closes, all screens end, and the party is there. `to` is the
/// destination, or the client's row; for the cabin it doesn't count, one goes in or out.
void request_warp(GameLib& app, WarpTo kind, int to = 0);

/// The question before a warp. Who stands deep inside a cave, a tower or a shrine reads below it
/// how to come back.
std::string ask_about_warp(const GameLib& app, std::string question);

// These note where it goes; the map is changed by whoever calls them.

/// Beside a place on the world map.
void warp_to_place(GameLib& app, int destination);
/// Beside the client of a sub-quest, by its row in the quest book.
void warp_to_client(GameLib& app, int row);
/// Whether anybody can be visited for it.
bool IsNotWarpQuest(int row);

/// Into the cabin of the flying airship, which waits in the air meanwhile, and back.
void enter_cabin(GameLib& app);
void leave_cabin(GameLib& app);
bool in_cabin(const GameLib& app);

/// The destination that the story puts in the place of another one, or -1.
int RuraMapChgChk(const GameLib& app, int destination);

}  // namespace seirinki

#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// A warp takes the party to another place immediately and leaves its vehicles close to that place.

enum class WarpTarget : int { place, client, cabin };
/// Starts a warp: the screen closes in a shrinking circle, all menus close, and the party arrives.
/// `to` is the destination, or the client's row in the quest book. It isn't needed for the cabin:
/// the party enters the cabin, or leaves it if it is already inside.
void request_warp(GameLib& app, WarpTarget kind, int to = 0);

/// Returns the question that the player has to confirm before a warp. If the party is deep inside a
/// cave, tower or shrine, a second line explains how to get back there.
std::string warp_question(const GameLib& app, std::string question);

// These functions only store the destination of the warp. The caller has to change the map.

/// Sends the party to the world map, next to a place.
void warp_to_place(GameLib& app, int destination);
/// Sends the party to the client of a sub-quest. `row` is the quest's row in the quest book.
void warp_to_client(GameLib& app, int row);
/// Whether a quest has no client that the party could warp to.
bool IsNotWarpQuest(int row);

/// Move the party into the cabin of the flying airship, and back. The airship stays in the air in
/// the meantime.
void enter_cabin(GameLib& app);
void leave_cabin(GameLib& app);
bool is_in_cabin(const GameLib& app);

/// Returns the destination to which a warp to `destination` leads instead at this point of the
/// story, or -1 if the story doesn't redirect it.
int RuraMapChgChk(const GameLib& app, int destination);

}  // namespace seirinki

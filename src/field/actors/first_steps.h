#pragma once

namespace seirinki {
struct GameLib;

/// Explains how to walk, for the input device in use, to a player who has just started the game and
/// stands still for a while. Call it once in each frame in which the party is free.
void tell_how_to_walk(GameLib& app);
/// In the first quests: tells who leads now and how to change that, after the player has changed
/// the leader, perhaps by accident.
void tell_who_leads(GameLib& app);
/// In the first quests: explains how to run, for the input device in use, if the party has running
/// shoes but hasn't run on this map yet.
void tell_how_to_run(GameLib& app);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// Explains how to walk with the current input device. It is shown to a player who has just started
/// the game and stands still for a while. Call once in each frame in which the player controls the
/// party.
void draw_walking_hint(GameLib& app);
/// During the first quests: shows who leads the party and how to change that, after the player has
/// changed the leader, perhaps by accident.
void draw_leader_hint(GameLib& app);
/// During the first quests: explains how to run with the current input device, if the party has
/// running shoes but hasn't run on this map yet.
void draw_running_hint(GameLib& app);

}  // namespace seirinki

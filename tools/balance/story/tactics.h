#pragma once

namespace seirinki {
struct GameLib;
}

namespace seirinki::balance {

/// Gives a command to the party member whose turn it is, like `gameSystem::BtlPlyCommandCtrl`.
using Tactic = void (*)(GameLib& app);

/// Always attacks the first enemy in line.
void attack_first_enemy(GameLib& app);
/// Chooses commands like the game's automatic battle (オート).
void choose_automatically(GameLib& app);
/// Estimates the effect of each attack and skill in the current turn, heals in time, and defends
/// against strong attacks that have been announced.
void choose_best_action(GameLib& app);

}  // namespace seirinki::balance

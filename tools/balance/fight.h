#pragma once

#include <random>
#include <vector>

#include "balance/fighter.h"

namespace seirinki::balance {

using Random = std::mt19937;

/// The result of a battle.
struct Outcome {
    bool won = false;
    int actions = 0;  ///< of both sides
    int party_actions = 0;
    int hp_lost = 0;
    int defeated = 0;  ///< members with 0 HP at the end
    int potions = 0;   ///< potions used during the battle
};

/// Simulates a battle until one side is defeated. The party uses simple tactics: it heals members
/// with low HP, uses skills if they are worth their energy, and never uses break skills, formations
/// or rings. `rank` is each member's rank in their own element.
Outcome fight(std::vector<Fighter>& party, std::vector<Fighter> enemies,
              const std::vector<EnemyStats>& stats, int rank, Random& random);

/// Picks the monsters of a group at random, as encounters do.
std::vector<int> random_monsters(int group, Random& random);

}  // namespace seirinki::balance

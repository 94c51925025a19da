#pragma once

#include <random>
#include <vector>

#include "balance/fighter.h"

namespace seirinki::balance {

using Random = std::mt19937;

/// How one battle went.
struct Outcome {
    bool won = false;
    int actions = 0;  ///< of both sides
    int party_actions = 0;
    int hp_lost = 0;
    int fallen = 0;   ///< members down at the end
    int potions = 0;  ///< drunk during the battle
};

/// Simulates a battle until one side is down. The party plays plainly: it heals members who are
/// badly hurt, uses skills where they are worth their energy, and never uses break skills,
/// formations or rings. `rank` is each member's rank in their own element.
Outcome fight(std::vector<Fighter>& party, std::vector<Fighter> enemies,
              const std::vector<EnemyStats>& stats, int rank, Random& random);

/// Draws the monsters of a group by chance, as encounters do.
std::vector<int> draw_group(int group, Random& random);

}  // namespace seirinki::balance

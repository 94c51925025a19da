#pragma once

#include <random>
#include <vector>

#include "balance/fighter.h"

namespace seirinki::balance {

using Random = std::mt19937;

/// How one battle went.
struct Outcome {
    bool won = false;
    int actions = 0;  ///< of everybody
    int party_actions = 0;
    int hp_lost = 0;
    int fallen = 0;   ///< members down at the end
    int potions = 0;  ///< drunk during the battle
};

/// Fights until one side is down. The party plays plainly: it heals who is badly hurt, spends
/// energy where a blow is worth it and never uses break skills, formations or rings.
/// `ranks` are the members' own element ranks.
Outcome fight(std::vector<Fighter>& party, std::vector<Fighter> enemies,
              const std::vector<EnemyStats>& stats, int rank, Random& random);

/// The monsters of a group, drawn as encounters draw them.
std::vector<int> draw_group(int group, Random& random);

}  // namespace seirinki::balance

#pragma once

namespace seirinki {
struct GameLib;

// Estimates of what a command would do if it were given now. They use the battle's own formulas,
// with the same random numbers every time, and change nothing.

inline constexpr int kUsualBlow = -1;  ///< a normal attack, in place of a skill

/// How much a member's attack on an area would weaken the enemies for the time that it costs: the
/// shares of HP that it takes, weighted by how hard each enemy hits. Below 0 it would heal them.
double reckoned_worth(const GameLib& app, int idx, int skill, int area);

/// The share of a target's HP that an attack on it would take, 1 for all of it.
double reckoned_share(const GameLib& app, int idx, int skill, int target);

/// The worst attack that a member has to expect before its next turn from an enemy that has
/// gathered strength: that enemy, -1 for none, and how many percent of its HP the member would
/// lose.
struct GreatBlow {
    int enemy = -1, loss = 0;
};
GreatBlow awaited_blow(const GameLib& app, int idx);

}  // namespace seirinki

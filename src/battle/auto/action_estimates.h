#pragma once

namespace seirinki {
struct GameLib;

// Estimates of what a command would do if it were given now. They use the battle's own formulas
// with the same random numbers every time, and change nothing.

inline constexpr int kNormalAttack = -1;  ///< means a normal attack instead of a skill

/// Rates a member's attack on an area, so that attacks can be compared. The rating is the share of
/// HP that each enemy would lose, weighted by how hard this enemy hits, and divided by the time
/// that the attack costs. It is negative if the attack would heal the enemies.
double attack_rating(const GameLib& app, int idx, int skill, int area);

/// Returns the share of a target's HP that an attack would remove. 1 means all of it.
double hp_loss_fraction(const GameLib& app, int idx, int skill, int target);

/// The worst attack by a charged-up enemy that a member has to expect before its next turn: the
/// enemy, or -1 for none, and the percentage of HP that the member would lose.
struct ChargedAttack {
    int enemy = -1, hp_loss_percent = 0;
};
ChargedAttack expected_charged_attack(const GameLib& app, int idx);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// The result of looking for a target for the skill that an enemy has chosen.
enum class SkillDecision {
    use_skill,
    attack,                ///< the skill would have no effect now, so the enemy attacks instead
    attack_random_target,  ///< like `attack`, but with a new random target
};
/// Finds the target of the chosen skill (`Attack_Target`), such as a wounded or fallen ally, or an
/// ally whose stat the skill can raise.
SkillDecision choose_skill_target(GameLib& app, int idx);

/// Chooses an area from which the acting enemy's skill reaches at least one battler.
void BtlEmySkillTargetAreaSet(GameLib& app);

/// Returns the target of a skill that is used out of turn, and aims the skill at its area. If a
/// support skill could also be aimed at an ally but is aimed at its user, returns a random battler
/// of the party instead.
int GetBtlEmyEventSkillTarget(GameLib& app, int skill);

}  // namespace seirinki

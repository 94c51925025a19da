#pragma once

namespace seirinki {
struct GameLib;

/// What an enemy does after looking for a target for the skill it has chosen.
enum class SkillPlan {
    used,
    attacks,          ///< the skill would have no effect now: the enemy attacks instead
    attacks_anybody,  ///< the same, with a new random target
};
/// Finds the target of the chosen skill (`Attack_Target`), such as a wounded or fallen friend, or
/// one without the raise that the skill gives.
SkillPlan aim_skill(GameLib& app, int idx);

/// Chooses an area from which the range of the acting enemy's skill reaches somebody.
void BtlEmySkillTargetAreaSet(GameLib& app);

/// Returns the target of a skill that is used out of turn, and aims the skill at its area.
int GetBtlEmyEventSkillTarget(GameLib& app, int skill);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// What becomes of a skill that an enemy wants to use.
enum class SkillPlan {
    used,
    attacks,          ///< it makes no sense now: the enemy attacks instead
    attacks_anybody,  ///< the same, and aims anew
};
/// Finds whom a skill is for (`Attack_Target`): the wounded, the fallen, friends who lack it.
SkillPlan aim_skill(GameLib& app, int idx);

/// Chooses the area of the skill's range so that it hits somebody.
void BtlEmySkillTargetAreaSet(GameLib& app);

/// Whom a skill out of turn is aimed at.
int GetBtlEmyEventSkillTarget(GameLib& app, int skill);

}  // namespace seirinki

#pragma once

// Whether an action would do anything to its targets.

namespace seirinki {
struct GameLib;

/// Whether the skill or item of the command being prepared would do something to a battler.
bool IsBtlOneTargetKoukaEffective(const GameLib& app, int skill_or_item, int idx);
/// The same for at least one battler in the target list.
bool IsBtlAllTargetKoukaEffective(const GameLib& app, int skill_or_item);
/// Whether a skill can do something to companions that were called.
bool IsBtlHitogataSkillEffective(int skill);
/// Whether the cursor stands on the acting battler although the skill is only for others.
bool IsBtlNonMeUseSkill(const GameLib& app, int skill);
/// Whether the chosen skill goes through its targets from the back row forward.
bool IsTargetCheckFromBehind(const GameLib& app);

}  // namespace seirinki

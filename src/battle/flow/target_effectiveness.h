#pragma once

// Checks whether an action would have any effect on its targets.

namespace seirinki {
struct GameLib;

/// Whether the skill or item that is being prepared would have an effect on a battler.
bool IsBtlOneTargetKoukaEffective(const GameLib& app, int skill_or_item, int idx);
/// Like `IsBtlOneTargetKoukaEffective`, but for at least one battler in the target list.
bool IsBtlAllTargetKoukaEffective(const GameLib& app, int skill_or_item);
/// Whether a skill can have an effect on called companions.
bool IsBtlHitogataSkillEffective(int skill);
/// Whether the cursor is on the acting battler although the skill can only target others.
bool IsBtlNonMeUseSkill(const GameLib& app, int skill);
/// Whether the chosen skill processes its targets from the back row to the front row.
bool IsTargetCheckFromBehind(const GameLib& app);

}  // namespace seirinki

#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

// Performs a skill, from the command to its effects on all targets. During the command phase,
// `BtlSkillActionDataSet` is called once per frame until the skill has started. During the action
// phase, `BtlActionSkill` is called once per frame until the skill has been applied.

/// Selects the skill at `list_index` of the displayed list (`have_item_list`) and aims it at an
/// area.
void BtlSkillUseDataSet(GameLib& app, int list_index, BattleArea area);

/// Prepares a second skill, which the same battler casts right after the current one.
void queue_follow_up_skill(GameLib& app, int skill, BattleArea area);

/// Announces the skill, waits for its casting effect, pays its cost and determines its targets.
/// Also deals the hits of skills that have several. The skill can fail at this point.
void BtlSkillActionDataSet(GameLib& app);
/// Waits for the effects, then applies the skill to each target.
void BtlActionSkill(GameLib& app);

/// Whether a battler's condition prevents it from using skills.
bool IsSkillHatudouMiss(const GameLib& app, int idx);
/// Ends the action because the skill has failed.
void BtlSkillHatudouMissEnd(GameLib& app);

}  // namespace seirinki

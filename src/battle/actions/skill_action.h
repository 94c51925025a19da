#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// Carries out a skill, from the command to its effects on all targets. The command phase calls
// `BtlSkillActionDataSet` once per frame until the skill has begun; then the action phase calls
// `BtlActionSkill` until the skill has worked.

/// Prepares the skill at `list_index` of the displayed list (`have_item_list`), aimed at an area.
void BtlSkillUseDataSet(GameLib& app, int list_index, AreaNo area);

/// Announces the skill, waits for its cast, pays its cost and finds its targets. Skills with
/// several hits deal them here. Any skill can fail here.
void BtlSkillActionDataSet(GameLib& app);
/// Waits for the effects, then applies the skill to every target.
void BtlActionSkill(GameLib& app);

/// Whether the state of a battler keeps it from using skills.
bool IsSkillHatudouMiss(const GameLib& app, int idx);
/// Ends an action as failed.
void BtlSkillHatudouMissEnd(GameLib& app);

}  // namespace seirinki

#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// One skill, from the command to everybody it reaches. The command phase calls
// `BtlSkillActionDataSet` once a frame until the skill has begun, the action phase then
// `BtlActionSkill` until it has worked.

/// Prepares the skill at a place of the list shown (`have_item_list`), aimed at an area.
void BtlSkillUseDataSet(GameLib& app, int list_index, AreaNo area);

/// Announces the skill, lets it begin, pays for it and finds its targets; several hits are dealt
/// here. It can fail.
void BtlSkillActionDataSet(GameLib& app);
/// Waits for the effects, then applies the skill to every target.
void BtlActionSkill(GameLib& app);

/// Whether somebody is in no state to use a skill.
bool IsSkillHatudouMiss(const GameLib& app, int idx);
/// Ends an action as failed.
void BtlSkillHatudouMissEnd(GameLib& app);

}  // namespace seirinki

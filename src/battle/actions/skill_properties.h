#pragma once

#include "data/tables/skill_codes.h"

// Properties of skills and items that battles need. Energy skills are magic, the others are
// physical, and break skills cost break gauge instead of EP. The table of skills is in
// `data/tables/skills.h`.

namespace seirinki {
struct Action;
struct GameLib;
struct SkillRow;

/// Whether a skill has this effect code as one of its two effects.
bool IsSkillFlgSame(int skill, SkillCode effect);
/// Returns the parameter of the given effect: `param2` if it is the skill's second effect,
/// otherwise `param1`.
int skill_effect_value(int skill, SkillCode effect);

bool IsDamageTypeSkill(int skill);
/// Whether a skill deals no damage and doesn't heal, but only inflicts ailments, changes stats or
/// gives states.
bool IsNonDamageTypeSkill(int skill);
/// Whether a skill is helpful: it heals, cures, raises stats or gives positive states.
bool IsSupportTypeSkill(int skill);
/// Whether a skill has several hits (`IsBtlSkillMultiAttackType`), picks a random target for each
/// hit (`IsBtlRandomSkill`), or has a random number of hits (`IsBtlAtkNumRandomSkill`).
bool IsBtlSkillMultiAttackType(int skill);
bool IsBtlRandomSkill(int skill);
bool IsBtlAtkNumRandomSkill(int skill);
/// Whether a skill is a character's break skill.
bool IsBreakSkill(int skill);
/// Whether a skill is the first of the 17 skills of an element.
bool IsFirstEnaziSkillChk(int skill);
/// Whether a skill's damage to this target is independent of the user's stats.
bool IsKoteiDamageSkl(const GameLib& app, int skill, int target);
/// Whether a skill always targets the same area, regardless of the cursor.
bool IsLockSkill(const GameLib& app, int skill);
/// Whether the battle waits until the skill's casting effect has ended.
bool IsHatudouEffectWait(const GameLib& app, int skill);
/// Whether a skill can't target its user.
bool IsNonMeSkill(int skill);

/// Returns the command that a skill belongs to: `command::energy_skill` or
/// `command::physical_skill`.
int BtlSkillModeGet(int skill);
bool IsSkillTypeMagic(int skill);
/// Returns the range code of a skill when this battler uses it. The code determines which areas the
/// skill covers.
int GetSkillTargetType(const GameLib& app, int skill, int idx);
/// Returns how much a skill delays the battler's next turn. 100 is the normal time between two
/// turns. `displayed_turn_delay` returns the delay for lists of skills, without bonuses that apply
/// only to the current action.
int SkillHandouGet(const GameLib& app, int idx, int skill);
int displayed_turn_delay(const GameLib& app, int party_slot, int skill);

/// Returns the range code of a battler's normal attack.
int BtlNormalAttackRangeGet(const GameLib& app, int idx);
/// Returns the item at the cursor of the bag's list, or -1.
int selected_item(const GameLib& app);
/// Returns the range code of an item when this battler uses it.
int BtlGetItemTarget(const GameLib& app, int idx, int item);
/// `IsBtlAtkItem` returns whether an item is used to attack. `uses_attack_item` returns whether the
/// current action uses such an item.
bool IsBtlAtkItem(int item);
bool uses_attack_item(const GameLib& app);

/// Returns the ailments that a skill with the effect `poison_or_paralysis_cure` cures.
int cured_ailments(const SkillRow& skill);
/// Whether an action revives battlers. For the item command, checks the item that is selected in
/// the bag's list.
bool IsRevivalUseOk(const GameLib& app, const Action& action);
/// Whether a battler is a valid target of an action.
bool IsBtlTargetSetOk(const GameLib& app, const Action& action, int idx);

// Not called yet: the function below.

/// Whether an automatic battle may use a skill repeatedly.
bool IsBtlSkillRepeatOk(int skill);

}  // namespace seirinki

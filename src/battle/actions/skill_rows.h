#pragma once

#include "data/tables/skill_codes.h"

// What battles need to know about skills and items. `data/tables/skills.h` has the table of skills.

namespace seirinki {
struct Action;
struct GameLib;

/// Whether one of a skill's two effects has this code.
bool IsSkillFlgSame(int skill, SkillCode effect);
/// The parameter of that effect: `param2` if it is the skill's second effect, else `param1`.
int skill_effect_value(int skill, SkillCode effect);

bool IsDamageTypeSkill(int skill);
/// Whether a skill only inflicts ailments, changes values or gives states, without damage or
/// healing.
bool IsNonDamageTypeSkill(int skill);
/// Whether a skill helps: it heals, cures, raises values or gives states.
bool IsSupportTypeSkill(int skill);
/// Whether a skill has several hits; whether it draws a target for each hit; whether it draws the
/// number of hits.
bool IsBtlSkillMultiAttackType(int skill);
bool IsBtlRandomSkill(int skill);
bool IsBtlAtkNumRandomSkill(int skill);
/// Whether it is a break skill of one of the characters.
bool IsBreakSkill(int skill);
/// Whether it is the first skill of an element.
bool IsFirstEnaziSkillChk(int skill);
/// Whether a skill's damage to this target doesn't depend on the strength of its user.
bool IsKoteiDamageSkl(const GameLib& app, int skill, int target);
/// Whether a skill is aimed at a fixed area, which doesn't move with the cursor.
bool IsLockSkill(const GameLib& app, int skill);
/// Whether the battle waits for the end of a skill's casting effect.
bool IsHatudouEffectWait(const GameLib& app, int skill);
/// Whether a skill can't be aimed at its own user.
bool IsNonMeSkill(int skill);

/// The command that a skill belongs to: `command::energy_skill` or `command::body_skill`.
int BtlSkillModeGet(int skill);
inline bool IsSkillTypeMagic(int skill) { return BtlSkillModeGet(skill) == 2; }
/// The range code of a skill when this battler uses it.
int GetSkillTargetType(const GameLib& app, int skill, int idx);
/// What a skill adds to the battler's wait for its next turn, in percent of a turn. `shown_wait` is
/// the same for lists, without the bonuses that the current action has earned.
int SkillHandouGet(const GameLib& app, int idx, int skill);
int shown_wait(const GameLib& app, int party_slot, int skill);

/// The range code of a battler's normal attack: 0 one target, 7 a column, 11 a row, 21 two by two
/// areas, 23 the whole side.
int BtlNormalAttackRangeGet(const GameLib& app, int idx);
/// The item at the cursor of the bag's list, or -1.
int chosen_item(const GameLib& app);
/// The range code of an item when this battler uses it.
int BtlGetItemTarget(const GameLib& app, int idx, int item);
/// Whether an item attacks; whether the current action uses such an item.
bool IsBtlAtkItem(int item);
bool uses_attack_item(const GameLib& app);

/// Whether an action revives. For an item, the one chosen in the bag's list is checked.
bool IsRevivalUseOk(const GameLib& app, const Action& action);
/// Whether a battler may be a target of an action.
bool IsBtlTargetSetOk(const GameLib& app, const Action& action, int idx);

// Nobody calls these yet; each says what it is for.

/// Whether an automatic battle may use a skill again and again.
bool IsBtlSkillRepeatOk(int skill);

}  // namespace seirinki

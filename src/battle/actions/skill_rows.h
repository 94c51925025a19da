#pragma once

#include "data/tables/skill_codes.h"

// What battles ask of a skill. `data/tables/skills.h` has the rows themselves.

namespace seirinki {
struct Action;
struct GameLib;

/// Whether one of a skill's two effects has this code.
bool IsSkillFlgSame(int skill, SkillCode effect);
/// What goes with that effect: its own parameter if it stands second, else the first one.
int skill_effect_value(int skill, SkillCode effect);

bool IsDamageTypeSkill(int skill);
/// Ailments, raises and stances: what has no strength of its own.
bool IsNonDamageTypeSkill(int skill);
/// Healing, cures, raises and stances.
bool IsSupportTypeSkill(int skill);
/// Several hits, and those that draw a target for each; or draw how many there are.
bool IsBtlSkillMultiAttackType(int skill);
bool IsBtlRandomSkill(int skill);
bool IsBtlAtkNumRandomSkill(int skill);
/// The break skills of the characters.
bool IsBreakSkill(int skill);
/// The first skill of an element.
bool IsFirstEnaziSkillChk(int skill);
/// Does the same damage whatever its user's strength.
bool IsKoteiDamageSkl(const GameLib& app, int skill, int target);
/// Aimed at an area that doesn't move with the cursor.
bool IsLockSkill(const GameLib& app, int skill);
/// Whether the battle holds until the effect of a cast is over.
bool IsHatudouEffectWait(const GameLib& app, int skill);
/// Never aimed at whoever uses it.
bool IsNonMeSkill(int skill);

/// The command that a skill belongs to: `command::energy_skill` or `command::body_skill`.
int BtlSkillModeGet(int skill);
inline bool IsSkillTypeMagic(int skill) { return BtlSkillModeGet(skill) == 2; }
/// The range code of a skill in the hands of this battler.
int GetSkillTargetType(const GameLib& app, int skill, int idx);
/// What a skill adds to the battler's wait, in percent of a turn; and as lists show it, whatever
/// has just happened.
int SkillHandouGet(const GameLib& app, int idx, int skill);
int shown_wait(const GameLib& app, int party_slot, int skill);

/// The range code of a battler's normal attack: 0 one, 7 a column, 11 a row, 21 two by two, 23 all.
int BtlNormalAttackRangeGet(const GameLib& app, int idx);
/// The item at the cursor of the bag's list, or -1.
int chosen_item(const GameLib& app);
/// The range code of an item in the hands of this battler.
int BtlGetItemTarget(const GameLib& app, int idx, int item);
/// Whether an item attacks, and whether such an item is being used.
bool IsBtlAtkItem(int item);
bool uses_attack_item(const GameLib& app);

/// Whether an action revives; things are asked for in the bag's list.
bool IsRevivalUseOk(const GameLib& app, const Action& action);
/// Whether a battler may be a target of an action.
bool IsBtlTargetSetOk(const GameLib& app, const Action& action, int idx);

// Nobody calls these yet; each says what it is for.

/// Whether an automatic battle may use it again and again.
bool IsBtlSkillRepeatOk(int skill);

}  // namespace seirinki

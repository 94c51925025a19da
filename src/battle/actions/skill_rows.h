#pragma once

// What battles ask of a skill. `data/tables/skills.h` has the rows themselves.

namespace seirinki {
struct GameLib;

/// Whether one of a skill's two effects has this code.
bool IsSkillFlgSame(int skill, int effect);
/// What goes with that effect: its own parameter if it stands second, else the first one.
int skill_effect_value(int skill, int effect);

bool IsDamageTypeSkill(int skill);
/// Healing, cures, raises and stances.
bool IsSupportTypeSkill(int skill);
/// Never aimed at whoever uses it.
bool IsNonMeSkill(int skill);

/// The command that a skill belongs to: `command::energy_skill` or `command::body_skill`.
int BtlSkillModeGet(int skill);
/// The range code of a skill in the hands of this battler.
int GetSkillTargetType(GameLib& app, int skill, int idx);
/// What a skill adds to the battler's wait, in percent of a turn. In battle it uses up marks for
/// shorter waits, so ask only for an action that is really done.
int SkillHandouGet(GameLib& app, int idx, int skill);

/// The range code of a battler's normal attack: 0 one, 7 a column, 11 a row, 21 two by two, 23 all.
int BtlNormalAttackRangeGet(GameLib& app, int idx);
/// The range code of an item in the hands of this battler.
int BtlGetItemTarget(GameLib& app, int idx, int item);

/// Whether the command being prepared revives.
bool IsRevivalUseOk(const GameLib& app);
/// Whether a battler may be a target of the command being prepared.
bool IsBtlTargetSetOk(const GameLib& app, int idx);

}  // namespace seirinki

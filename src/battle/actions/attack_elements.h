#pragma once

namespace seirinki {
struct GameLib;

// Attacks carry a set of elements, bit number - 1. Battlers have one element or none; party members
// have none that matters here.

int BtlChrZokuGet(const GameLib& app, int idx);
/// The elements of a skill in somebody's hands, and of a normal attack: equipment can add one.
int BtlSkillZokuGet(GameLib& app, int idx, int skill);
int BtlNormalAttackZokuGet(GameLib& app, int idx);

/// Whether a set of elements hits a battler's weakness, or is resisted.
bool IsBtlSkillJakuten(const GameLib& app, int target, int elements);
bool IsBtlSkillKeigen(const GameLib& app, int target, int elements);

/// What elements add to the damage, in percent. A hit on a weakness shows its mark.
int BtlZokuseiDamageChangeChk(GameLib& app, int user, int target, int elements);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct Action;
struct GameLib;
struct Hit;

// Attacks carry a set of elements, bit number - 1. Battlers have one element or none; party members
// have none that matters here.

int BtlChrZokuGet(const GameLib& app, int idx);
/// The elements of a skill in somebody's hands, and of a normal attack: equipment can add one.
int BtlSkillZokuGet(const GameLib& app, int idx, int skill);
int BtlNormalAttackZokuGet(const GameLib& app, int idx);

/// Whether a set of elements hits a battler's weakness, or is resisted.
bool IsBtlSkillJakuten(const GameLib& app, const Action& action, int target, int elements);
bool IsBtlSkillKeigen(const GameLib& app, int target, int elements);

/// What a hit's elements add to its damage, in percent.
int BtlZokuseiDamageChangeChk(const GameLib& app, const Hit& hit);
/// Marks a hit on a weakness.
void show_weakness(GameLib& app, const Hit& hit);

}  // namespace seirinki

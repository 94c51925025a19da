#pragma once

namespace seirinki {
struct Action;
struct GameLib;
struct Hit;

// An attack carries a set of elements: element n is bit n - 1. A battler has one element or none.
// The elements of party members don't count here.

int BtlChrZokuGet(const GameLib& app, int idx);
/// The elements of a skill that this battler uses, and of its normal attack. Equipment can add one.
int BtlSkillZokuGet(const GameLib& app, int idx, int skill);
int BtlNormalAttackZokuGet(const GameLib& app, int idx);

/// Whether a set of elements hits the target's weakness; whether the target resists it.
bool IsBtlSkillJakuten(const GameLib& app, const Action& action, int target, int elements);
bool IsBtlSkillKeigen(const GameLib& app, int target, int elements);

/// By how many percent the elements of a hit change its damage.
int BtlZokuseiDamageChangeChk(const GameLib& app, const Hit& hit);
/// Shows the weakness mark if the hit strikes a weakness. For skills with several hits this only
/// notes it; the mark comes with the hits.
void show_weakness(GameLib& app, const Hit& hit);

}  // namespace seirinki

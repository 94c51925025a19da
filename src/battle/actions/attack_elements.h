#pragma once

namespace seirinki {
struct Action;
struct GameLib;
struct Hit;

// The elements of an attack are a bit mask: element n is bit n - 1. A battler has at most one
// element, which `BtlChrZokuGet` returns (0 = none). For the party's side, it always returns 0.

int BtlChrZokuGet(const GameLib& app, int idx);
/// Returns the elements of a skill or of the normal attack when this battler uses it. Equipment can
/// add an element.
int BtlSkillZokuGet(const GameLib& app, int idx, int skill);
int BtlNormalAttackZokuGet(const GameLib& app, int idx);

/// Whether the target is weak against one of the elements (`IsBtlSkillJakuten`) or resists them
/// (`IsBtlSkillKeigen`).
bool IsBtlSkillJakuten(const GameLib& app, const Action& action, int target, int elements);
bool IsBtlSkillKeigen(const GameLib& app, int target, int elements);

/// Returns the damage change caused by the elements of a hit, in percent.
int BtlZokuseiDamageChangeChk(const GameLib& app, const Hit& hit);
/// Shows the weakness marker if the target is weak against the hit. For skills with several hits,
/// only sets a flag; the marker is shown when the hits land.
void show_weakness_marker(GameLib& app, const Hit& hit);

}  // namespace seirinki

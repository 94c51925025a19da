#pragma once

#include "data/tables/skills.h"

namespace seirinki {
struct GameLib;

/// The skill number during a counterattack. It replaces the skill that the attacker used.
inline constexpr int kCounterattackSkill = special_skill::counterattack;

/// Whether equipment makes the target of the current attack counterattack, because it was hit, or
/// because it evaded or blocked the attack.
bool is_gear_counterattack(const GameLib& app);
/// Rolls whether a battler counterattacks.
bool IsBtlCounter(GameLib& app, int idx);
/// Starts a normal attack against the attacker if the battler is able to counterattack and the roll
/// succeeds. A counterattack never triggers another one.
void BtlCounterAttackChk(GameLib& app, int idx);

}  // namespace seirinki

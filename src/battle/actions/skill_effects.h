#pragma once

namespace seirinki {
struct GameLib;

/// Applies the actor's chosen skill to one battler: damage or healing, then the skill's two
/// effects.
void BtlSkillKoukaSet(GameLib& app, int idx);

/// Whether a battler blocks or throws back the energy skills of `actor`, even those that would
/// help.
bool turns_energy_away(const GameLib& app, int actor, int idx);

/// Whether a skill works on battlers that have fallen.
bool reaches_fallen(int skill);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// Applies the actor's chosen skill to one battler: first damage or healing, then the skill's two
/// effects.
void BtlSkillKoukaSet(GameLib& app, int idx);

/// Whether a battler blocks or reflects the energy skills of `actor`, including helpful ones.
bool repels_energy_skills(const GameLib& app, int actor, int idx);

/// Whether a skill can be used on dead battlers.
bool can_target_defeated(int skill);

}  // namespace seirinki

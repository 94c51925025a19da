#pragma once

namespace seirinki {
struct GameLib;

/// Applies the chosen skill of whoever acts to one battler: damage or healing, then its two
/// effects.
void BtlSkillKoukaSet(GameLib& app, int idx);

/// Whether a battler ignores or throws back what somebody's energy would do, help as well.
bool turns_energy_away(const GameLib& app, int actor, int idx);

/// Whether a skill works on battlers that have fallen.
bool reaches_fallen(int skill);

}  // namespace seirinki

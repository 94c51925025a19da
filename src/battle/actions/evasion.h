#pragma once

namespace seirinki {
struct GameLib;

/// Rolls which party members evade the skill that an enemy is using.
void BtlSkillMukoukaChk(GameLib& app);
/// Whether a battler evades the current skill. If it does, also shows an effect.
bool IsBtlKoukaMukou(GameLib& app, int idx);

/// Rolls whether a hit of the acting battler's skill misses because the battler suffers from
/// darkness.
bool roll_miss_in_darkness(GameLib& app);

}  // namespace seirinki

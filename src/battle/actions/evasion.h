#pragma once

namespace seirinki {
struct GameLib;

/// Rolls which party members evade the skill that an enemy is using.
void BtlSkillMukoukaChk(GameLib& app);
/// Whether a battler evades the current skill. If it does, also shows an effect.
bool IsBtlKoukaMukou(GameLib& app, int idx);

}  // namespace seirinki

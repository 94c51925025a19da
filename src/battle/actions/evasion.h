#pragma once

namespace seirinki {
struct GameLib;

/// Draws who of the party evades an enemy's skill.
void BtlSkillMukoukaChk(GameLib& app);
/// Whether somebody evades the skill in use; it shows that.
bool IsBtlKoukaMukou(GameLib& app, int idx);

}  // namespace seirinki

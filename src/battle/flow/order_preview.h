#pragma once

namespace seirinki {
struct GameLib;

// While the player aims, the order of turns is shown as it would be after the action. Nothing of
// that stays in the battle but the order that is shown.

void BtlActChgSkillTempSet(GameLib& app, int skill);
void BtlActChgItemTempSet(GameLib& app, int item);
void BtlActChgNorAttackTempSet(GameLib& app);
/// Only what the skill adds to the wait of whoever uses it.
void BtlActChgSkillWaitTempSet(GameLib& app, int skill);

/// Shows the order as it would be after a skill from a list, without moving there; -1 as it is.
void BtlActWaitTest(GameLib& app, int skill);

}  // namespace seirinki

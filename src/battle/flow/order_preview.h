#pragma once

namespace seirinki {
struct GameLib;

// While the player chooses a target, the screen shows what the turn order would be after the
// action. These functions change only the displayed order, nothing else in the battle.

void BtlActChgSkillTempSet(GameLib& app, int skill);
void BtlActChgItemTempSet(GameLib& app, int item);
void BtlActChgNorAttackTempSet(GameLib& app);
/// Like `BtlActChgSkillTempSet`, but ignores the skill's effects: only the wait that it adds for
/// its user counts.
void BtlActChgSkillWaitTempSet(GameLib& app, int skill);

/// Shows what the turn order would be after a skill from a list, immediately and without moving
/// icons. If `skill` is -1, shows the current order.
void BtlActWaitTest(GameLib& app, int skill);

}  // namespace seirinki

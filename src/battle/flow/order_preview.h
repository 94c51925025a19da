#pragma once

namespace seirinki {
struct GameLib;

// While the player aims, the screen shows the order of turns as it would be after the action. Only
// the shown order changes, nothing else in the battle.

void BtlActChgSkillTempSet(GameLib& app, int skill);
void BtlActChgItemTempSet(GameLib& app, int item);
void BtlActChgNorAttackTempSet(GameLib& app);
/// The same for a skill without its effects: only the wait that it adds for its user counts.
void BtlActChgSkillWaitTempSet(GameLib& app, int skill);

/// Shows the order at once as it would be after a skill from a list, without moving icons. With -1
/// it shows the current order.
void BtlActWaitTest(GameLib& app, int skill);

}  // namespace seirinki

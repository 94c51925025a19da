#pragma once

namespace seirinki {
struct GameLib;

/// The picture of what an enemy is going to do, and that of whom its skill reaches.
int GetEmyActionIcon(int skill, int act);
int GetEmySkillTargetTypeIcon(int range);

/// Draws both, side by side from (x, y) on; false for whoever has no plan or can't act.
bool draw_intent(GameLib& app, int idx, int x, int y);

}  // namespace seirinki

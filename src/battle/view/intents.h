#pragma once

#include <optional>

namespace seirinki {
struct GameLib;

/// The picture of what an enemy is going to do, and that of whom its skill reaches.
int GetEmyActionIcon(int skill, int act);
int GetEmySkillTargetTypeIcon(int range);

/// Both pictures for an enemy; none for whoever has no plan or can't act.
struct Intent {
    int action = -1, reach = -1;
    bool operator==(const Intent&) const = default;
};
std::optional<Intent> intent_of(const GameLib& app, int idx);

/// Draws them side by side from (x, y) on; false when there are none.
bool draw_intent(GameLib& app, int idx, int x, int y);

}  // namespace seirinki

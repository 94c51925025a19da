#pragma once

#include <optional>

namespace seirinki {
struct GameLib;

/// Numbers of the icons that show what an enemy is going to do, and which targets it will reach.
namespace intent_icon {
enum : int {
    physical_hit = 473,
    energy_skill = 474,
    whole_side = 475,
    single_target = 476,
    buff = 477,
    debuff = 478,
    defend = 479,
    charge = 480,
    counterattack = 481,
    heal = 482,
    whole_row = 483,
    column = 484,
    other = 485,
    strong_physical_hit = 486,  ///< announced, charged up or far stronger than a normal attack
    strong_energy_skill = 487,
    physical_skill = 488,
};
}

/// Return the icon for an enemy's action, and the icon for the targets that its skill reaches.
int GetEmyActionIcon(int skill, int act);
int GetEmySkillTargetTypeIcon(int range);

/// The icons for an enemy's action and for the targets that it reaches. There are none if the enemy
/// has no plan or can't act.
struct Intent {
    int action_icon = -1, target_icon = -1;
    bool operator==(const Intent&) const = default;
};
std::optional<Intent> enemy_intent(const GameLib& app, int idx);

/// Draws an enemy's two icons (see `Intent`) side by side, starting at (x, y), if there are any.
void draw_intent(GameLib& app, int idx, int x, int y);

}  // namespace seirinki

#pragma once

#include <optional>

namespace seirinki {
struct GameLib;

/// Numbers of the icons that show what an enemy is going to do, and which targets it will reach.
namespace intent_sign {
enum : int {
    blow = 473,
    energy = 474,
    all = 475,
    one = 476,
    strengthens = 477,
    weakens = 478,
    shields = 479,
    gathers = 480,
    strikes_back = 481,
    heals = 482,
    rank = 483,
    across = 484,
    other = 485,
    great_blow = 486,  ///< announced, charged up or far stronger than a normal attack
    great_energy = 487,
    body = 488,
};
}

/// Return the icon for an enemy's action, and the icon for the targets that its skill reaches.
int GetEmyActionIcon(int skill, int act);
int GetEmySkillTargetTypeIcon(int range);

/// The icons for an enemy's action and for the targets that it reaches. There are none if the enemy
/// has no plan or can't act.
struct Intent {
    int action = -1, reach = -1;
    bool operator==(const Intent&) const = default;
};
std::optional<Intent> intent_of(const GameLib& app, int idx);

/// Draws an enemy's two icons (see `Intent`) side by side, starting at (x, y). Returns false if
/// there are none.
bool draw_intent(GameLib& app, int idx, int x, int y);

}  // namespace seirinki

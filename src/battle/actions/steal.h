#pragma once

namespace seirinki {
struct GameLib;

/// Steals from an enemy. The chosen skill determines whether it takes one or several of the enemy's
/// three prizes (normal, rare and best). Each prize can be stolen only once. The messages are
/// collected in `steal_msg` and shown later.
void BtlSkillStealSet(GameLib& app, int target, int chance);
/// Steals one prize, like the basic stealing skill. Used by equipment and items that steal.
void steal_one_item(GameLib& app, int target);

}  // namespace seirinki

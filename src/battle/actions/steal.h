#pragma once

namespace seirinki {
struct GameLib;

/// Steals from an enemy as the chosen skill says: one or several of its three prizes (normal, rare
/// and best). Each prize can be stolen once. The messages for it are collected in `steal_msg` and
/// show later.
void BtlSkillStealSet(GameLib& app, int target, int chance);
/// Steals one prize, as the plain stealing skill does. For equipment and items that steal.
void steal_by_blow(GameLib& app, int target);

}  // namespace seirinki

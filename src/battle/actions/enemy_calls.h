#pragma once

namespace seirinki {
struct GameLib;

/// Adds an enemy if the chosen skill calls a friend or splits its user.
void BtlNakamaYobuCtrl(GameLib& app);
/// The first free slot for another enemy: an unused one, or that of a fallen enemy that won't rise
/// again; -1 if there is none.
int free_enemy_slot(const GameLib& app);
/// Clears what a slot still holds of its last enemy: which of its items were stolen, the script
/// events it had and the action it planned.
void forget_predecessor(GameLib& app, int idx);
/// Merges the user of the chosen skill and another enemy of its kind into one large enemy, if the
/// skill unites them.
void BtlUnionSklCtrl(GameLib& app);

}  // namespace seirinki

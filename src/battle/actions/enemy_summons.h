#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

/// Adds an enemy if the chosen skill calls another enemy or splits its user.
void BtlNakamaYobuCtrl(GameLib& app);
/// Returns the first free slot for a new enemy, or -1 if there is none. A slot is free if it is
/// unused or if its enemy is dead and won't revive.
int free_enemy_slot(const GameLib& app);
/// Returns a random free area for an enemy that joins during the battle, or -1 if there is no room.
BattleArea area_for_new_enemy(GameLib& app, int size);
/// Clears the data of the slot's previous enemy: its stolen items, its script events and its
/// planned action.
void reset_enemy_slot(GameLib& app, int idx);
/// Whether an enemy can merge with another one: it needs a living enemy of the same kind, and room
/// for the merged enemy.
bool can_merge(const GameLib& app, int idx);
/// Merges the user of the chosen skill and another enemy of the same kind into one large enemy, if
/// the skill does so.
void BtlUnionSklCtrl(GameLib& app);

}  // namespace seirinki

#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// Random encounters. Each frame of walking counts a period down; at one point of it, drawn anew
// each time, enemies of the area under the party attack. Each map and the sea have periods of their
// own, and they are longer for a party that has outgrown the area. An area is a number in the map's
// encounter grid, -1 for a cell without enemies.

/// Draws a new period at random, and the point in it at which enemies attack.
void encounter_init(GameLib& app);
/// Counts a frame in which the party has walked: starts a battle when the point in the period is
/// reached, and wears off items that last for a number of steps.
void encounter_chk(GameLib& app);

/// The area of a cell.
EncounterAreaNo monster_group_get(const GameLib& app, int x, int y);
EncounterAreaNo area_underfoot(const GameLib& app);
/// The area whose enemies attack the party: the one under it, or at sea an area of its own.
EncounterAreaNo area_to_fight(const GameLib& app);
/// The area whose enemies a magic statue calls: the one under the party or, where there is none,
/// the lowest number on the map; -1 if the map has no enemies.
EncounterAreaNo area_of_statue(const GameLib& app);
/// Draws one of an area's groups of enemies at random; -1 if there is none.
GroupNo GetMapMonsterGroup(GameLib& app, EncounterAreaNo area);
/// The party level that suits an area; 999, too much for any party, while a sub-quest strengthens
/// its enemies.
int EmyAreaLvGet(const GameLib& app, EncounterAreaNo area);
/// Whether the party is weaker than an area.
bool monster_lv_chk(const GameLib& app, EncounterAreaNo area);

// Numbers of chests, rocks and lumps of ore on the battlefield of the current area: drawn at
// random, or the highest possible numbers. -1 where there are no enemies.
enum class Count { drawn, most };
int haichi_kibako_idx(GameLib& app, Count count);
int haichi_iwa_idx(GameLib& app, Count count);
int haichi_metal_idx(GameLib& app, Count count);

}  // namespace seirinki

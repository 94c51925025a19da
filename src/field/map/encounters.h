#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// Battles on the way. Walking counts a period down; at one point of it, drawn anew each time,
// enemies of the area underfoot attack. Maps and the sea have periods of their own, stronger
// parties longer ones. An area is a number of the map's encounter grid, -1 for a place where
// nothing lives.

/// Draws a new period and the point in it at which enemies come.
void encounter_init(GameLib& app);
/// The party has moved a little: counts it, and begins a battle when its point is reached.
void encounter_chk(GameLib& app);

/// The area of a cell.
EncounterAreaNo monster_group_get(const GameLib& app, int x, int y);
EncounterAreaNo area_underfoot(const GameLib& app);
/// The area whose enemies the party meets; the sea has its own.
EncounterAreaNo area_to_fight(const GameLib& app);
/// The area that a magic statue speaks for: the one underfoot, or in a hall where nothing lives the
/// first of its map.
EncounterAreaNo area_of_statue(const GameLib& app);
/// One of the battle groups that live in an area, or -1.
GroupNo GetMapMonsterGroup(GameLib& app, EncounterAreaNo area);
/// The party level that fits an area; a running sub-quest can make it too strong for anybody.
int EmyAreaLvGet(const GameLib& app, EncounterAreaNo area);
/// Whether the party is weaker than an area.
bool monster_lv_chk(const GameLib& app, EncounterAreaNo area);

// How many chests, rocks and lumps of ore stand in a battle here: a draw, or the most there can be.
// -1 where nothing lives.
enum class Count { drawn, most };
int haichi_kibako_idx(GameLib& app, Count count);
int haichi_iwa_idx(GameLib& app, Count count);
int haichi_metal_idx(GameLib& app, Count count);

}  // namespace seirinki

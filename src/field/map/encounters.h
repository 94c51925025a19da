#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

// Random encounters. A countdown runs while the party walks. Enemies attack once per countdown, at
// a point that is picked at random when the countdown starts. Its length depends on the map (the
// sea has its own), and it is longer if the party is above the recommended level of the area. Each
// cell of the map's encounter grid holds the number of its encounter area, or -1 if it has no
// enemies.

/// Starts a new countdown of random length, and picks the point in it at which enemies attack.
void encounter_init(GameLib& app);
/// Call once for each frame in which the party walks. Advances the countdown, starts a battle when
/// one is due, and uses up items that last for a number of steps.
void encounter_chk(GameLib& app);

/// Returns the encounter area of a cell, or -1 if the cell has no enemies.
EncounterAreaId monster_group_get(const GameLib& app, int x, int y);
EncounterAreaId current_encounter_area(const GameLib& app);
/// Returns the encounter area that random battles use: the area at the party's position, or a
/// separate area at sea.
EncounterAreaId battle_encounter_area(const GameLib& app);
/// Returns the encounter area that a magic statue uses: the area at the party's position or, if
/// there is none, the lowest area number on the map. Returns -1 if the map has no enemies.
EncounterAreaId statue_encounter_area(const GameLib& app);
/// Returns the magic statue that controls how often enemies attack in an area, or -1 if there is
/// none or `area` is negative.
int magic_statue_of(EncounterAreaId area);
/// Picks one of the area's enemy groups at random. Returns -1 if the area has none.
EnemyGroupId GetMapMonsterGroup(GameLib& app, EncounterAreaId area);
/// Returns the recommended party level for an area, or 999 (higher than any party) while a
/// sub-quest makes its enemies stronger.
int EmyAreaLvGet(const GameLib& app, EncounterAreaId area);
/// Whether the party is below the recommended level of an area.
bool monster_lv_chk(const GameLib& app, EncounterAreaId area);

// Return how many chests, rocks and lumps of ore are on the battlefield of the current area: a
// random number, or the highest possible one. They return -1 if the area has no enemies.
enum class ObjectCount { random, maximum };
int haichi_kibako_idx(GameLib& app, ObjectCount count);
int haichi_iwa_idx(GameLib& app, ObjectCount count);
int haichi_metal_idx(GameLib& app, ObjectCount count);

}  // namespace seirinki

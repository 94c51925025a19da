#pragma once

#include "field/actors/bodies.h"

namespace seirinki {
struct GameLib;

// Ground that affects people who stand on it: damaging floors, conveyor belts and ice.

/// Tile numbers of the base layer at a place in dots: a single one, or those of the four quarters
/// of which the cell is made. -1 where there is none.
Array<int, 4> ground_patterns(const GameLib& app, int x, int y);

/// The direction of the conveyor belt at a place in dots, or -1 if there is none.
int belt_at(const GameLib& app, Dot at);
bool ice_at(const GameLib& app, Dot at);
/// Whether this map has ice and the party wears nothing that prevents slipping.
bool slips_on_ice(const GameLib& app);

/// Whether the ground at a place in dots is a damaging floor.
bool hurting_ground(const GameLib& app, Dot at);
/// The same, but false where a thing lies on the floor, which protects from it.
bool harm_at(const GameLib& app, Dot at);
/// The same, and also true for places that scripts mark as `shunned`.
bool shunned_at(const GameLib& app, Dot at);
/// Whether a step leads from harmless ground onto such a place.
bool steps_into_harm(const GameLib& app, Dot from, Dot to);

/// Takes a fifth of the maximum HP from every party member on a damaging floor, once for each cell.
/// Call it once a field frame.
void DamageYukaCtrl(GameLib& app);
/// Takes `percent` of the maximum HP from a character, or with -1 from the whole party; everybody
/// keeps at least 1 HP. Returns how many were hurt.
int party_dmg(GameLib& app, int character, int percent);

/// Moves people and things on conveyor belts, and lets the party and pushed blocks slide on ice
/// until something is in the way. Some equipment keeps the party from slipping. Call it once a
/// field frame.
void jidou_yuka_mov_chk(GameLib& app);
/// Sets whether belts and ice move a character. Scenes use it to keep people in place on a belt.
void set_carried_by_ground(GameLib& app, int num, bool carried);
/// Whether a belt or ice is moving a character.
bool mov_yuka_chk(const GameLib& app, int num);
/// Lets a block that was pushed in the direction `way` slide on if it lies on ice.
void push_onto_ice(GameLib& app, int num, int way);

}  // namespace seirinki

#pragma once

#include "field/actors/character_flags.h"

namespace seirinki {
struct GameLib;

// Ground that affects the characters on it: damaging floors, conveyor belts and ice.

/// Returns the tile numbers of the base layer at a position in pixels: one tile, or four if the
/// cell consists of quarter tiles. Unused entries are -1.
Array<int, 4> ground_patterns(const GameLib& app, int x, int y);

/// Returns the direction of the conveyor belt at a position in pixels, or -1 if there is none.
int belt_direction(const GameLib& app, PixelPosition at);
bool is_ice(const GameLib& app, PixelPosition at);
/// Whether the party slips on this map: the map has ice, and no equipment prevents slipping.
bool slips_on_ice(const GameLib& app);

/// Whether the ground at a position in pixels is a damaging floor.
bool is_damaging_floor(const GameLib& app, PixelPosition at);
/// Like `is_damaging_floor`, but false where an object covers the floor and so protects from it.
bool is_harmful(const GameLib& app, PixelPosition at);
/// Like `is_harmful`, but also true for places that scripts mark as `avoided`.
bool should_avoid(const GameLib& app, PixelPosition at);
/// Whether a step leads from harmless ground to a place where `should_avoid` is true.
bool is_step_into_harm(const GameLib& app, PixelPosition from, PixelPosition to);

/// Takes a fifth of the maximum HP from every party member when the party steps onto a cell with a
/// damaging floor. Call once per field frame.
void DamageYukaCtrl(GameLib& app);
inline constexpr int kAllMembers = -1;

/// Takes `percent` of the maximum HP from a character, or from the whole party if `character` is
/// `kAllMembers`. Each character keeps at least 1 HP. Returns the number of characters that were
/// hurt.
int party_dmg(GameLib& app, int character, int percent);

/// Moves characters and objects on conveyor belts, and makes the party and pushed blocks slide on
/// ice until an obstacle stops them. Some equipment prevents the party from slipping. Call once per
/// field frame.
void jidou_yuka_mov_chk(GameLib& app);
/// Sets whether belts and ice move a character. Scenes use this to keep characters in place on a
/// belt.
void set_ground_movement(GameLib& app, int num, bool enabled);
/// Whether a belt or ice is moving a character.
bool mov_yuka_chk(const GameLib& app, int num);
/// Makes a block that was pushed in the direction `direction` keep sliding if it is on ice.
void push_onto_ice(GameLib& app, int num, int direction);

}  // namespace seirinki

#pragma once

#include "field/actors/bodies.h"

namespace seirinki {
struct GameLib;

// Ground that does something to whoever stands on it.

/// Patterns of the base layer at a place in dots: one, or the four quarters that a cell is put
/// together from. -1 where there is none.
Array<int, 4> ground_patterns(const GameLib& app, int x, int y);

/// The way of the belt at a place in dots, or -1.
int belt_at(const GameLib& app, Dot at);
bool ice_at(const GameLib& app, Dot at);
/// Whether the party slides on the ice of this map.
bool slips_on_ice(const GameLib& app);

/// Whether the ground at a place in dots hurts, and whether one feels it there: what lies on it
/// protects.
bool hurting_ground(const GameLib& app, Dot at);
bool harm_at(const GameLib& app, Dot at);
/// The same, and places that scripts call `shunned`.
bool shunned_at(const GameLib& app, Dot at);
/// Whether a step leads onto such ground.
bool steps_into_harm(const GameLib& app, Dot from, Dot to);

/// Floors that hurt take a fifth of everybody's HP, once for each cell. Once a field frame.
void DamageYukaCtrl(GameLib& app);
/// Takes a share of their highest HP from a character, or with -1 from the party; nobody falls.
/// How many were hurt.
int party_dmg(GameLib& app, int character, int percent);

/// Belts carry whoever stands on them. On ice the party and pushed blocks slide until something is
/// in the way; who wears the right thing doesn't slip. Once a field frame.
void jidou_yuka_mov_chk(GameLib& app);
/// Scenes may keep somebody standing on a belt, and let them go again.
void set_carried_by_ground(GameLib& app, int num, bool carried);
/// Whether the ground moves somebody.
bool mov_yuka_chk(const GameLib& app, int num);
/// A block that was pushed slides on if it lies on ice.
void push_onto_ice(GameLib& app, int num, int way);

}  // namespace seirinki

#pragma once

#include "party/gear.h"

// Enhancement slots of weapons and armour. A piece has six slots, but its name and most of
// these functions only use the first two. A slot is locked, open (empty), or filled with one of 16
// kinds of effect and its value.

namespace seirinki {

/// The number of filled slots among the first two.
int filled_slot_count(const GameLib& app, GearKind gear, int data_id);
/// The number of open slots among the first two. Not called yet.
int open_slot_count(const GameLib& app, GearKind gear, int data_id);
/// Returns the first of the six slots with this kind of effect, or -1 if there is none.
int find_effect_slot(const GameLib& app, GearKind gear, int data_id, int kind);
/// Returns the value of this kind of effect, or `default_value` if no slot has it or its value is
/// 0.
int effect_value(const GameLib& app, GearKind gear, int data_id, int kind, int default_value);

/// Returns the highest possible value of a kind of effect, or 0 if `kind` stands for an open or
/// locked slot.
int max_slot_value(int kind);
/// The rarity rank of a kind of effect, from 1 to 5.
int get_soubi_slot_rank(int kind);

/// Returns the colour of a piece's name, which shows how many of its first two slots are filled.
int gear_name_colour(const GameLib& app, GearKind gear, int data_id);
/// Returns the colour of a slot's value, which shows how close the value is to the highest one of
/// its kind.
int slot_value_colour(const GameLib& app, GearKind gear, int data_id, int slot);
/// Returns the total strength of the first two slots. A slot counts 300 x rank at its highest
/// value, and proportionally less below that.
int total_slot_strength(const GameLib& app, GearKind gear, int data_id);

}  // namespace seirinki

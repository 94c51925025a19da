#pragma once

#include "party/gear.h"

// Enhancement slots of weapons and armour. A record has six slots, but the piece's name and most of
// these functions only use the first two. A slot is locked, open (empty), or filled with one of 16
// kinds of effect and its value.

namespace seirinki {

/// The number of filled slots and of open slots among the first two.
int filled_slots(const GameLib& app, Gear gear, int record);
int open_slots(const GameLib& app, Gear gear, int record);
/// Returns the first of the six slots with this kind of effect, or -1 if there is none.
int slot_with(const GameLib& app, Gear gear, int record, int kind);
/// Returns the value of this kind of effect, or `absent` if no slot has it.
int slot_value_of(const GameLib& app, Gear gear, int record, int kind, int absent);

/// Returns the highest possible value of a kind of effect, or 0 if `kind` stands for an open or
/// locked slot.
int slot_value_max(int kind);
/// The rarity rank of a kind of effect, from 1 to 5.
int get_soubi_slot_rank(int kind);

/// Returns the colour of a piece's name, which shows how many of its first two slots are filled.
int slots_colour(const GameLib& app, Gear gear, int record);
/// Returns the colour of a slot's value, which shows how close the value is to the highest one of
/// its kind.
int slot_value_colour(const GameLib& app, Gear gear, int record, int slot);
/// Returns the total strength of the first two slots. A slot counts 300 x rank at its highest
/// value, and proportionally less below that.
int slots_strength(const GameLib& app, Gear gear, int record);

}  // namespace seirinki

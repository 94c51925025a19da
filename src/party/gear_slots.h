#pragma once

#include "party/gear.h"

// Enhancement slots of weapons and armour. A piece has six, but its name and most of these
// functions consider only the first two. A slot holds nothing, or one of 16 kinds of effect with
// its value.

namespace seirinki {

/// How many of the first two slots are filled, and how many open.
int filled_slots(const GameLib& app, Gear gear, int record);
int open_slots(const GameLib& app, Gear gear, int record);
/// The first of all six slots that holds this kind of effect, -1 for none.
int slot_with(const GameLib& app, Gear gear, int record, int kind);
/// The value of this kind of effect in that slot, or `absent`.
int slot_value_of(const GameLib& app, Gear gear, int record, int kind, int absent);

/// The highest value of an effect; 0 for open and locked slots.
int slot_value_max(int kind);
/// How precious an effect is, 1 to 5.
int get_soubi_slot_rank(int kind);

/// The colour of a piece's name, by the number of its filled slots.
int slots_colour(const GameLib& app, Gear gear, int record);
/// Colour of a slot's value, by how high it is for its kind.
int slot_value_colour(const GameLib& app, Gear gear, int record, int slot);
/// How strong the first two slots are together: 300 for a full one of the lowest rank.
int slots_strength(const GameLib& app, Gear gear, int record);

}  // namespace seirinki

#pragma once

#include <array>
#include <span>

#include "common/numbers.h"
#include "party/gear_records.h"

// Putting on and taking off. What is put on leaves the bag, what was worn goes back into it, and
// the stats follow.

namespace seirinki {
struct GameLib;
struct HaveItem;

/// Something to wear as one number: a weapon or armour with its record, or the id of an accessory.
constexpr int packed_gear(int item, int record = 0) { return record << 16 | item; }
constexpr int item_of(int gear) { return gear & 0xFFFF; }
constexpr int record_of(int gear) { return gear >> 16; }
inline constexpr int kTakeOff = 9999;  ///< 9997 and 9998 mean the same
/// A row of what somebody can wear in a slot; what is worn now is taken off.
int packed_gear(const GameLib& app, int slot, const HaveItem& thing);

/// Puts something on, or takes off what is in the slot. False when that isn't possible.
bool item_soubi_sub(GameLib& app, int slot, int gear, CharacterNo character, int style = 0);
/// Puts on a new item that nobody had: a weapon or armour with a record of its own.
bool wear_new(GameLib& app, int slot, int item, CharacterNo character);

/// Takes off a weapon or armour that is no more, as when it was used up for another.
void lose_worn(GameLib& app, Gear gear, CharacterNo character);

/// The stats (`GetCharaStatus`) that a character would have with this on. Nothing changes.
std::array<int, 9> status_with(GameLib& app, int slot, int gear, CharacterNo character,
                               int style = 0);

/// Puts on the strongest weapons and armours that the bag has for these characters: each piece goes
/// to whom it helps most. False when nobody changed anything.
bool saikyou_soubi_set(GameLib& app, std::span<const int> characters);

}  // namespace seirinki

#pragma once

#include <array>
#include <span>

#include "common/numbers.h"
#include "party/gear_records.h"

// Putting equipment on and taking it off. A piece that is put on leaves the bag, the piece worn
// before goes back into it, and the stats are updated.

namespace seirinki {
struct GameLib;
struct HaveItem;

/// A piece of equipment as one number: a weapon or armour with its record, or the id of an
/// accessory.
constexpr int packed_gear(int item, int record = 0) { return record << 16 | item; }
constexpr int item_of(int gear) { return gear & 0xFFFF; }
constexpr int record_of(int gear) { return gear >> 16; }
inline constexpr int kTakeOff = 9999;  ///< 9997 and 9998 mean the same
/// Packs a row from the list of what a character can wear in a slot. For the row of the piece worn
/// now the result is `kTakeOff`.
int packed_gear(const GameLib& app, int slot, const HaveItem& thing);

/// Puts on a packed piece, or takes off the piece in the slot (`kTakeOff`). Returns false when that
/// isn't possible.
bool item_soubi_sub(GameLib& app, int slot, int gear, CharacterNo character, int style = 0);
/// Puts on a new item that was never in the bag. A weapon or armour gets a record of its own.
bool wear_new(GameLib& app, int slot, int item, CharacterNo character);

/// Removes a worn weapon or armour that no longer exists, for example because it was used up for
/// another one. It doesn't go back into the bag.
void lose_worn(GameLib& app, Gear gear, CharacterNo character);

/// The stats (`GetCharaStatus`) that a character would have with a piece put on. The character's
/// equipment stays as it is.
std::array<int, 9> status_with(GameLib& app, int slot, int gear, CharacterNo character,
                               int style = 0);

/// Puts on the strongest weapons and armours in the bag. Each piece goes to the one of these
/// characters who gains most from it. Returns false when nothing has changed.
bool saikyou_soubi_set(GameLib& app, std::span<const int> characters);

}  // namespace seirinki

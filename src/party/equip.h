#pragma once

#include <array>
#include <span>

#include "common/number_types.h"
#include "party/gear_records.h"

// Putting equipment on and taking it off. A piece that a character puts on is taken out of the bag,
// the piece worn before goes back into the bag, and the stats are updated.

namespace seirinki {
struct GameLib;
struct HaveItem;

/// Packs a piece of equipment into one number: the item id, and for a weapon or armour also its
/// data id.
constexpr int packed_gear(int item, int data_id = 0) { return data_id << 16 | item; }
constexpr int unpack_item(int packed_piece) { return packed_piece & 0xFFFF; }
constexpr int unpack_data_id(int packed_piece) { return packed_piece >> 16; }
inline constexpr int kUnequip = 9999;  ///< takes off the worn piece; 9997 and 9998 do the same
/// Packs the piece in a row of an equipment list (`GetEquipWeaList` and the like). Returns
/// `kUnequip` for the row of the piece that the character is wearing.
int packed_row(const GameLib& app, int slot, const HaveItem& row);

/// Puts on a packed piece, or takes off the piece in the slot if `packed_piece` is `kUnequip`.
/// Returns false if that isn't possible.
bool item_soubi_sub(GameLib& app, int slot, int packed_piece, CharacterId character, int style = 0);
/// Puts on a new item that was never in the bag. A weapon or armour gets data of its own.
bool equip_new_item(GameLib& app, int slot, int item, CharacterId character);

/// Removes a character's weapon or armour without putting it back into the bag. Used when the piece
/// no longer exists, for example because it was used up to enhance another one.
void destroy_equipped_gear(GameLib& app, GearKind gear, CharacterId character);

/// Returns the stats (see `GetCharaStatus`) that a character would have with this piece on. Doesn't
/// change the character's equipment.
std::array<int, 9> preview_status(GameLib& app, int slot, int packed_piece, CharacterId character,
                                  int style = 0);

/// Equips these characters with the strongest weapons and armour in the bag. Each piece goes to the
/// character who gains most from it. Returns false if nothing changed.
bool saikyou_soubi_set(GameLib& app, std::span<const int> characters);

}  // namespace seirinki

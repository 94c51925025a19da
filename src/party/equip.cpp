#include "party/equip.h"

#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/inventory_lists.h"
#include "party/items.h"
#include "party/outfits.h"
#include "party/stats.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFirstUnequip = 9997;  ///< this item id and all higher ones take off the worn piece

/// Whether the pieces in an equipment slot have data of their own: weapons and armour do,
/// accessories don't.
bool has_gear_data(int slot) { return slot <= equip_slot::armour; }

struct EquippedGear {
    int item, data_id;
};
constexpr EquippedGear kNoGear{-1, 0};

EquippedGear equipped_gear(const GameLib& app, int slot, CharacterId character, int style = 0) {
    return {get(app, GetSoubiIdxHensu(character, slot, style)),
            has_gear_data(slot) ? get(app, GetSoubiParamHensu(character, slot, style)) : 0};
}

EquippedGear unpack(int packed_piece) {
    return unpack_item(packed_piece) >= kFirstUnequip
               ? kNoGear
               : EquippedGear{unpack_item(packed_piece), unpack_data_id(packed_piece)};
}

/// Changes the piece in a slot and updates the stats, but not the bag.
void set_equipped_gear(GameLib& app, int slot, EquippedGear gear, CharacterId character,
                       int style = 0, HpUpdate hp_update = HpUpdate::limit) {
    set(app, GetSoubiIdxHensu(character, slot, style), gear.item);
    if (has_gear_data(slot)) set(app, GetSoubiParamHensu(character, slot, style), gear.data_id);
    all_stat_add(app, character, hp_update, style);
}

/// Puts a piece on a character temporarily, calls `read` and returns its result.
template <class Read>
auto with_gear_equipped(GameLib& app, int slot, EquippedGear gear, CharacterId character, int style,
                        Read read) {
    const EquippedGear old = equipped_gear(app, slot, character, style);
    set_equipped_gear(app, slot, gear, character, style, HpUpdate::keep);
    const auto result = read();
    set_equipped_gear(app, slot, old, character, style, HpUpdate::keep);
    return result;
}

/// Returns the attack or defence that a character would have with a weapon or armour, including the
/// character's own strength or vitality.
int value_with_gear(GameLib& app, GearKind gear, const GearPiece& piece, CharacterId character,
                    int style) {
    return with_gear_equipped(
        app, slot_for(gear), {piece.item, piece.data_id}, character, style, [&] {
            return gear == GearKind::weapon
                       ? get_equ_wep_atk(app, character, GearValue::with_character, style)
                       : get_equ_amr_def(app, character, GearValue::with_character, style);
        });
}

/// Returns the position of the best piece in the bag for a character (the first one if several are
/// equal), or -1 if there is none. Skips armour that changes the encounter rate, because only the
/// player should choose that.
int best_bag_position(GameLib& app, GearKind gear, CharacterId character, int style) {
    int best_position = -1, max_value = 0;
    for (int i = 0; i < kBagSlots; ++i) {
        const GearPiece piece = gear_piece_at(app, gear, i);
        if (piece.item < 0) break;
        if (!CanSoubiChara(character, piece.item) || changes_encounters(piece.item)) continue;
        const int value = value_with_gear(app, gear, piece, character, style);
        if (value <= max_value) continue;
        max_value = value;
        best_position = i;
    }
    return best_position;
}

/// A piece in the bag that is better than the one that a character wears.
struct GearUpgrade {
    int gain = 0;  ///< increase in attack or defence, 0 = there is no better piece
    int character = -1, position = -1;
};

/// Returns the upgrade from which any of these characters gains most.
GearUpgrade best_upgrade(GameLib& app, GearKind gear, std::span<const int> characters, int style) {
    GearUpgrade best;
    for (const int character : characters) {
        const int position = best_bag_position(app, gear, character, style);
        if (position < 0) continue;
        const EquippedGear current = equipped_gear(app, slot_for(gear), character, style);
        const int gain =
            value_with_gear(app, gear, gear_piece_at(app, gear, position), character, style) -
            value_with_gear(app, gear, {current.item, current.data_id}, character, style);
        if (gain > best.gain) best = {gain, character, position};
    }
    return best;
}

/// Takes the accessory `next` out of the bag and puts `old` into it. Either can be -1 for none.
/// Returns false and changes nothing if `next` isn't in the bag.
bool exchange_accessory(GameLib& app, int old, int next) {
    if (next >= 0) {
        if (item_get(app, next) < 1) return false;
        item_add(app, next, -1);
    }
    if (old >= 0) item_add(app, old, 1);
    return true;
}

/// Like `exchange_accessory`, but for weapons and armour. Also returns false if the bag is full.
bool exchange_gear(GameLib& app, GearKind kind, EquippedGear old, EquippedGear next) {
    if (next.item >= 0) {
        const int position = find_gear_in_bag(app, kind, next.data_id);
        if (position < 0 || gear_piece_at(app, kind, position).item != next.item) return false;
        // Makes room for the old piece, so that it fits into a full bag.
        take_gear_from_bag(app, kind, position);
    }
    const bool returns_to_bag = old.item >= 0 && old.data_id > 0;
    return !returns_to_bag || put_gear_in_bag(app, kind, old.item, old.data_id) >= 0;
}

/// Changes the piece that a character wears in a slot, and moves the old and the new piece between
/// slot and bag. Returns false if that isn't possible.
bool change_gear(GameLib& app, int slot, int packed_piece, CharacterId character, int style,
                 HpUpdate hp_update = HpUpdate::limit) {
    if (slot < 0 || slot >= kEquipmentSlots) return false;
    const EquippedGear old = equipped_gear(app, slot, character, style),
                       next = unpack(packed_piece);
    const bool is_exchanged = has_gear_data(slot)
                                  ? exchange_gear(app, gear_kind_in(slot), old, next)
                                  : exchange_accessory(app, old.item, next.item);
    if (is_exchanged) set_equipped_gear(app, slot, next, character, style, hp_update);
    return is_exchanged;
}

/// Gives the best upgrade in the bag to the character who gains most from it. Returns false if
/// there is none.
bool equip_best_upgrade(GameLib& app, GearKind gear, std::span<const int> characters, int style) {
    const GearUpgrade upgrade = best_upgrade(app, gear, characters, style);
    if (upgrade.gain <= 0) return false;
    const GearPiece piece = gear_piece_at(app, gear, upgrade.position);
    return change_gear(app, slot_for(gear), packed_gear(piece.item, piece.data_id),
                       upgrade.character, style, HpUpdate::keep);
}

}  // namespace

int packed_row(const GameLib& app, int slot, const HaveItem& row) {
    if (row.ItemIndex == kEquippedItemIndex) return kUnequip;
    if (!has_gear_data(slot)) return packed_gear(row.ItemId);
    const GearPiece piece = gear_piece_at(app, gear_kind_in(slot), row.SoubiIndex);
    return packed_gear(piece.item, piece.data_id);
}

bool item_soubi_sub(GameLib& app, int slot, int packed_piece, CharacterId character, int style) {
    return change_gear(app, slot, packed_piece, character, style);
}

bool equip_new_item(GameLib& app, int slot, int item, CharacterId character) {
    if (slot < 0 || slot >= kEquipmentSlots) return false;
    EquippedGear new_gear{item, 0};
    if (has_gear_data(slot)) {
        const GearKind kind = gear_kind_in(slot);
        if (!is_gear_of_kind(kind, item)) return false;
        new_gear.data_id = create_gear_data(app, kind);
        if (new_gear.data_id == 0) return false;
    }
    // Move the old piece into the bag first.
    if (!item_soubi_sub(app, slot, kUnequip, character)) return false;
    set_equipped_gear(app, slot, new_gear, character);
    return true;
}

void destroy_equipped_gear(GameLib& app, GearKind gear, CharacterId character) {
    const int slot = slot_for(gear);
    const EquippedGear old = equipped_gear(app, slot, character);
    set_equipped_gear(app, slot, kNoGear, character);
    clear_data_id_in_outfits(app, gear, old.data_id);
    delete_gear_data(app, gear, old.data_id);
}

std::array<int, 9> preview_status(GameLib& app, int slot, int packed_piece, CharacterId character,
                                  int style) {
    return with_gear_equipped(app, slot, unpack(packed_piece), character, style,
                              [&] { return GetCharaStatus(app, character, style); });
}

bool saikyou_soubi_set(GameLib& app, std::span<const int> characters) {
    bool changed = false;
    for (const GearKind gear : {GearKind::weapon, GearKind::armour})
        while (equip_best_upgrade(app, gear, characters, app.styleIdx)) changed = true;
    for (const int character : characters) CharaResetHPMP(app, character);  // also restores HP
    return changed;
}

}  // namespace seirinki

#include "party/outfits.h"

#include <array>
#include <bitset>

#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr SavedList saved_outfit_indices = saved::list(saved::save_byte(6500), 6);

// Styles: 0 = the outfit being worn, 1 = the next outfit, 2 = the previous outfit.
constexpr int kCurrentStyle = 0, kNextStyle = 1, kPreviousStyle = 2;

/// The packed piece (`packed_gear`) for each slot, or `kUnequip` for an empty slot.
using Outfit = std::array<int, kUsedEquipmentSlots>;
constexpr Outfit kSameAsPrevious{kUnequip, kUnequip, kUnequip, kUnequip};

Outfit stored_outfit(const GameLib& app, CharacterId character, int style) {
    Outfit outfit;
    for (int slot = 0; slot < kUsedEquipmentSlots; ++slot) {
        const int item = get(app, GetSoubiIdxHensu(character, slot, style));
        const int data_id = get(app, GetSoubiParamHensu(character, slot, style));
        outfit[static_cast<std::size_t>(slot)] = item < 0 ? kUnequip : packed_gear(item, data_id);
    }
    return outfit;
}

void store_outfit(GameLib& app, CharacterId character, int style, const Outfit& outfit) {
    for (int slot = 0; slot < kUsedEquipmentSlots; ++slot) {
        const int packed_piece = outfit[static_cast<std::size_t>(slot)];
        set(app, GetSoubiIdxHensu(character, slot, style),
            packed_piece == kUnequip ? -1 : unpack_item(packed_piece));
        const SavedValue saved_data_id = GetSoubiParamHensu(character, slot, style);
        if (saved_data_id.type != SavedValue::Type::none)
            set(app, saved_data_id, unpack_data_id(packed_piece));
    }
}

/// Puts on all pieces of an outfit that are available. Returns the missing items.
std::vector<int> equip_outfit(GameLib& app, CharacterId character, const Outfit& outfit) {
    std::vector<int> missing;
    // Try again after every change, because a ring may only become available once it has been taken
    // off in the other slot. Limit the number of rounds, because a corrupted save may contain items
    // that never count as worn.
    bool changed = true;
    for (int round = 0; changed && round <= kUsedEquipmentSlots; ++round) {
        changed = false;
        missing.clear();
        for (int slot = 0; slot < kUsedEquipmentSlots; ++slot) {
            const int packed_piece = outfit[static_cast<std::size_t>(slot)];
            const Outfit worn = stored_outfit(app, character, kCurrentStyle);
            if (worn[static_cast<std::size_t>(slot)] == packed_piece) continue;
            if (!encountSoubiCheck(app, unpack_item(packed_piece), character) &&
                item_soubi_sub(app, slot, packed_piece, character))
                changed = true;
            else
                missing.push_back(unpack_item(packed_piece));
        }
    }
    return missing;
}

template <class Visit>
void for_each_outfit_data_id(GearKind gear, Visit visit) {
    for (int c = 0; c < kCharacters; ++c)
        for (const int style : {kNextStyle, kPreviousStyle})
            visit(GetSoubiParamHensu(c, slot_for(gear), style));
}

/// Marks the pieces of outfits that aren't being worn as favourites, and removes the mark from
/// pieces that no outfit contains any more. Doesn't change favourites that the player has marked.
void update_favourite_marks(GameLib& app) {
    for (const GearKind gear : {GearKind::weapon, GearKind::armour}) {
        std::bitset<kPartyGearDataCount + 1> ids_in_outfits;
        for_each_outfit_data_id(gear, [&](SavedValue saved_data_id) {
            const int data_id = get(app, saved_data_id);
            if (data_id > 0 && data_id <= kPartyGearDataCount)
                ids_in_outfits.set(static_cast<std::size_t>(data_id));
        });
        for (int data_id = 1; data_id <= kPartyGearDataCount; ++data_id) {
            const int mark = get_gear_param(app, gear, data_id, gear_field::favourite_mark);
            if (mark == gear_field::marked_by_player) continue;
            const bool in_outfit = ids_in_outfits[static_cast<std::size_t>(data_id)];
            set_gear_param(app, gear, data_id, gear_field::favourite_mark,
                           in_outfit ? gear_field::marked_by_outfit : 0);
        }
    }
}

}  // namespace

int current_outfit_index(const GameLib& app, CharacterId character) {
    return get(app, saved_outfit_indices[character]);
}

std::vector<int> equip_next_outfit(GameLib& app, CharacterId character) {
    const int index = current_outfit_index(app, character);
    const Outfit current = stored_outfit(app, character, kCurrentStyle),
                 next = stored_outfit(app, character, kNextStyle),
                 previous = stored_outfit(app, character, kPreviousStyle);
    // Outfits 1 and 2 are stored as `kSameAsPrevious` until the player changes them. If the
    // previous outfit is stored like that, its pieces are those of the outfit before it. That is
    // the next one, because there are only three.
    const Outfit& previous_pieces = previous == kSameAsPrevious ? next : previous;
    const bool is_unchanged = index > 0 && current == previous_pieces;
    // Of the two outfits that aren't worn after this, `previous` comes next, and `current` last.
    store_outfit(app, character, kNextStyle, previous);
    store_outfit(app, character, kPreviousStyle, is_unchanged ? kSameAsPrevious : current);
    set(app, saved_outfit_indices[character], (index + 1) % kOutfitStyles);

    const std::vector<int> missing =
        next == kSameAsPrevious ? std::vector<int>{} : equip_outfit(app, character, next);
    update_favourite_marks(app);
    return missing;
}

int reserved_count_for_outfits(const GameLib& app, int item) {
    const auto is_in_outfit = [&](CharacterId character, int style) {
        const auto is_in_slot = [&](int slot) {
            return get(app, GetSoubiIdxHensu(character, slot, style)) == item;
        };
        return is_in_slot(equip_slot::accessory1) || is_in_slot(equip_slot::accessory2);
    };
    int reserved = 0;
    for (int c = 0; c < kCharacters; ++c)
        reserved += !is_in_outfit(c, kCurrentStyle) &&
                    (is_in_outfit(c, kNextStyle) || is_in_outfit(c, kPreviousStyle));
    return reserved;
}

void clear_data_id_in_outfits(GameLib& app, GearKind gear, int data_id) {
    for_each_outfit_data_id(gear, [&](SavedValue saved_data_id) {
        if (get(app, saved_data_id) == data_id) set(app, saved_data_id, 0);
    });
}

}  // namespace seirinki

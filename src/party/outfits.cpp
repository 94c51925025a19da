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
constexpr int kRingSlot = 2, kOrnamentSlot = 3;

/// The packed piece (`packed_gear`) for each slot, or `kUnequip` for an empty slot.
using Outfit = std::array<int, kUsedEquipmentSlots>;
constexpr Outfit kSameAsPrevious{kUnequip, kUnequip, kUnequip, kUnequip};

Outfit stored_outfit(const GameLib& app, CharacterId character, int style) {
    Outfit outfit;
    for (int slot = 0; slot < kUsedEquipmentSlots; ++slot) {
        const int item = get(app, GetSoubiIdxHensu(character, slot, style));
        const int record = get(app, GetSoubiParamHensu(character, slot, style));
        outfit[static_cast<std::size_t>(slot)] = item < 0 ? kUnequip : packed_gear(item, record);
    }
    return outfit;
}

void store_outfit(GameLib& app, CharacterId character, int style, const Outfit& outfit) {
    for (int slot = 0; slot < kUsedEquipmentSlots; ++slot) {
        const int gear = outfit[static_cast<std::size_t>(slot)];
        set(app, GetSoubiIdxHensu(character, slot, style),
            gear == kUnequip ? -1 : unpack_item(gear));
        const SavedValue record = GetSoubiParamHensu(character, slot, style);
        if (record.type != SavedValue::Type::none) set(app, record, unpack_record(gear));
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
            const int gear = outfit[static_cast<std::size_t>(slot)];
            if (stored_outfit(app, character, kCurrentStyle)[static_cast<std::size_t>(slot)] ==
                gear)
                continue;
            if (!encountSoubiCheck(app, unpack_item(gear), character) &&
                item_soubi_sub(app, slot, gear, character))
                changed = true;
            else
                missing.push_back(unpack_item(gear));
        }
    }
    return missing;
}

template <class Visit>
void visit_outfit_records(GearKind gear, Visit visit) {
    for (int c = 0; c < kCharacters; ++c)
        for (const int style : {kNextStyle, kPreviousStyle})
            visit(GetSoubiParamHensu(c, static_cast<int>(gear), style));
}

/// Marks the pieces of outfits that aren't being worn as favourites, and removes the mark from
/// pieces that no outfit contains any more. Doesn't change favourites that the player has marked.
void update_outfit_locks(GameLib& app) {
    for (const GearKind gear : {GearKind::weapon, GearKind::armour}) {
        std::bitset<kPartyRecords + 1> outfit_record;
        visit_outfit_records(gear, [&](SavedValue record) {
            const int number = get(app, record);
            if (number > 0 && number <= kPartyRecords)
                outfit_record.set(static_cast<std::size_t>(number));
        });
        for (int record = 1; record <= kPartyRecords; ++record) {
            const bool in_outfit = outfit_record[static_cast<std::size_t>(record)];
            const int lock = get_gear_param(app, gear, record, gear_field::lock);
            if (lock == (in_outfit ? 0 : gear_field::locked_by_outfit))
                set_gear_param(app, gear, record, gear_field::lock,
                               in_outfit ? gear_field::locked_by_outfit : 0);
        }
    }
}

}  // namespace

int current_outfit(const GameLib& app, CharacterId character) {
    return get(app, saved_outfit_indices[character]);
}

std::vector<int> equip_next_outfit(GameLib& app, CharacterId character) {
    const int number = current_outfit(app, character);
    const Outfit current = stored_outfit(app, character, kCurrentStyle),
                 next = stored_outfit(app, character, kNextStyle),
                 previous = stored_outfit(app, character, kPreviousStyle);
    // The first outfit is always stored piece by piece. The others are stored as `kSameAsPrevious`
    // until the player changes them.
    const bool same_as_previous =
        number > 0 && current == (previous == kSameAsPrevious ? next : previous);
    store_outfit(app, character, kNextStyle, previous);
    store_outfit(app, character, kPreviousStyle, same_as_previous ? kSameAsPrevious : current);
    set(app, saved_outfit_indices[character], (number + 1) % kOutfitStyles);

    const std::vector<int> missing =
        next == kSameAsPrevious ? std::vector<int>{} : equip_outfit(app, character, next);
    update_outfit_locks(app);
    return missing;
}

int reserved_for_outfits(const GameLib& app, int item) {
    const auto is_in_outfit = [&](CharacterId character, int style) {
        const auto is_in_slot = [&](int slot) {
            return get(app, GetSoubiIdxHensu(character, slot, style)) == item;
        };
        return is_in_slot(kRingSlot) || is_in_slot(kOrnamentSlot);
    };
    int reserved = 0;
    for (int c = 0; c < kCharacters; ++c)
        reserved += !is_in_outfit(c, kCurrentStyle) &&
                    (is_in_outfit(c, kNextStyle) || is_in_outfit(c, kPreviousStyle));
    return reserved;
}

void remove_from_outfits(GameLib& app, GearKind gear, int record) {
    visit_outfit_records(gear, [&](SavedValue outfit_record) {
        if (get(app, outfit_record) == record) set(app, outfit_record, 0);
    });
}

}  // namespace seirinki

#include "party/outfits.h"

#include <array>
#include <bitset>

#include "party/equip.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr PlaceList outfit_numbers = place::list(place::save_byte(6500), 6);

// Styles: 0 = the outfit being worn, 1 = the next outfit, 2 = the previous outfit.
constexpr int kNow = 0, kNext = 1, kBefore = 2;
constexpr int kRingSlot = 2, kOrnamentSlot = 3;

/// The packed piece (`packed_gear`) for each slot, or `kTakeOff` for an empty slot.
using Outfit = std::array<int, kWornSlots>;
constexpr Outfit kLikeBefore{kTakeOff, kTakeOff, kTakeOff, kTakeOff};

Outfit outfit_in(const GameLib& app, CharacterNo character, int style) {
    Outfit outfit;
    for (int slot = 0; slot < kWornSlots; ++slot) {
        const int item = get(app, GetSoubiIdxHensu(character, slot, style));
        const int record = get(app, GetSoubiParamHensu(character, slot, style));
        outfit[static_cast<std::size_t>(slot)] = item < 0 ? kTakeOff : packed_gear(item, record);
    }
    return outfit;
}

void remember(GameLib& app, CharacterNo character, int style, const Outfit& outfit) {
    for (int slot = 0; slot < kWornSlots; ++slot) {
        const int gear = outfit[static_cast<std::size_t>(slot)];
        set(app, GetSoubiIdxHensu(character, slot, style), gear == kTakeOff ? -1 : item_of(gear));
        const Place record = GetSoubiParamHensu(character, slot, style);
        if (record.form != Place::Form::none) set(app, record, record_of(gear));
    }
}

/// Puts on all pieces of an outfit that are available. Returns the missing items.
std::vector<int> wear(GameLib& app, CharacterNo character, const Outfit& outfit) {
    std::vector<int> missed;
    // Try again after every change, because a ring may only become available once it has been taken
    // off in the other slot. Limit the number of rounds, because a corrupted save may contain items
    // that never count as worn.
    bool changed = true;
    for (int round = 0; changed && round <= kWornSlots; ++round) {
        changed = false;
        missed.clear();
        for (int slot = 0; slot < kWornSlots; ++slot) {
            const int gear = outfit[static_cast<std::size_t>(slot)];
            if (outfit_in(app, character, kNow)[static_cast<std::size_t>(slot)] == gear) continue;
            if (!encountSoubiCheck(app, item_of(gear), character) &&
                item_soubi_sub(app, slot, gear, character))
                changed = true;
            else
                missed.push_back(item_of(gear));
        }
    }
    return missed;
}

template <class Visit>
void visit_remembered(Gear gear, Visit visit) {
    for (int c = 0; c < kCharacters; ++c)
        for (const int style : {kNext, kBefore})
            visit(GetSoubiParamHensu(c, static_cast<int>(gear), style));
}

/// Marks the pieces of outfits that aren't being worn as favourites, and removes the mark from
/// pieces that no outfit contains any more. Doesn't change favourites that the player has marked.
void mark_favourites(GameLib& app) {
    for (const Gear gear : {Gear::weapon, Gear::armour}) {
        std::bitset<kOwnRecords + 1> remembered;
        visit_remembered(gear, [&](Place record) {
            const int number = get(app, record);
            if (number > 0 && number <= kOwnRecords)
                remembered.set(static_cast<std::size_t>(number));
        });
        for (int record = 1; record <= kOwnRecords; ++record) {
            const bool in_outfit = remembered[static_cast<std::size_t>(record)];
            const int lock = get_gear_param(app, gear, record, gear_part::lock);
            if (lock == (in_outfit ? 0 : gear_part::locked_by_outfit))
                set_gear_param(app, gear, record, gear_part::lock,
                               in_outfit ? gear_part::locked_by_outfit : 0);
        }
    }
}

}  // namespace

int outfit_worn(const GameLib& app, CharacterNo character) {
    return get(app, outfit_numbers[character]);
}

std::vector<int> wear_next_outfit(GameLib& app, CharacterNo character) {
    const int number = outfit_worn(app, character);
    const Outfit now = outfit_in(app, character, kNow), next = outfit_in(app, character, kNext),
                 before = outfit_in(app, character, kBefore);
    // The first outfit is always stored piece by piece. The others are stored as `kLikeBefore`
    // until the player changes them.
    const bool like_before = number > 0 && now == (before == kLikeBefore ? next : before);
    remember(app, character, kNext, before);
    remember(app, character, kBefore, like_before ? kLikeBefore : now);
    set(app, outfit_numbers[character], (number + 1) % kStyles);

    const std::vector<int> missed =
        next == kLikeBefore ? std::vector<int>{} : wear(app, character, next);
    mark_favourites(app);
    return missed;
}

int kept_for_outfits(const GameLib& app, int item) {
    const auto has = [&](CharacterNo character, int style) {
        const auto worn = [&](int slot) {
            return get(app, GetSoubiIdxHensu(character, slot, style)) == item;
        };
        return worn(kRingSlot) || worn(kOrnamentSlot);
    };
    int kept = 0;
    for (int c = 0; c < kCharacters; ++c)
        kept += !has(c, kNow) && (has(c, kNext) || has(c, kBefore));
    return kept;
}

void forget_piece(GameLib& app, Gear gear, int record) {
    visit_remembered(gear, [&](Place remembered) {
        if (get(app, remembered) == record) set(app, remembered, 0);
    });
}

}  // namespace seirinki

#include "party/equip.h"

#include "party/gear.h"
#include "party/items.h"
#include "party/lists.h"
#include "party/outfits.h"
#include "party/stats.h"
#include "party/worn.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFirstTakeOff = 9997, kBodySlot = 1;

bool has_record(int slot) { return slot <= kBodySlot; }

struct Worn {
    int item, record;
};

Worn worn_in(const GameLib& app, int slot, CharacterNo character, int style) {
    return {get(app, GetSoubiIdxHensu(character, slot, style)),
            has_record(slot) ? get(app, GetSoubiParamHensu(character, slot, style)) : 0};
}

Worn unpack(int gear) {
    return item_of(gear) >= kFirstTakeOff ? Worn{-1, 0} : Worn{item_of(gear), record_of(gear)};
}

/// Changes the piece in a slot and updates the stats, but not the bag.
void dress(GameLib& app, int slot, Worn gear, CharacterNo character, int style,
           bool preview = false) {
    set(app, GetSoubiIdxHensu(character, slot, style), gear.item);
    if (has_record(slot)) set(app, GetSoubiParamHensu(character, slot, style), gear.record);
    all_stat_add(app, character, preview, style);
}

/// Puts a piece on a character temporarily, calls `read` and returns its result.
template <class Read>
auto on_trial(GameLib& app, int slot, Worn gear, CharacterNo character, int style, Read read) {
    const Worn old = worn_in(app, slot, character, style);
    dress(app, slot, gear, character, style, true);
    const auto result = read();
    dress(app, slot, old, character, style, true);
    return result;
}

/// Returns the attack or defence that a character would have with a weapon or armour, including the
/// character's own strength or vitality.
int worth_of(GameLib& app, Gear gear, const Piece& piece, CharacterNo character, int style) {
    return on_trial(app, static_cast<int>(gear), {piece.item, piece.record}, character, style, [&] {
        return gear == Gear::weapon
                   ? get_equ_wep_atk(app, character, Worth::whole_character, style)
                   : get_equ_amr_def(app, character, Worth::whole_character, style);
    });
}

/// Returns the position of the best piece in the bag for a character (the first one if several are
/// equal), or -1 if there is none. Skips armour that changes the encounter rate, because only the
/// player should choose that.
int best_in_bag(GameLib& app, Gear gear, CharacterNo character, int style) {
    int best = -1, most = 0;
    for (int i = 0; i < kBagPlaces; ++i) {
        const Piece piece = piece_at(app, gear, i);
        if (piece.item < 0) break;
        if (!CanSoubiChara(character, piece.item) || changes_encounters(piece.item)) continue;
        const int worth = worth_of(app, gear, piece, character, style);
        if (worth <= most) continue;
        most = worth;
        best = i;
    }
    return best;
}

/// Changes the piece that a character wears in a slot, and moves the old and the new piece between
/// slot and bag.
bool change(GameLib& app, int slot, int gear, CharacterNo character, int style, bool preview) {
    if (slot < 0 || slot >= kWearSlots) return false;
    const Worn old = worn_in(app, slot, character, style), next = unpack(gear);
    if (!has_record(slot)) {
        if (next.item >= 0 && item_get(app, next.item) < 1) return false;
        if (next.item >= 0) item_add(app, next.item, -1);
        if (old.item >= 0) item_add(app, old.item, 1);
        dress(app, slot, next, character, style, preview);
        return true;
    }

    const Gear kind = static_cast<Gear>(slot);
    const int position = next.item >= 0 ? find_in_bag(app, kind, next.record) : -1;
    if (next.item >= 0 && (position < 0 || piece_at(app, kind, position).item != next.item))
        return false;
    const bool goes_back = old.item >= 0 && old.record > 0;
    if (position >= 0) take_gear_out(app, kind, position);
    if (goes_back && put_gear_back(app, kind, old.item, old.record) < 0)
        return false;  // the bag is full
    dress(app, slot, next, character, style, preview);
    return true;
}

}  // namespace

int packed_gear(const GameLib& app, int slot, const HaveItem& thing) {
    if (thing.ItemIndex == kWornNow) return kTakeOff;
    if (!has_record(slot)) return packed_gear(thing.ItemId);
    const Piece piece = piece_at(app, static_cast<Gear>(slot), thing.SoubiIndex);
    return packed_gear(piece.item, piece.record);
}

bool item_soubi_sub(GameLib& app, int slot, int gear, CharacterNo character, int style) {
    return change(app, slot, gear, character, style, false);
}

bool wear_new(GameLib& app, int slot, int item, CharacterNo character) {
    if (slot < 0 || slot >= kWearSlots) return false;
    Worn fresh{item, 0};
    if (has_record(slot)) {
        const Gear kind = static_cast<Gear>(slot);
        if (!is_gear(kind, item)) return false;
        fresh.record = new_gear_record(app, kind);
        if (fresh.record == 0) return false;
    }
    if (!item_soubi_sub(app, slot, kTakeOff, character)) return false;
    dress(app, slot, fresh, character, 0);
    return true;
}

void lose_worn(GameLib& app, Gear gear, CharacterNo character) {
    const int slot = static_cast<int>(gear);
    const Worn old = worn_in(app, slot, character, 0);
    dress(app, slot, {-1, 0}, character, 0);
    forget_piece(app, gear, old.record);
    free_record(app, gear, old.record);
}

std::array<int, 9> status_with(GameLib& app, int slot, int gear, CharacterNo character, int style) {
    return on_trial(app, slot, unpack(gear), character, style,
                    [&] { return GetCharaStatus(app, character, style); });
}

bool saikyou_soubi_set(GameLib& app, std::span<const int> characters) {
    const int style = app.styleIdx;
    bool changed = false;
    struct Offer {
        int gain = 0, character = -1, position = -1;
    };
    const auto best_offer = [&](Gear gear) {
        Offer most;
        for (const int who : characters) {
            const int best = best_in_bag(app, gear, who, style);
            if (best < 0) continue;
            const Worn worn = worn_in(app, static_cast<int>(gear), who, style);
            const int gain = worth_of(app, gear, piece_at(app, gear, best), who, style) -
                             worth_of(app, gear, {worn.item, worn.record}, who, style);
            if (gain > most.gain) most = {gain, who, best};
        }
        return most;
    };
    for (const Gear gear : {Gear::weapon, Gear::armour}) {
        for (Offer next = best_offer(gear); next.gain > 0; next = best_offer(gear)) {
            const Piece piece = piece_at(app, gear, next.position);
            const int packed = packed_gear(piece.item, piece.record);
            if (!change(app, static_cast<int>(gear), packed, next.character, style, true)) break;
            changed = true;
        }
    }
    for (const int who : characters) CharaResetHPMP(app, who);
    return changed;
}

}  // namespace seirinki

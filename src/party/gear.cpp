/*
 * Manages the weapons and armour of the party and the pieces on sale in shops. A piece is an item
 * id plus a data id, which leads to its level, bonus and slots. One numbering of positions covers
 * the bag, then the shops, then the outfits, and `gear_piece_at` turns a position into a piece.
 * `KindData` holds what differs between weapons and armour, so the same functions serve both. Each
 * party piece needs a data id of its own, which `gear_work_err_chk` restores, and the bag must
 * have no gaps, because counting and adding stop at the first empty entry.
 */
#include "party/gear.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <numeric>
#include <string>
#include <tuple>
#include <vector>

#include "data/tables/equipment.h"
#include "data/tables/items.h"
#include "party/boosts.h"
#include "party/equipped_gear.h"
#include "party/gear_slots.h"
#include "party/items.h"
#include "party/outfits.h"
#include "party/roster.h"
#include "party/waiting_gear.h"
#include "runtime/log.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// As a packed entry, this would be data id 255 with item offset 255, so that combination can't be
// stored.
constexpr int kEmptyEntry = 0xFFFF;

/// The differences between weapons and armour.
struct KindData {
    int first_item, end_item;
    // The item offset has only 8 bits, so a kind can have at most 256 items.
    SavedList entries;  ///< the bag, then the shops: data id << 8 | item - first_item
    Cheat extra_slots_boost;
    int equipment_slot;
    /// Position of character 0's piece in each outfit, ascending.
    std::array<int, kOutfitStyles> first_positions;
};

constexpr KindData kKindData[] = {
    {kFirstWeapon,
     kFirstArmour,
     saved::list(saved::weapon_bag.first, kBagSlots + kStockSlots),
     Cheat::weapon_bag,
     equip_slot::weapon,
     {kFirstEquippedPosition, 194, 2645}},
    {kFirstArmour,
     kFirstAccessory,
     saved::list(saved::armour_bag.first, kBagSlots + kStockSlots),
     Cheat::armour_bag,
     equip_slot::armour,
     {kFirstEquippedPosition, 204, 210}},
};

const KindData& kind_data(GearKind gear) { return kKindData[static_cast<int>(gear)]; }

// Data id 3 and item offset 10 give 3 * 256 + 10 = 778. `unpack_entry` gets them back as 778 >> 8
// = 3 and 778 & 0xFF = 10.
int pack_entry(const KindData& kind, int item, int data_id) {
    return data_id << 8 | (item - kind.first_item);
}
GearPiece unpack_entry(const KindData& kind, int entry) {
    return {.item = kind.first_item + (entry & 0xFF), .data_id = entry >> 8};
}

/// Returns the piece at a position in the bag or in a shop.
GearPiece stored_piece(const GameLib& app, const KindData& kind, int position) {
    const int entry = get(app, kind.entries[position]);
    // Callers recognise an empty entry by the negative item id of the default piece.
    return entry == kEmptyEntry ? GearPiece{} : unpack_entry(kind, entry);
}

/// Returns the piece at a position in an outfit. The positions of each outfit follow those of the
/// one before it, and have one position for each character.
GearPiece outfit_piece(const GameLib& app, const KindData& kind, int position) {
    // Searches from the last outfit down. Weapon position 196 is below 2645 but not below 194, so
    // it belongs to style 1 and character 196 - 194 = 2. The loop ends at style 0 at the latest,
    // because `gear_piece_at` passes only positions from `kFirstEquippedPosition` up.
    int style = kOutfitStyles - 1;
    while (position < kind.first_positions[style]) --style;
    const int character = position - kind.first_positions[style];
    return {get(app, GetSoubiIdxHensu(character, kind.equipment_slot, style)),
            get(app, GetSoubiParamHensu(character, kind.equipment_slot, style)), character, style};
}

// Stops at the first empty entry, so pieces behind a gap would not be counted. Code that empties
// an entry therefore has to call `close_bag_gaps`.
int bag_piece_count(const GameLib& app, const KindData& kind) {
    int size = 0;
    while (size < kBagSlots && get(app, kind.entries[size]) != kEmptyEntry) ++size;
    return size;
}

/// Closes the gaps in the bag. The pieces keep their order.
void close_bag_gaps(GameLib& app, const KindData& kind) {
    // `next` never gets ahead of `i`, so no entry is overwritten before it has been read. Pieces
    // behind a gap get a lower position, which makes positions that were noted earlier invalid.
    int next = 0;
    for (int i = 0; i < kBagSlots; ++i) {
        const int entry = get(app, kind.entries[i]);
        if (entry != kEmptyEntry) set(app, kind.entries[next++], entry);
    }
    while (next < kBagSlots) set(app, kind.entries[next++], kEmptyEntry);
}

/// Calls `visit` for every piece that a character wears. The arguments are the item and the place
/// where its data id is stored.
template <class Visit>
void for_each_equipped(const GameLib& app, const KindData& kind, Visit visit) {
    for (int c = 0; c < kCharacters; ++c) {
        const int item = get(app, GetSoubiIdxHensu(c, kind.equipment_slot));
        const SavedValue saved_data_id = GetSoubiParamHensu(c, kind.equipment_slot);
        // Skips empty slots and pieces without a data id. Absent characters are included, so
        // callers that don't want their pieces have to subtract them.
        if (item != -1 && get(app, saved_data_id) > 0) visit(item, saved_data_id);
    }
}

int absent_character_count(const GameLib& app) {
    int count = 0;
    for (int c = 0; c < kCharacters; ++c) count += hen_tairetu_idx_get(app, c) < 0;
    return count;
}

/// A piece and the place where its data id is stored.
struct OwnedPiece {
    // A negative `position` marks a worn piece, and `assign_own_gear_data` uses it to decide where
    // to write the new data id.
    int item, data_id;
    SavedValue saved_data_id;  ///< only for pieces that a character wears
    int position = -1;         ///< only for pieces in the bag
};

// Worn pieces come first. `gear_work_err_chk` lets the first piece with a data id keep it, so if a
// worn piece and one in the bag share an id, the one in the bag gets the copy.
std::vector<OwnedPiece> owned_pieces(const GameLib& app, GearKind gear) {
    std::vector<OwnedPiece> pieces;
    for_each_equipped(app, kind_data(gear), [&](int item, SavedValue saved_data_id) {
        if (is_gear_of_kind(gear, item))
            pieces.push_back({item, get(app, saved_data_id), saved_data_id});
    });
    // Goes through the whole bag instead of stopping at the first empty entry, so that pieces
    // behind a gap keep their data, too.
    for (int i = 0; i < kBagSlots; ++i) {
        const GearPiece piece = gear_piece_at(app, gear, i);
        if (piece.item >= 0) pieces.push_back({piece.item, piece.data_id, {}, i});
    }
    return pieces;
}

using DataIdSet = std::bitset<kPartyGearDataCount + 1>;

void create_missing_gear_data(GameLib& app, GearKind gear, const DataIdSet& used_ids) {
    for (int data_id = 1; data_id <= kPartyGearDataCount; ++data_id)
        if (used_ids[data_id] && is_data_id_free(app, gear, data_id))
            init_gear_data(app, gear, data_id);
}

void delete_unused_gear_data(GameLib& app, GearKind gear, const DataIdSet& used_ids) {
    for (int data_id = 1; data_id <= kPartyGearDataCount; ++data_id) {
        if (used_ids[data_id] || is_data_id_free(app, gear, data_id)) continue;
        delete_gear_data(app, gear, data_id);
        // The log only lists weapons, and counts their data ids from 0.
        if (gear == GearKind::weapon) rt::log("param_err idx=" + std::to_string(data_id - 1));
    }
}

/// Gives a piece new data, copied from its old data. Used when the old data doesn't exist or
/// also belongs to another piece.
void assign_own_gear_data(GameLib& app, GearKind gear, const OwnedPiece& piece) {
    const int data_id = create_gear_data(app, gear);
    // No data id is free, so the piece keeps the one it has.
    if (data_id == 0) return;
    copy_gear_data(app, gear, piece.data_id, data_id);
    const bool is_worn = piece.position < 0;
    if (is_worn)
        set(app, piece.saved_data_id, data_id);
    else
        set(app, kind_data(gear).entries[piece.position],
            pack_entry(kind_data(gear), piece.item, data_id));
}

/// Returns the place of each item in sorted lists, indexed by item id - `first_item_of(gear)`.
/// Armour is sorted by item id, weapons by a table.
std::array<int, 256> item_ranks(GearKind gear) {
    // Has 256 places to match the 8-bit item offset. A weapon that isn't in the table keeps its
    // own offset as its rank.
    std::array<int, 256> ranks{};
    std::iota(ranks.begin(), ranks.end(), 0);
    if (gear == GearKind::weapon)
        for (int i = 0; i < GDAT::wep_narabi_tbl.size(); ++i)
            ranks[GDAT::wep_narabi_tbl[i] - kFirstWeapon] = i;
    return ranks;
}

}  // namespace

int first_item_of(GearKind gear) { return kind_data(gear).first_item; }

bool is_gear_of_kind(GearKind gear, int item) {
    const KindData& kind = kind_data(gear);
    return item >= kind.first_item && item < kind.end_item;
}

GearPiece gear_piece_at(const GameLib& app, GearKind gear, int position) {
    if (position < 0) return {};
    const KindData& kind = kind_data(gear);
    const bool is_in_outfit = position >= kFirstEquippedPosition;  // otherwise in the bag or a shop
    return is_in_outfit ? outfit_piece(app, kind, position) : stored_piece(app, kind, position);
}

// The reverse of `outfit_piece`: for weapons, character 2 in style 1 gives 194 + 2 = 196. Returns
// -1 if the slot is empty; a style out of range gets the positions of style 0.
int equipped_position(const GameLib& app, GearKind gear, CharacterId character, int style) {
    const KindData& kind = kind_data(gear);
    if (get(app, GetSoubiIdxHensu(character, kind.equipment_slot, style)) == -1) return -1;
    const bool is_valid = style >= 0 && style < kOutfitStyles;
    return character + kind.first_positions[is_valid ? style : 0];
}

int gear_level(const GameLib& app, GearKind gear, int position) {
    return std::max(0, get_gear_param(app, gear, gear_piece_at(app, gear, position).data_id,
                                      gear_field::level));
}

int add_new_gear(GameLib& app, GearKind gear, int item, std::span<const int> values,
                 WhenFull when_full) {
    // This has to come before the search for a free data id, which could otherwise fail although
    // some ids are no longer in use.
    gear_work_err_chk(app, gear);  // frees the data ids that no piece uses
    const bool has_room = get_have_gear_num(app, gear) < get_now_gear_max(app, gear);
    // The limit of `get_now_gear_max` is only binding with `WhenFull::reject`. In the other cases
    // the piece still goes into the bag as long as there is a free data id and an empty entry.
    if (!is_gear_of_kind(gear, item) || (!has_room && when_full == WhenFull::reject)) return -1;
    const int data_id = find_free_data_id(app, gear);
    const int position = data_id == 0 ? -1 : put_gear_in_bag(app, gear, item, data_id);
    if (position >= 0) {
        // The data is created only once the piece has a place in the bag, so there is nothing to
        // undo if the bag is full.
        init_gear_data(app, gear, data_id, values);
    } else if (when_full == WhenFull::defer) {
        // The first of the values is the level. The other values of a piece that has to wait are
        // not kept.
        const int level = values.empty() ? 0 : values[0];
        add_waiting_gear(app, item, level);
    }
    return position;
}

// Appends the piece behind the last one and returns its position, or -1 if the bag is full. The
// data for `data_id` is left to the caller.
int put_gear_in_bag(GameLib& app, GearKind gear, int item, int data_id) {
    const KindData& kind = kind_data(gear);
    const int position = bag_piece_count(app, kind);
    if (position == kBagSlots) return -1;
    set(app, kind.entries[position], pack_entry(kind, item, data_id));
    return position;
}

// Keeps the gear data, unlike `discard_gear`. The caller has to store the data id with a worn
// piece or put it back into the bag, or the next `gear_work_err_chk` deletes the data.
void take_gear_from_bag(GameLib& app, GearKind gear, int position) {
    if (position < 0 || position >= kBagSlots) return;
    const KindData& kind = kind_data(gear);
    set(app, kind.entries[position], kEmptyEntry);
    close_bag_gaps(app, kind);
}

void discard_gear(GameLib& app, GearKind gear, std::span<const int> positions) {
    const KindData& kind = kind_data(gear);
    for (const int position : positions) {
        if (position < 0 || position >= kBagSlots) continue;
        // The data id has to be read before the entry is emptied, since it is needed to clear the
        // outfits and delete the data.
        const int data_id = gear_piece_at(app, gear, position).data_id;
        clear_data_id_in_outfits(app, gear, data_id);
        delete_gear_data(app, gear, data_id);
        set(app, kind.entries[position], kEmptyEntry);
    }
    // The gaps are closed only after the loop, because closing them earlier would shift the
    // remaining positions in `positions`. It has to happen before waiting gear moves in, as new
    // pieces go behind the last one.
    close_bag_gaps(app, kind);
    move_waiting_gear_to_bag(app, gear);
}

// A piece keeps its data id when the bag closes up, so this finds it again after its position has
// changed.
int find_gear_in_bag(const GameLib& app, GearKind gear, int data_id) {
    for (int i = 0; i < kBagSlots; ++i) {
        const GearPiece piece = gear_piece_at(app, gear, i);
        if (piece.item >= 0 && piece.data_id == data_id) return i;
    }
    return -1;
}

// Returns 0 if no data id is free.
int create_gear_data(GameLib& app, GearKind gear) {
    const int data_id = find_free_data_id(app, gear);
    if (data_id > 0) init_gear_data(app, gear, data_id);
    return data_id;
}

int get_have_gear_num(const GameLib& app, GearKind gear) {
    const KindData& kind = kind_data(gear);
    int count = bag_piece_count(app, kind);
    // With 50 pieces in the bag, six worn and two characters absent, the result is 50 + 6 - 2 =
    // 54.
    for_each_equipped(app, kind, [&](int, SavedValue) { ++count; });
    // Absent characters wear one piece each, which the player can't use.
    return count - absent_character_count(app);
}

int get_now_gear_max(const GameLib& app, GearKind gear) {
    constexpr int kLimitWithoutBoost = 100;
    // A boost of 20 and two absent characters give 100 + 20 - 2 = 118, unless `kBagSlots` is
    // lower.
    const int limit = kLimitWithoutBoost + CheatValueGet(app, kind_data(gear).extra_slots_boost);
    // `get_have_gear_num` leaves out a piece for each absent character, so lower the limit, too.
    return std::min(limit - absent_character_count(app), kBagSlots);
}

int get_have_gear_num(const GameLib& app, GearKind gear, int item, CountedGear counted) {
    const KindData& kind = kind_data(gear);
    const int bag_count = bag_piece_count(app, kind);
    int count = 0;
    for (int i = 0; i < bag_count; ++i) count += gear_piece_at(app, gear, i).item == item;
    // Pieces worn by absent characters count here, unlike in the overload without an item.
    if (counted == CountedGear::in_bag_and_equipped)
        for_each_equipped(app, kind,
                          [&](int equipped_item, SavedValue) { count += equipped_item == item; });
    return count;
}

void gear_work_init(GameLib& app, GearKind gear) {
    // Ends at the party's last data id, so the data of the pieces in shops stays. Their entries
    // lie behind the bag and aren't cleared either.
    for (int data_id = 1; data_id <= kPartyGearDataCount; ++data_id)
        delete_gear_data(app, gear, data_id);
    for (int i = 0; i < kBagSlots; ++i) set(app, kind_data(gear).entries[i], kEmptyEntry);
}

void gear_work_err_chk(GameLib& app, GearKind gear) {
    // Bit n stands for data id n; bit 0 stays unused.
    DataIdSet used_ids;
    std::vector<OwnedPiece> pieces_without_data;
    for (const OwnedPiece& piece : owned_pieces(app, gear)) {
        const bool is_valid = piece.data_id >= 1 && piece.data_id <= kPartyGearDataCount;
        // The first piece with a valid data id claims it. Later pieces with the same id, and
        // pieces whose id is out of range, get new data below.
        if (is_valid && !used_ids[piece.data_id])
            used_ids.set(static_cast<std::size_t>(piece.data_id));
        else
            pieces_without_data.push_back(piece);
    }
    // The order of these steps matters. Missing data is created first, so that an id already
    // claimed by a piece isn't handed out as free. Deleting unused data then frees ids for the
    // last step. New ids are assigned at the end because `used_ids` doesn't contain them, and the
    // deletion would remove their data again.
    create_missing_gear_data(app, gear, used_ids);
    delete_unused_gear_data(app, gear, used_ids);
    for (const OwnedPiece& piece : pieces_without_data) assign_own_gear_data(app, gear, piece);
}

void set_stock_gear(GameLib& app, GearKind gear, int stock_slot, int item, int level) {
    if (stock_slot < 0 || stock_slot >= kStockSlots) return;
    const KindData& kind = kind_data(gear);
    // Each shop slot has a fixed data id above those of the party, so new stock replaces the old
    // data, and `gear_work_err_chk` never touches it.
    const int data_id = kPartyGearDataCount + 1 + stock_slot;
    const int open_slots = gear == GearKind::weapon ? 2 : 0;  // all slots of armour are locked
    init_gear_data(app, gear, data_id, std::array{level}, open_slots);
    set(app, kind.entries[kBagSlots + stock_slot], pack_entry(kind, item, data_id));
}

int base_gear_value(GearKind gear, int item) {
    if (!is_gear_of_kind(gear, item)) return 0;
    const auto& values = gear == GearKind::weapon ? GDAT::wep_str_tbl : GDAT::amr_def_tbl;
    return values[item - first_item_of(gear)];
}

int gear_value(const GameLib& app, GearKind gear, int item, int data_id, int extra_levels) {
    constexpr int kBonusStep = 30, kBonusMask = 0xFF;  // higher bits of the bonus don't count
    if (!is_gear_of_kind(gear, item)) return 0;
    // A piece without data has only its base value; `extra_levels` isn't added.
    if (data_id < 1) return base_gear_value(gear, item);
    const int level = get_gear_param(app, gear, data_id, gear_field::level) + extra_levels;
    const int bonus_steps = get_gear_param(app, gear, data_id, gear_field::bonus) & kBonusMask;
    // A base value of 40, level 12 and a bonus of 2 give 40 + 12 + 30 * 2 = 112.
    return base_gear_value(gear, item) + level + kBonusStep * bonus_steps;
}

int gear_value_at(const GameLib& app, GearKind gear, int position, int extra_levels) {
    const GearPiece piece = gear_piece_at(app, gear, position);
    return gear_value(app, gear, piece.item, piece.data_id, extra_levels);
}

int gear_next_exp(int value) {
    constexpr int kMaxExperience = 999;
    // Both divisions round down: a value of 41 gives 41 * (20 + 50) / 100 = 28. The maximum takes
    // effect from 400 on, where the formula gives 1000.
    return std::min(value * (value / 2 + 50) / 100, kMaxExperience);
}

int gear_next_exp(const GameLib& app, GearKind gear, int position) {
    // A piece at the highest level needs no more experience, which is reported as 0.
    if (gear_level(app, gear, position) >= GetSoubiLvMax()) return 0;
    return gear_next_exp(gear_value_at(app, gear, position));
}

// Sorts by item rank, then by filled slots, then by level, all ascending. Of two pieces of the
// same item, one with no filled slots and level 50 comes before one with a filled slot and level
// 20.
void sort_gear(const GameLib& app, GearKind gear, std::span<int> positions) {
    struct Entry {
        int rank, slots, level, position;
    };
    std::vector<Entry> entries;
    entries.reserve(positions.size());
    const std::array<int, 256> ranks = item_ranks(gear);
    for (const int position : positions) {
        const GearPiece piece = gear_piece_at(app, gear, position);
        // The mask keeps the index valid if there is no piece at the position.
        const auto index = static_cast<std::size_t>(piece.item - first_item_of(gear)) & 0xFF;
        entries.push_back({.rank = ranks[index],
                           .slots = filled_slot_count(app, gear, piece.data_id),
                           .level = get_gear_param(app, gear, piece.data_id, gear_field::level),
                           .position = position});
    }
    std::ranges::reverse(entries);  // equal pieces end up in reverse order
    std::ranges::stable_sort(entries, {},
                             [](const Entry& e) { return std::tuple(e.rank, e.slots, e.level); });
    std::ranges::transform(entries, positions.begin(), &Entry::position);
}

std::vector<int> sorted_bag_positions(const GameLib& app, GearKind gear) {
    std::vector<int> positions;
    // The size of the list doubles as the next position to look at, so the loop ends at the first
    // empty entry.
    while (std::ssize(positions) < kBagSlots &&
           gear_piece_at(app, gear, static_cast<int>(positions.size())).item >= 0) {
        positions.push_back(static_cast<int>(positions.size()));
    }
    // With equal pieces at 0, 1 and 2, the list becomes 2, 1, 0 here and 0, 1, 2 again after
    // sorting.
    std::ranges::reverse(positions);  // `sort_gear` puts equal pieces back into the bag's order
    sort_gear(app, gear, positions);
    return positions;
}

}  // namespace seirinki

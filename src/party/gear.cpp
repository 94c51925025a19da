#include "party/gear.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <string>
#include <tuple>
#include <vector>

#include "data/tables/equipment.h"
#include "data/tables/items.h"
#include "party/boosts.h"
#include "party/gear_slots.h"
#include "party/items.h"
#include "party/outfits.h"
#include "party/roster.h"
#include "party/waiting_gear.h"
#include "party/worn.h"
#include "runtime/log.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kEmpty = 0xFFFF;

/// The differences between weapons and armour.
struct Kind {
    int first_item, end_item;
    PlaceList entries;  ///< the bag, then the shops: record << 8 | item - first_item
    Cheat more_room;
    int wear_slot;
    std::array<int, 2> worn_from;  ///< position of character 0's piece in outfits 1 and 2
};

constexpr Kind kKinds[] = {
    {kFirstWeapon,
     kFirstArmour,
     place::list(place::weapon_bag.first, kBagPlaces + kStockPlaces),
     Cheat::weapon_bag,
     0,
     {194, 2645}},
    {kFirstArmour,
     kFirstAccessory,
     place::list(place::armour_bag.first, kBagPlaces + kStockPlaces),
     Cheat::armour_bag,
     1,
     {204, 210}},
};

const Kind& kind_of(Gear gear) { return kKinds[static_cast<int>(gear)]; }

int entry_of(const Kind& kind, int item, int record) {
    return record << 8 | (item - kind.first_item);
}

int bag_size(const GameLib& app, const Kind& kind) {
    int size = 0;
    while (size < kBagPlaces && get(app, kind.entries[size]) != kEmpty) ++size;
    return size;
}

/// Closes the gaps in the bag. The pieces keep their order.
void pack(GameLib& app, const Kind& kind) {
    int next = 0;
    for (int i = 0; i < kBagPlaces; ++i) {
        const int entry = get(app, kind.entries[i]);
        if (entry != kEmpty) set(app, kind.entries[next++], entry);
    }
    while (next < kBagPlaces) set(app, kind.entries[next++], kEmpty);
}

/// Calls `visit` for every piece that a character wears. The arguments are the item and the place
/// where its record number is stored.
template <class Visit>
void visit_worn(const GameLib& app, const Kind& kind, Visit visit) {
    for (int c = 0; c < kCharacters; ++c) {
        const int item = get(app, GetSoubiIdxHensu(c, kind.wear_slot));
        const Place record = GetSoubiParamHensu(c, kind.wear_slot);
        if (item != -1 && get(app, record) > 0) visit(item, record);
    }
}

int absent_characters(const GameLib& app) {
    int count = 0;
    for (int c = 0; c < kCharacters; ++c) count += hen_tairetu_idx_get(app, c) < 0;
    return count;
}

/// A piece and the place where its record number is stored.
struct Owned {
    int item, record;
    Place worn;         ///< only for pieces that a character wears
    int position = -1;  ///< only for pieces in the bag
};

std::vector<Owned> everything_owned(const GameLib& app, Gear gear) {
    std::vector<Owned> pieces;
    visit_worn(app, kind_of(gear), [&](int item, Place number) {
        if (is_gear(gear, item)) pieces.push_back({item, get(app, number), number});
    });
    for (int i = 0; i < kBagPlaces; ++i) {
        const Piece piece = piece_at(app, gear, i);
        if (piece.item >= 0) pieces.push_back({piece.item, piece.record, {}, i});
    }
    return pieces;
}

using Records = std::bitset<kOwnRecords + 1>;

void free_all_but(GameLib& app, Gear gear, const Records& used) {
    for (int record = 1; record <= kOwnRecords; ++record) {
        const bool is_free = is_free_record(app, gear, record);
        if (used[record]) {
            if (is_free) begin_record(app, gear, record);
        } else if (!is_free) {
            free_record(app, gear, record);
            if (gear == Gear::weapon) rt::log("param_err idx=" + std::to_string(record - 1));
        }
    }
}

/// Gives a piece a new record, copied from its old one. Used when the old record doesn't exist or
/// also belongs to another piece.
void give_own_record(GameLib& app, Gear gear, const Owned& piece) {
    const int record = new_gear_record(app, gear);
    if (record == 0) return;
    copy_record(app, gear, piece.record, record);
    if (piece.position < 0)
        set(app, piece.worn, record);
    else
        set(app, kind_of(gear).entries[piece.position],
            entry_of(kind_of(gear), piece.item, record));
}

}  // namespace

int first_item_of(Gear gear) { return kind_of(gear).first_item; }

bool is_gear(Gear gear, int item) {
    const Kind& kind = kind_of(gear);
    return item >= kind.first_item && item < kind.end_item;
}

Piece piece_at(const GameLib& app, Gear gear, int position) {
    const Kind& kind = kind_of(gear);
    if (position < 0) return {};
    if (position < kWornFrom) {
        const int entry = get(app, kind.entries[position]);
        if (entry == kEmpty) return {};
        return {kind.first_item + (entry & 0xFF), entry >> 8};
    }
    const int style = position < kind.worn_from[0] ? 0 : position < kind.worn_from[1] ? 1 : 2;
    const int character = position - (style == 0 ? kWornFrom : kind.worn_from[style - 1]);
    return {get(app, GetSoubiIdxHensu(character, kind.wear_slot, style)),
            get(app, GetSoubiParamHensu(character, kind.wear_slot, style)), character, style};
}

int worn_position(const GameLib& app, Gear gear, CharacterNo character, int style) {
    const Kind& kind = kind_of(gear);
    if (get(app, GetSoubiIdxHensu(character, kind.wear_slot, style)) == -1) return -1;
    const bool other = style == 1 || style == 2;
    return character + (other ? kind.worn_from[style - 1] : kWornFrom);
}

int gear_level(const GameLib& app, Gear gear, int position) {
    return std::max(
        0, get_gear_param(app, gear, piece_at(app, gear, position).record, gear_part::level));
}

int add_new_gear(GameLib& app, Gear gear, int item, std::span<const int> values, WhenFull full) {
    gear_work_err_chk(app, gear);
    const bool room = get_have_gear_num(app, gear) < get_now_gear_max(app, gear);
    if (!is_gear(gear, item) || (!room && full == WhenFull::refuses)) return -1;
    const int record = find_free_record(app, gear);
    const int position = record == 0 ? -1 : put_gear_back(app, gear, item, record);
    if (position >= 0) {
        begin_record(app, gear, record, values);
    } else if (full == WhenFull::lets_wait) {
        let_gear_wait(app, item, values.empty() ? 0 : values[0]);
    }
    return position;
}

int put_gear_back(GameLib& app, Gear gear, int item, int record) {
    const Kind& kind = kind_of(gear);
    const int position = bag_size(app, kind);
    if (position == kBagPlaces) return -1;
    set(app, kind.entries[position], entry_of(kind, item, record));
    return position;
}

void take_gear_out(GameLib& app, Gear gear, int position) {
    if (position < 0 || position >= kBagPlaces) return;
    const Kind& kind = kind_of(gear);
    set(app, kind.entries[position], kEmpty);
    pack(app, kind);
}

void discard_gear(GameLib& app, Gear gear, std::span<const int> positions) {
    const Kind& kind = kind_of(gear);
    for (const int position : positions) {
        if (position < 0 || position >= kBagPlaces) continue;
        const int record = piece_at(app, gear, position).record;
        forget_piece(app, gear, record);
        free_record(app, gear, record);
        set(app, kind.entries[position], kEmpty);
    }
    pack(app, kind);
    take_waiting_gear(app, gear);
}

int find_in_bag(const GameLib& app, Gear gear, int record) {
    for (int i = 0; i < kBagPlaces; ++i) {
        const Piece piece = piece_at(app, gear, i);
        if (piece.item >= 0 && piece.record == record) return i;
    }
    return -1;
}

int new_gear_record(GameLib& app, Gear gear) {
    const int record = find_free_record(app, gear);
    if (record > 0) begin_record(app, gear, record);
    return record;
}

int get_have_gear_num(const GameLib& app, Gear gear) {
    const Kind& kind = kind_of(gear);
    int count = bag_size(app, kind) - absent_characters(app);
    visit_worn(app, kind, [&](int, Place) { ++count; });
    return count;
}

int get_now_gear_max(const GameLib& app, Gear gear) {
    const int room = 100 + CheatValueGet(app, kind_of(gear).more_room) - absent_characters(app);
    return std::min(room, kBagPlaces);
}

int get_have_gear_num(const GameLib& app, Gear gear, int item, bool with_worn) {
    const Kind& kind = kind_of(gear);
    int count = 0;
    for (int i = bag_size(app, kind) - 1; i >= 0; --i) count += piece_at(app, gear, i).item == item;
    if (with_worn) visit_worn(app, kind, [&](int worn, Place) { count += worn == item; });
    return count;
}

void gear_work_init(GameLib& app, Gear gear) {
    for (int record = 1; record <= kOwnRecords; ++record) free_record(app, gear, record);
    for (int i = 0; i < kBagPlaces; ++i) set(app, kind_of(gear).entries[i], kEmpty);
}

void gear_work_err_chk(GameLib& app, Gear gear) {
    Records used;
    std::vector<Owned> homeless;
    for (const Owned& piece : everything_owned(app, gear)) {
        const bool exists = piece.record >= 1 && piece.record <= kOwnRecords;
        if (exists && !used[piece.record])
            used.set(static_cast<std::size_t>(piece.record));
        else
            homeless.push_back(piece);
    }
    free_all_but(app, gear, used);
    for (const Owned& piece : homeless) give_own_record(app, gear, piece);
}

void set_stock_gear(GameLib& app, Gear gear, int stock, int item, int level) {
    if (stock < 0 || stock >= kStockPlaces) return;
    const Kind& kind = kind_of(gear);
    const int record = kOwnRecords + 1 + stock;
    begin_record(app, gear, record, std::array{level}, gear == Gear::weapon ? 2 : 0);
    set(app, kind.entries[kBagPlaces + stock], entry_of(kind, item, record));
}

int base_value(Gear gear, int item) {
    if (!is_gear(gear, item)) return 0;
    const auto& values = gear == Gear::weapon ? GDAT::wep_str_tbl : GDAT::amr_def_tbl;
    return values[item - first_item_of(gear)];
}

int gear_value(const GameLib& app, Gear gear, int item, int record, int more_levels) {
    constexpr int kBonusStep = 30;
    if (!is_gear(gear, item)) return 0;
    if (record < 1) return base_value(gear, item);
    return base_value(gear, item) + more_levels +
           get_gear_param(app, gear, record, gear_part::level) +
           kBonusStep * (get_gear_param(app, gear, record, gear_part::bonus) & 0xFF);
}

int gear_value_at(const GameLib& app, Gear gear, int position, int more_levels) {
    const Piece piece = piece_at(app, gear, position);
    return gear_value(app, gear, piece.item, piece.record, more_levels);
}

int gear_next_exp(int value) {
    const int needed = value * (value / 2 + 50);
    return needed < 100'000 ? needed / 100 : 999;
}

int gear_next_exp(const GameLib& app, Gear gear, int position) {
    if (gear_level(app, gear, position) >= GetSoubiLvMax()) return 0;
    return gear_next_exp(gear_value_at(app, gear, position));
}

void sort_gear(const GameLib& app, Gear gear, std::span<int> positions) {
    struct Entry {
        int rank, slots, level, position;
    };
    std::vector<Entry> entries;
    entries.reserve(positions.size());
    std::array<int, 256> rank{};  // armour is sorted by item id, weapons by a table
    for (std::size_t i = 0; i < rank.size(); ++i) rank[i] = static_cast<int>(i);
    for (int i = 0; gear == Gear::weapon && i < GDAT::wep_narabi_tbl.size(); ++i)
        rank[GDAT::wep_narabi_tbl[i] - first_item_of(gear)] = i;

    for (const int position : positions) {
        const Piece piece = piece_at(app, gear, position);
        entries.push_back({rank[static_cast<std::size_t>(piece.item - first_item_of(gear)) & 0xFF],
                           filled_slots(app, gear, piece.record),
                           get_gear_param(app, gear, piece.record, gear_part::level), position});
    }
    std::ranges::reverse(entries);  // equal pieces end up in reverse order
    std::ranges::stable_sort(entries, {},
                             [](const Entry& e) { return std::tuple(e.rank, e.slots, e.level); });
    std::ranges::transform(entries, positions.begin(), &Entry::position);
}

std::vector<int> sorted_bag(const GameLib& app, Gear gear) {
    std::vector<int> positions;
    while (std::ssize(positions) < kBagPlaces &&
           piece_at(app, gear, static_cast<int>(positions.size())).item >= 0) {
        positions.push_back(static_cast<int>(positions.size()));
    }
    std::ranges::reverse(positions);
    sort_gear(app, gear, positions);
    return positions;
}

}  // namespace seirinki

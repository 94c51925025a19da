#include "party/gear.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <string>
#include <tuple>

#include "data/tables/crafting.h"
#include "data/tables/equipment.h"
#include "data/tables/items.h"
#include "party/boosts.h"
#include "party/roster.h"
#include "party/worn.h"
#include "runtime/log.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kOwnRecords = 150, kRecords = 186, kWords = 12, kCharacters = 6;
constexpr int kEmpty = 0xFFFF, kFree = -1;
constexpr int kSlots = 6, kSlotOpen = 0, kSlotLocked = 17;

/// What differs between the two kinds.
struct Kind {
    int first_item, items;
    PlaceList entries;  ///< record << 8 | item - first_item; bag and stock together
    Cheat more_room;
    int wear_slot;
    std::array<int, 2> worn_from;  ///< first position of outfits 1 and 2
};

constexpr Kind kKinds[] = {
    {66,
     131,
     place::list(place::weapon_bag.first, kBagPlaces + kStockPlaces),
     Cheat::weapon_bag,
     0,
     {194, 2645}},
    {197,
     59,
     place::list(place::armour_bag.first, kBagPlaces + kStockPlaces),
     Cheat::armour_bag,
     1,
     {204, 210}},
};

const Kind& kind_of(Gear gear) { return kKinds[static_cast<int>(gear)]; }

/// A word of a record. The last armour records lie apart.
Place word(Gear gear, int record, int number) {
    if (gear == Gear::weapon) return place::weapon_records(record - 1, number);
    const int apart = record - 1 - place::armour_records.rows;
    return apart < 0 ? place::armour_records(record - 1, number)
                     : place::armour_stock_records(apart, number);
}

int entry_of(const Kind& kind, int item, int record) {
    return record << 8 | (item - kind.first_item);
}

int bag_size(const GameLib& app, const Kind& kind) {
    int size = 0;
    while (size < kBagPlaces && get(app, kind.entries[size]) != kEmpty) ++size;
    return size;
}

/// Closes the gaps in the bag; the pieces keep their order.
void pack(GameLib& app, const Kind& kind) {
    int next = 0;
    for (int i = 0; i < kBagPlaces; ++i) {
        const int entry = get(app, kind.entries[i]);
        if (entry != kEmpty) set(app, kind.entries[next++], entry);
    }
    while (next < kBagPlaces) set(app, kind.entries[next++], kEmpty);
}

int free_record(const GameLib& app, Gear gear) {
    for (int record = 1; record <= kOwnRecords; ++record)
        if (get(app, word(gear, record, 0)) == kFree) return record;
    return 0;
}

void clear_record(GameLib& app, Gear gear, int record) {
    if (record < 1 || record > kOwnRecords) return;
    set(app, word(gear, record, 0), kFree);
    for (int i = 1; i < kWords; ++i) set(app, word(gear, record, i), 0);
}

/// A piece without experience: two open slots, the rest locked. `values` are its level, then kind
/// and value of each slot.
void begin_record(GameLib& app, Gear gear, int record, std::span<const int> values,
                  int open_slots = 2) {
    for (int i = 0; i < kWords; ++i) set(app, word(gear, record, i), 0);
    const auto value = [&](std::size_t i) { return i < values.size() ? values[i] : 0; };
    set_gear_param(app, gear, record, gear_part::level, value(0));
    for (int slot = 0; slot < kSlots; ++slot) {
        const auto at = static_cast<std::size_t>(1 + 2 * slot);
        const int empty = slot < open_slots ? kSlotOpen : kSlotLocked;
        set_gear_param(app, gear, record, gear_part::slot_kind + slot,
                       at < values.size() ? values[at] : empty);
        set_gear_param(app, gear, record, gear_part::slot_value + slot, value(at + 1));
    }
    set_gear_param(app, gear, record, gear_part::bonus, value(13) & 0xFFF);
}

int absent_characters(const GameLib& app) {
    int count = 0;
    for (int c = 0; c < kCharacters; ++c) count += hen_tairetu_idx_get(app, c) < 0;
    return count;
}

/// A part of a record: which word, from which bit, how many bits.
struct Field {
    int word, shift, bits;
    bool is_signed;
};

Field field_of(int part) {
    switch (part) {
        case gear_part::experience:
            return {0, 0, 16, true};
        case gear_part::level:
            return {1, 0, 12, false};
        case gear_part::bonus:
            return {11, 0, 16, true};
        case gear_part::lock:
            return {1, 12, 4, false};
        case 2:
        case 3:
        case 4:
            return {part, 0, 16, true};
        case 5:
        case 6:
        case 7:
            return {part, 8, 8, true};
        case 11:
        case 12:
        case 13:
            return {part - 6, 0, 8, true};
        default:
            break;
    }
    const int slot = part - gear_part::slot_kind;
    if (slot >= 0 && slot < kSlots) return {8 + slot / 2, slot % 2 == 0 ? 8 : 0, 8, false};
    return {};
}

}  // namespace

int first_item_of(Gear gear) { return kind_of(gear).first_item; }

bool is_gear(Gear gear, int item) {
    const Kind& kind = kind_of(gear);
    return item >= kind.first_item && item < kind.first_item + kind.items;
}

int get_gear_param(const GameLib& app, Gear gear, int record, int part) {
    if (record < 1 || record > kRecords || part < 0 || part > gear_part::lock) return -1;
    const Field field = field_of(part);
    const int value =
        get(app, word(gear, record, field.word)) >> field.shift & ((1 << field.bits) - 1);
    const bool negative = field.is_signed && value >> (field.bits - 1) & 1;
    return negative ? value - (1 << field.bits) : value;
}

void set_gear_param(GameLib& app, Gear gear, int record, int part, int value) {
    const Field field = field_of(part);
    if (record < 1 || record > kRecords || field.bits == 0) return;
    const Place at = word(gear, record, field.word);
    const int mask = ((1 << field.bits) - 1) << field.shift;
    set(app, at, (get(app, at) & ~mask) | (value << field.shift & mask));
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
    const int character =
        position - (style == 0 ? kWornFrom : kind.worn_from[static_cast<std::size_t>(style - 1)]);
    return {get(app, GetSoubiIdxHensu(character, kind.wear_slot, style)),
            get(app, GetSoubiParamHensu(character, kind.wear_slot, style)), character, style};
}

int add_new_gear(GameLib& app, Gear gear, int item, std::span<const int> values) {
    gear_work_err_chk(app, gear);
    if (!is_gear(gear, item) || get_have_gear_num(app, gear) >= get_now_gear_max(app, gear))
        return -1;
    const int record = free_record(app, gear);
    if (record == 0) return -1;
    const int position = put_gear_back(app, gear, item, record);
    if (position >= 0) begin_record(app, gear, record, values);
    return position;
}

int put_gear_back(GameLib& app, Gear gear, int item, int record) {
    const Kind& kind = kind_of(gear);
    const int position = bag_size(app, kind);
    if (position == kBagPlaces) return -1;
    set(app, kind.entries[position], entry_of(kind, item, record));
    return position;
}

void take_gear_out(GameLib& app, Gear gear, int position, bool free_record) {
    const Kind& kind = kind_of(gear);
    const Piece piece = piece_at(app, gear, position);
    if (piece.item < 0 || position >= kBagPlaces) return;
    if (free_record) clear_record(app, gear, piece.record);
    set(app, kind.entries[position], kEmpty);
    pack(app, kind);
}

void discard_gear(GameLib& app, Gear gear, std::span<const int> positions) {
    const Kind& kind = kind_of(gear);
    for (const int position : positions) {
        if (position < 0 || position >= kBagPlaces) continue;
        clear_record(app, gear, piece_at(app, gear, position).record);
        set(app, kind.entries[position], kEmpty);
    }
    pack(app, kind);
}

int find_in_bag(const GameLib& app, Gear gear, int record) {
    for (int i = 0; i < kBagPlaces; ++i) {
        const Piece piece = piece_at(app, gear, i);
        if (piece.item >= 0 && piece.record == record) return i;
    }
    return -1;
}

int new_gear_record(GameLib& app, Gear gear) {
    const int record = free_record(app, gear);
    if (record > 0) begin_record(app, gear, record, {});
    return record;
}

int get_have_gear_num(const GameLib& app, Gear gear) {
    const Kind& kind = kind_of(gear);
    int count = bag_size(app, kind) - absent_characters(app);
    for (int c = 0; c < kCharacters; ++c) {
        for (int style = 0; style < kStyles; ++style) {
            count += get(app, GetSoubiIdxHensu(c, kind.wear_slot, style)) != -1 &&
                     get(app, GetSoubiParamHensu(c, kind.wear_slot, style)) > 0;
        }
    }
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
    for (int c = 0; with_worn && c < kCharacters; ++c) {
        for (int style = 0; style < kStyles; ++style) {
            count += get(app, GetSoubiIdxHensu(c, kind.wear_slot, style)) == item &&
                     get(app, GetSoubiParamHensu(c, kind.wear_slot, style)) > 0;
        }
    }
    return count;
}

void gear_work_init(GameLib& app, Gear gear) {
    for (int record = 1; record <= kOwnRecords; ++record) clear_record(app, gear, record);
    for (int i = 0; i < kBagPlaces; ++i) set(app, kind_of(gear).entries[i], kEmpty);
}

void gear_work_err_chk(GameLib& app, Gear gear) {
    const Kind& kind = kind_of(gear);
    std::bitset<kOwnRecords + 1> used;
    used.set(0);

    // Where pieces keep the number of their record, when it is wrong or somebody else's.
    struct Homeless {
        Place number;  ///< of a worn piece
        int position;  ///< or of one in the bag
        int item, record;
    };
    std::array<Homeless, kBagPlaces + kCharacters * kStyles> homeless;
    std::size_t count = 0;
    const auto claim = [&](const Homeless& piece) {
        const bool own =
            piece.record <= kOwnRecords && !used[static_cast<std::size_t>(piece.record)];
        if (own)
            used.set(static_cast<std::size_t>(piece.record));
        else
            homeless[count++] = piece;
    };
    for (int c = 0; c < kCharacters; ++c) {
        for (int style = 0; style < kStyles; ++style) {
            const int item = get(app, GetSoubiIdxHensu(c, kind.wear_slot, style));
            const Place number = GetSoubiParamHensu(c, kind.wear_slot, style);
            if (is_gear(gear, item) && get(app, number) > 0)
                claim({number, -1, item, get(app, number)});
        }
    }
    for (int i = 0; i < kBagPlaces; ++i) {
        const Piece piece = piece_at(app, gear, i);
        if (piece.item >= 0) claim({{}, i, piece.item, piece.record});
    }

    for (int record = 1; record <= kOwnRecords; ++record) {
        if (used[static_cast<std::size_t>(record)] || get(app, word(gear, record, 0)) == kFree)
            continue;
        clear_record(app, gear, record);
        rt::log("param_err idx=" + std::to_string(record - 1));
    }
    for (std::size_t i = 0; i < count; ++i) {
        const Homeless& piece = homeless[i];
        const int record = new_gear_record(app, gear);
        if (record == 0) return;
        // A piece that shared a record keeps what it was worth.
        for (int k = 0; k < kWords && piece.record > 0 && piece.record <= kOwnRecords; ++k)
            set(app, word(gear, record, k), get(app, word(gear, piece.record, k)));
        if (piece.position < 0)
            set(app, piece.number, record);
        else
            set(app, kind.entries[piece.position], entry_of(kind, piece.item, record));
    }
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

int gear_next_exp(int value) {
    const int needed = value * (value / 2 + 50);
    return needed < 100'000 ? needed / 100 : 999;
}

int slot_value_max(int kind) {
    if (kind <= kSlotOpen || kind >= kSlotLocked) return 0;
    return GDAT::slot_param_min_max_tbl[kind - 1].highest;
}

int filled_slots(const GameLib& app, Gear gear, int record) {
    int count = 0;
    for (int slot = 0; slot < 2; ++slot) {
        const int kind = get_gear_param(app, gear, record, gear_part::slot_kind + slot);
        count += kind > kSlotOpen && kind != kSlotLocked;
    }
    return count;
}

void sort_gear(const GameLib& app, Gear gear, std::span<int> positions) {
    struct Entry {
        int rank, slots, level, position;
    };
    std::vector<Entry> entries;
    entries.reserve(positions.size());
    std::array<int, 256> rank{};  // armour goes by its number, weapons have an order of their own
    for (std::size_t i = 0; i < rank.size(); ++i) rank[i] = static_cast<int>(i);
    for (int i = 0; gear == Gear::weapon && i < GDAT::wep_narabi_tbl.size(); ++i)
        rank[static_cast<std::size_t>(GDAT::wep_narabi_tbl[i] - first_item_of(gear))] = i;

    for (const int position : positions) {
        const Piece piece = piece_at(app, gear, position);
        entries.push_back({rank[static_cast<std::size_t>(piece.item - first_item_of(gear)) & 0xFF],
                           filled_slots(app, gear, piece.record),
                           get_gear_param(app, gear, piece.record, gear_part::level), position});
    }
    std::ranges::reverse(entries);  // among equals the last one comes first
    std::ranges::stable_sort(entries, {},
                             [](const Entry& e) { return std::tuple(e.rank, e.slots, e.level); });
    std::ranges::transform(entries, positions.begin(), &Entry::position);
}

}  // namespace seirinki

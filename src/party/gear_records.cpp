#include "party/gear_records.h"

#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kWords = 12, kFree = -1;

/// Returns where a word of a record is stored. The last armour records are stored in a separate
/// area.
Place word(Gear gear, int record, int number) {
    if (gear == Gear::weapon) return place::weapon_records(record - 1, number);
    const int apart = record - 1 - place::armour_records.rows;
    return apart < 0 ? place::armour_records(record - 1, number)
                     : place::armour_stock_records(apart, number);
}

bool is_own(int record) { return record >= 1 && record <= kOwnRecords; }

/// The location of a part within a record: the word, the lowest bit and the number of bits.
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
    if (slot >= 0 && slot < kGearSlots) return {8 + slot / 2, slot % 2 == 0 ? 8 : 0, 8, false};
    return {};
}

}  // namespace

int get_gear_param(const GameLib& app, Gear gear, int record, int part) {
    if (record < 1 || record > kOwnRecords + kStockRecords || part < 0 || part > gear_part::lock)
        return -1;
    const Field field = field_of(part);
    const int value =
        get(app, word(gear, record, field.word)) >> field.shift & ((1 << field.bits) - 1);
    const bool negative = field.is_signed && value >> (field.bits - 1) & 1;
    return negative ? value - (1 << field.bits) : value;
}

void set_gear_param(GameLib& app, Gear gear, int record, int part, int value) {
    const Field field = field_of(part);
    if (record < 1 || field.bits == 0) return;
    const Place at = word(gear, record, field.word);
    const int mask = ((1 << field.bits) - 1) << field.shift;
    set(app, at, (get(app, at) & ~mask) | (value << field.shift & mask));
}

bool is_free_record(const GameLib& app, Gear gear, int record) {
    return get(app, word(gear, record, 0)) == kFree;
}

int find_free_record(const GameLib& app, Gear gear) {
    for (int record = 1; record <= kOwnRecords; ++record)
        if (is_free_record(app, gear, record)) return record;
    return 0;
}

void free_record(GameLib& app, Gear gear, int record) {
    if (!is_own(record)) return;
    set(app, word(gear, record, 0), kFree);
    for (int i = 1; i < kWords; ++i) set(app, word(gear, record, i), 0);
}

void begin_record(GameLib& app, Gear gear, int record, std::span<const int> values,
                  int open_slots) {
    for (int i = 0; i < kWords; ++i) set(app, word(gear, record, i), 0);
    const auto value = [&](std::size_t i) { return i < values.size() ? values[i] : 0; };
    set_gear_param(app, gear, record, gear_part::level, value(0));
    for (int slot = 0; slot < kGearSlots; ++slot) {
        const auto at = static_cast<std::size_t>(1 + 2 * slot);
        const int empty = slot < open_slots ? gear_part::slot_open : gear_part::slot_locked;
        set_gear_param(app, gear, record, gear_part::slot_kind + slot,
                       at < values.size() ? values[at] : empty);
        set_gear_param(app, gear, record, gear_part::slot_value + slot, value(at + 1));
    }
    set_gear_param(app, gear, record, gear_part::bonus, value(13) & 0xFFF);
}

void copy_record(GameLib& app, Gear gear, int from, int to) {
    if (!is_own(from)) return;
    for (int i = 0; i < kWords; ++i) set(app, word(gear, to, i), get(app, word(gear, from, i)));
}

}  // namespace seirinki

#include "party/gear_records.h"

#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kRecordWords = 12, kFreeMarker = -1;

/// Returns where a word of a record is stored. The last armour records are stored in a separate
/// area.
SavedValue record_word(GearKind gear, int record, int index) {
    if (gear == GearKind::weapon) return saved::weapon_records(record - 1, index);
    const int overflow_row = record - 1 - saved::armour_records.rows;
    return overflow_row < 0 ? saved::armour_records(record - 1, index)
                            : saved::armour_stock_records(overflow_row, index);
}

bool is_party_record(int record) { return record >= 1 && record <= kPartyRecords; }

/// The location of a part within a record: the word, the lowest bit and the number of bits.
struct BitRange {
    int word, shift, bits;
    bool is_signed;
};

BitRange bit_range(int field) {
    switch (field) {
        case gear_field::experience:
            return {0, 0, 16, true};
        case gear_field::level:
            return {1, 0, 12, false};
        case gear_field::bonus:
            return {11, 0, 16, true};
        case gear_field::lock:
            return {1, 12, 4, false};
        case 2:
        case 3:
        case 4:
            return {field, 0, 16, true};
        case 5:
        case 6:
        case 7:
            return {field, 8, 8, true};
        case 11:
        case 12:
        case 13:
            return {field - 6, 0, 8, true};
        default:
            break;
    }
    const int slot = field - gear_field::slot_kind;
    if (slot >= 0 && slot < kEnhancementSlots)
        return {8 + slot / 2, slot % 2 == 0 ? 8 : 0, 8, false};
    return {};
}

}  // namespace

int get_gear_param(const GameLib& app, GearKind gear, int record, int field) {
    if (record < 1 || record > kPartyRecords + kStockRecords || field < 0 ||
        field > gear_field::lock)
        return -1;
    const BitRange range = bit_range(field);
    const int value =
        get(app, record_word(gear, record, range.word)) >> range.shift & ((1 << range.bits) - 1);
    const bool negative = range.is_signed && value >> (range.bits - 1) & 1;
    return negative ? value - (1 << range.bits) : value;
}

void set_gear_param(GameLib& app, GearKind gear, int record, int field, int value) {
    const BitRange range = bit_range(field);
    if (record < 1 || range.bits == 0) return;
    const SavedValue saved = record_word(gear, record, range.word);
    const int mask = ((1 << range.bits) - 1) << range.shift;
    set(app, saved, (get(app, saved) & ~mask) | (value << range.shift & mask));
}

bool is_free_record(const GameLib& app, GearKind gear, int record) {
    return get(app, record_word(gear, record, 0)) == kFreeMarker;
}

int find_free_record(const GameLib& app, GearKind gear) {
    for (int record = 1; record <= kPartyRecords; ++record)
        if (is_free_record(app, gear, record)) return record;
    return 0;
}

void free_record(GameLib& app, GearKind gear, int record) {
    if (!is_party_record(record)) return;
    set(app, record_word(gear, record, 0), kFreeMarker);
    for (int i = 1; i < kRecordWords; ++i) set(app, record_word(gear, record, i), 0);
}

void init_record(GameLib& app, GearKind gear, int record, std::span<const int> values,
                 int open_slots) {
    for (int i = 0; i < kRecordWords; ++i) set(app, record_word(gear, record, i), 0);
    const auto value = [&](std::size_t i) { return i < values.size() ? values[i] : 0; };
    set_gear_param(app, gear, record, gear_field::level, value(0));
    for (int slot = 0; slot < kEnhancementSlots; ++slot) {
        const auto index = static_cast<std::size_t>(1 + 2 * slot);
        const int empty = slot < open_slots ? gear_field::slot_open : gear_field::slot_locked;
        set_gear_param(app, gear, record, gear_field::slot_kind + slot,
                       index < values.size() ? values[index] : empty);
        set_gear_param(app, gear, record, gear_field::slot_value + slot, value(index + 1));
    }
    set_gear_param(app, gear, record, gear_field::bonus, value(13) & 0xFFF);
}

void copy_record(GameLib& app, GearKind gear, int from, int to) {
    if (!is_party_record(from)) return;
    for (int i = 0; i < kRecordWords; ++i)
        set(app, record_word(gear, to, i), get(app, record_word(gear, from, i)));
}

}  // namespace seirinki

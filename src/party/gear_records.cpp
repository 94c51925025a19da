#include "party/gear_records.h"

#include <iterator>

#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kGearDataWords = 12, kFreeMarker = -1;

/// Returns where a word of gear data is stored. The last rows for armour are stored in a separate
/// area.
SavedValue gear_data_word(GearKind gear, int data_id, int index) {
    if (gear == GearKind::weapon) return saved::weapon_data(data_id - 1, index);
    const int overflow_row = data_id - 1 - saved::armour_data.rows;
    return overflow_row < 0 ? saved::armour_data(data_id - 1, index)
                            : saved::armour_stock_data(overflow_row, index);
}

bool is_party_data_id(int data_id) { return data_id >= 1 && data_id <= kPartyGearDataCount; }

/// The location of a field within gear data: the word, the lowest bit and the number of bits.
struct BitRange {
    int word = 0, shift = 0, bits = 0;
    bool is_signed = false;
};

/// Indexed by field. A range of 0 bits means that there is no such field.
constexpr BitRange kBitRanges[] = {
    {0, 0, 16, true},   // experience
    {1, 0, 12},         // level
    {2, 0, 16, true},   // slot_value of slot 0
    {3, 0, 16, true},   // slot_value of slot 1
    {4, 0, 16, true},   // slot_value of slot 2
    {5, 8, 8, true},    // slot_value of slot 3
    {6, 8, 8, true},    // slot_value of slot 4
    {7, 8, 8, true},    // slot_value of slot 5
    {},                 //
    {},                 //
    {},                 //
    {5, 0, 8, true},    // not used
    {6, 0, 8, true},    // not used
    {7, 0, 8, true},    // not used
    {8, 8, 8},          // slot_kind of slot 0
    {8, 0, 8},          // slot_kind of slot 1
    {9, 8, 8},          // slot_kind of slot 2
    {9, 0, 8},          // slot_kind of slot 3
    {10, 8, 8},         // slot_kind of slot 4
    {10, 0, 8},         // slot_kind of slot 5
    {11, 0, 16, true},  // bonus
    {1, 12, 4},         // favourite_mark
};

BitRange bit_range(int field) {
    return field >= 0 && field < std::ssize(kBitRanges) ? kBitRanges[field] : BitRange{};
}

}  // namespace

int get_gear_param(const GameLib& app, GearKind gear, int data_id, int field) {
    if (data_id < 1 || data_id > kPartyGearDataCount + kStockGearDataCount || field < 0 ||
        field > gear_field::favourite_mark)
        return -1;
    const BitRange range = bit_range(field);
    const int value = get(app, gear_data_word(gear, data_id, range.word)) >> range.shift &
                      ((1 << range.bits) - 1);
    const bool negative = range.is_signed && value >> (range.bits - 1) & 1;
    return negative ? value - (1 << range.bits) : value;
}

void set_gear_param(GameLib& app, GearKind gear, int data_id, int field, int value) {
    const BitRange range = bit_range(field);
    if (data_id < 1 || range.bits == 0) return;
    const SavedValue saved = gear_data_word(gear, data_id, range.word);
    const int mask = ((1 << range.bits) - 1) << range.shift;
    set(app, saved, (get(app, saved) & ~mask) | (value << range.shift & mask));
}

bool is_data_id_free(const GameLib& app, GearKind gear, int data_id) {
    return get(app, gear_data_word(gear, data_id, 0)) == kFreeMarker;
}

int find_free_data_id(const GameLib& app, GearKind gear) {
    for (int data_id = 1; data_id <= kPartyGearDataCount; ++data_id)
        if (is_data_id_free(app, gear, data_id)) return data_id;
    return 0;
}

void delete_gear_data(GameLib& app, GearKind gear, int data_id) {
    if (!is_party_data_id(data_id)) return;
    set(app, gear_data_word(gear, data_id, 0), kFreeMarker);
    for (int i = 1; i < kGearDataWords; ++i) set(app, gear_data_word(gear, data_id, i), 0);
}

void init_gear_data(GameLib& app, GearKind gear, int data_id, std::span<const int> values,
                    int open_slots) {
    for (int i = 0; i < kGearDataWords; ++i) set(app, gear_data_word(gear, data_id, i), 0);
    // Order of `values`: the level, the kind and value of each slot, the bonus.
    const auto value = [&](std::size_t i) { return i < values.size() ? values[i] : 0; };
    set_gear_param(app, gear, data_id, gear_field::level, value(0));
    for (int slot = 0; slot < kEnhancementSlots; ++slot) {
        const auto kind_index = static_cast<std::size_t>(1 + 2 * slot);
        const int empty = slot < open_slots ? gear_field::slot_open : gear_field::slot_locked;
        set_gear_param(app, gear, data_id, gear_field::slot_kind + slot,
                       kind_index < values.size() ? values[kind_index] : empty);
        set_gear_param(app, gear, data_id, gear_field::slot_value + slot, value(kind_index + 1));
    }
    constexpr std::size_t kBonusIndex = 1 + 2 * kEnhancementSlots;
    constexpr int kBonusMask = 0xFFF;  // the bonus of a new piece has 12 bits
    set_gear_param(app, gear, data_id, gear_field::bonus, value(kBonusIndex) & kBonusMask);
}

void copy_gear_data(GameLib& app, GearKind gear, int from, int to) {
    if (!is_party_data_id(from)) return;
    for (int i = 0; i < kGearDataWords; ++i)
        set(app, gear_data_word(gear, to, i), get(app, gear_data_word(gear, from, i)));
}

}  // namespace seirinki

#include "party/gear_records.h"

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
        case gear_field::favourite_mark:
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
    const auto value = [&](std::size_t i) { return i < values.size() ? values[i] : 0; };
    set_gear_param(app, gear, data_id, gear_field::level, value(0));
    for (int slot = 0; slot < kEnhancementSlots; ++slot) {
        const auto index = static_cast<std::size_t>(1 + 2 * slot);
        const int empty = slot < open_slots ? gear_field::slot_open : gear_field::slot_locked;
        set_gear_param(app, gear, data_id, gear_field::slot_kind + slot,
                       index < values.size() ? values[index] : empty);
        set_gear_param(app, gear, data_id, gear_field::slot_value + slot, value(index + 1));
    }
    set_gear_param(app, gear, data_id, gear_field::bonus, value(13) & 0xFFF);
}

void copy_gear_data(GameLib& app, GearKind gear, int from, int to) {
    if (!is_party_data_id(from)) return;
    for (int i = 0; i < kGearDataWords; ++i)
        set(app, gear_data_word(gear, to, i), get(app, gear_data_word(gear, from, i)));
}

}  // namespace seirinki

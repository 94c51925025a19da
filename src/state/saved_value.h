#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;
struct SavedGame;

/// The location of a value in the saved data, and its type. `state/save_layout.h` has a name for
/// each location. Use `get`, `set` and `add` to read and change the value.
struct SavedValue {
    enum class Type : std::uint8_t {
        none,
        i16,
        u16,
        i32,
        bit16,
        i8,
        u8,
        bit8,
        sys_i8,
        sys_u8,
        sys_i16,
        sys_u16,
        sys_i32,
        sys_bit
    };

    Type type = Type::none;
    std::int16_t index = -1;       ///< index of the first element
    std::int16_t high_index = -1;  ///< for `i32`: index of the element with the upper half
    std::int16_t bit = -1;         ///< for bits: number of the bit in the element, from 0
};

/// The location of a 48-bit or 64-bit value. It is stored in consecutive elements, the lowest part
/// first.
struct WideSavedValue {
    std::int16_t index = -1;
    std::int16_t elements = 0;
};

/// A list of locations with the same type, for example `get(app, saved::hp[character])`. An index
/// outside the list gives an empty location: reading it returns 0, and writing to it does nothing.
struct SavedList {
    SavedValue first;
    std::int16_t count = 0;
    std::int16_t step = 1;  ///< distance between two locations in elements; not used for bits

    constexpr SavedValue operator[](int i) const;
};

/// A table of locations with the same type, for example `get(app, saved::element_rank(element,
/// character))`.
struct SavedTable {
    SavedValue first;
    std::int16_t rows = 0, columns = 0;
    std::int16_t row_step = 0;  ///< distance between two rows in elements

    constexpr SavedValue operator()(int row, int column) const { return (*this)[row][column]; }
    constexpr SavedList operator[](int row) const;
};

int get(const GameLib& app, SavedValue variable);
std::int64_t get(const GameLib& app, WideSavedValue variable);
/// Like the functions above, but for a save that isn't being played. Values in the system record
/// read as 0.
int get(const SavedGame& game, SavedValue variable);
std::int64_t get(const SavedGame& game, WideSavedValue variable);

/// Stores `value`. If it doesn't fit, only its lowest bits are stored.
void set(GameLib& app, SavedValue variable, int value);
void set(GameLib& app, WideSavedValue variable, std::int64_t value);

/// Adds `value` to the stored value. If the sum doesn't fit, only its lowest bits are stored, so
/// callers have to check the limits.
void add(GameLib& app, SavedValue variable, int value);
void add(GameLib& app, WideSavedValue variable, std::int64_t value);

namespace saved {

constexpr SavedValue make(SavedValue::Type type, int index) {
    return {type, static_cast<std::int16_t>(index)};
}
constexpr SavedValue make_bit(SavedValue::Type type, int index, int bit) {
    return {.type = type,
            .index = static_cast<std::int16_t>(index),
            .bit = static_cast<std::int16_t>(bit)};
}

// Elements of `scr_hensu`, 16 bits each. Any index is allowed; reading outside the array returns 0.
constexpr SavedValue save16(int at) { return make(SavedValue::Type::i16, at); }
constexpr SavedValue save_u16(int at) { return make(SavedValue::Type::u16, at); }
constexpr SavedValue save32(int low, int high) {
    return {.type = SavedValue::Type::i32,
            .index = static_cast<std::int16_t>(low),
            .high_index = static_cast<std::int16_t>(high)};
}
constexpr SavedValue save32(int at) { return save32(at, at + 1); }
constexpr WideSavedValue save48(int at) { return {static_cast<std::int16_t>(at), 3}; }
constexpr WideSavedValue save64(int at) { return {static_cast<std::int16_t>(at), 4}; }
constexpr SavedValue save_flag(int at, int bit) {
    return make_bit(SavedValue::Type::bit16, at, bit);
}

// Elements of `scr_flg`, 8 bits each: signed and unsigned.
constexpr SavedValue save_byte(int at) { return make(SavedValue::Type::i8, at); }
constexpr SavedValue save_u8(int at) { return make(SavedValue::Type::u8, at); }

// Bytes of `sys_save`.
constexpr SavedValue sys_byte(int at) { return make(SavedValue::Type::sys_i8, at); }
constexpr SavedValue sys_u8(int at) { return make(SavedValue::Type::sys_u8, at); }
constexpr SavedValue sys16(int at) { return make(SavedValue::Type::sys_i16, at); }
constexpr SavedValue sys_u16(int at) { return make(SavedValue::Type::sys_u16, at); }
constexpr SavedValue sys32(int at) { return make(SavedValue::Type::sys_i32, at); }

constexpr bool is_bit(SavedValue::Type type) {
    return type == SavedValue::Type::bit16 || type == SavedValue::Type::bit8 ||
           type == SavedValue::Type::sys_bit;
}

/// Returns how many elements a value of this type takes up. Elements of `scr_hensu` have two bytes,
/// all others one byte.
constexpr int element_count(SavedValue::Type type) {
    switch (type) {
        case SavedValue::Type::none:
            return 0;
        case SavedValue::Type::i32:
        case SavedValue::Type::sys_i16:
        case SavedValue::Type::sys_u16:
            return 2;
        case SavedValue::Type::sys_i32:
            return 4;
        default:
            return 1;
    }
}

constexpr SavedList list(SavedValue first, int count) {
    return {first, static_cast<std::int16_t>(count),
            static_cast<std::int16_t>(element_count(first.type))};
}
/// Returns a list of 32-bit values whose upper halves are stored in a separate list.
constexpr SavedList list32(int low, int high, int count) {
    return {save32(low, high), static_cast<std::int16_t>(count), 1};
}
/// Returns a list of all bits in the `elements` elements that start at `at`. Bits are counted from
/// 0.
constexpr SavedList bits16(int at, int elements) {
    return {save_flag(at, 0), static_cast<std::int16_t>(elements * 16)};
}
constexpr SavedList bits8(int at, int elements) {
    return {make_bit(SavedValue::Type::bit8, at, 0), static_cast<std::int16_t>(elements * 8)};
}
constexpr SavedList sys_bits(int at, int elements) {
    return {make_bit(SavedValue::Type::sys_bit, at, 0), static_cast<std::int16_t>(elements * 8)};
}

constexpr SavedTable table(SavedValue first, int rows, int columns) {
    return {first, static_cast<std::int16_t>(rows), static_cast<std::int16_t>(columns),
            static_cast<std::int16_t>(columns * element_count(first.type))};
}
/// Returns a table of bits in which each row takes up `elements` elements.
constexpr SavedTable bit_table(int at, int rows, int elements) {
    return {save_flag(at, 0), static_cast<std::int16_t>(rows),
            static_cast<std::int16_t>(elements * 16), static_cast<std::int16_t>(elements)};
}

}  // namespace saved

constexpr SavedValue SavedList::operator[](int i) const {
    if (i < 0 || i >= count) return {};
    SavedValue found = first;
    if (saved::is_bit(first.type)) {
        const int bits_per_element = first.type == SavedValue::Type::bit16 ? 16 : 8;
        found.index = static_cast<std::int16_t>(first.index + i / bits_per_element);
        found.bit = static_cast<std::int16_t>(i % bits_per_element);
        return found;
    }
    found.index = static_cast<std::int16_t>(first.index + i * step);
    if (first.type == SavedValue::Type::i32)
        found.high_index = static_cast<std::int16_t>(first.high_index + i * step);
    return found;
}

constexpr SavedList SavedTable::operator[](int row) const {
    if (row < 0 || row >= rows) return {};
    SavedValue start = first;
    start.index = static_cast<std::int16_t>(first.index + row * row_step);
    return saved::list(start, columns);
}

}  // namespace seirinki

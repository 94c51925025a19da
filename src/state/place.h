#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;
struct SavedGame;

/// The location of a value in the saved data, and its type. `state/save_map.h` has a name for each
/// location. Use `get`, `set` and `add` to read and change the value.
struct Place {
    enum class Form : std::uint8_t {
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

    Form form = Form::none;
    std::int16_t at = -1;  ///< index of the first element
    /// Index of the element with the upper half of the value, or number of the bit.
    std::int16_t more = -1;
};

/// The location of a 48-bit or 64-bit value. It is stored in consecutive elements, the lowest part
/// first.
struct WidePlace {
    std::int16_t at = -1;
    std::int16_t elements = 0;
};

/// A list of locations with the same type, for example `get(app, place::hp[character])`. An index
/// outside the list gives an empty location: reading it returns 0, and writing to it does nothing.
struct PlaceList {
    Place first;
    std::int16_t count = 0;
    std::int16_t step = 1;  ///< distance between two locations in elements; 0 for bits

    constexpr Place operator[](int i) const;
};

/// A table of locations with the same type, for example `get(app, place::element_rank(element,
/// character))`.
struct PlaceTable {
    Place first;
    std::int16_t rows = 0, columns = 0;
    std::int16_t row_step = 0;  ///< distance between two rows in elements

    constexpr Place operator()(int row, int column) const { return (*this)[row][column]; }
    constexpr PlaceList operator[](int row) const;
};

int get(const GameLib& app, Place place);
std::int64_t get(const GameLib& app, WidePlace place);
/// Like the functions above, but for a save that isn't being played. Values in the system record
/// read as 0.
int get(const SavedGame& game, Place place);
std::int64_t get(const SavedGame& game, WidePlace place);

/// Stores `value`. If it doesn't fit, only its lowest bits are stored.
void set(GameLib& app, Place place, int value);
void set(GameLib& app, WidePlace place, std::int64_t value);

/// Adds `value` to the stored value. If the sum doesn't fit, only its lowest bits are stored, so
/// callers have to check the limits.
void add(GameLib& app, Place place, int value);
void add(GameLib& app, WidePlace place, std::int64_t value);

namespace place {

constexpr Place make(Place::Form form, int at, int more = -1) {
    return {form, static_cast<std::int16_t>(at), static_cast<std::int16_t>(more)};
}

// Elements of `scr_hensu`, 16 bits each. Any index is allowed; reading outside the array returns 0.
constexpr Place save16(int at) { return make(Place::Form::i16, at); }
constexpr Place save_u16(int at) { return make(Place::Form::u16, at); }
constexpr Place save32(int low, int high) { return make(Place::Form::i32, low, high); }
constexpr Place save32(int at) { return save32(at, at + 1); }
constexpr WidePlace save48(int at) { return {static_cast<std::int16_t>(at), 3}; }
constexpr WidePlace save64(int at) { return {static_cast<std::int16_t>(at), 4}; }
constexpr Place save_flag(int at, int bit) { return make(Place::Form::bit16, at, bit); }

// Elements of `scr_flg`, 8 bits each.
constexpr Place save_byte(int at) { return make(Place::Form::i8, at); }
constexpr Place save_u8(int at) { return make(Place::Form::u8, at); }

// Bytes of `sys_save`.
constexpr Place sys_byte(int at) { return make(Place::Form::sys_i8, at); }
constexpr Place sys_u8(int at) { return make(Place::Form::sys_u8, at); }
constexpr Place sys16(int at) { return make(Place::Form::sys_i16, at); }
constexpr Place sys_u16(int at) { return make(Place::Form::sys_u16, at); }
constexpr Place sys32(int at) { return make(Place::Form::sys_i32, at); }

/// Returns how many elements a value of this type takes up.
constexpr int elements_of(Place::Form form) {
    switch (form) {
        case Place::Form::none:
            return 0;
        case Place::Form::i32:
        case Place::Form::sys_i16:
        case Place::Form::sys_u16:
            return 2;
        case Place::Form::sys_i32:
            return 4;
        default:
            return 1;
    }
}

constexpr PlaceList list(Place first, int count) {
    return {first, static_cast<std::int16_t>(count),
            static_cast<std::int16_t>(elements_of(first.form))};
}
/// Returns a list of 32-bit values whose upper halves are stored in a separate list.
constexpr PlaceList list32(int low, int high, int count) {
    return {save32(low, high), static_cast<std::int16_t>(count), 1};
}
/// Returns a list of all bits in the `elements` elements that start at `at`. Bits are counted from
/// 0.
constexpr PlaceList bits16(int at, int elements) {
    return {save_flag(at, 0), static_cast<std::int16_t>(elements * 16), 0};
}
constexpr PlaceList bits8(int at, int elements) {
    return {make(Place::Form::bit8, at, 0), static_cast<std::int16_t>(elements * 8), 0};
}
constexpr PlaceList sys_bits(int at, int elements) {
    return {make(Place::Form::sys_bit, at, 0), static_cast<std::int16_t>(elements * 8), 0};
}

constexpr PlaceTable table(Place first, int rows, int columns) {
    return {first, static_cast<std::int16_t>(rows), static_cast<std::int16_t>(columns),
            static_cast<std::int16_t>(columns * elements_of(first.form))};
}
/// Returns a table of bits in which each row takes up `elements` elements.
constexpr PlaceTable bit_table(int at, int rows, int elements) {
    return {save_flag(at, 0), static_cast<std::int16_t>(rows),
            static_cast<std::int16_t>(elements * 16), static_cast<std::int16_t>(elements)};
}

}  // namespace place

constexpr Place PlaceList::operator[](int i) const {
    if (i < 0 || i >= count) return {};
    Place found = first;
    if (step == 0) {
        const int width = first.form == Place::Form::bit16 ? 16 : 8;
        found.at = static_cast<std::int16_t>(first.at + i / width);
        found.more = static_cast<std::int16_t>(i % width);
        return found;
    }
    found.at = static_cast<std::int16_t>(first.at + i * step);
    if (first.form == Place::Form::i32)
        found.more = static_cast<std::int16_t>(first.more + i * step);
    return found;
}

constexpr PlaceList PlaceTable::operator[](int row) const {
    if (row < 0 || row >= rows) return {};
    Place start = first;
    start.at = static_cast<std::int16_t>(first.at + row * row_step);
    const bool bits = first.form == Place::Form::bit16;
    return {start, columns, static_cast<std::int16_t>(bits ? 0 : place::elements_of(first.form))};
}

}  // namespace seirinki

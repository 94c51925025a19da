/*
 * Turns a small location descriptor into a read or write of the save arrays. The `type` of a
 * location selects both the array (`scr_hensu`, `scr_flg` or `sys_save`) and the accessor that
 * decodes the element. Reads through `GameLib` handle the system record first and pass other types
 * on to the `SavedGame` overload. `add` is a `get` followed by a `set`, so it follows the same
 * type rules as both.
 */
#include "state/saved_value.h"

#include "state/game_lib.h"
#include "state/packed.h"

namespace seirinki {

using Type = SavedValue::Type;

namespace {
constexpr int kOneElement = 1;                       ///< a flag is a bit of a single element
constexpr int kSize8 = 1, kSize16 = 2, kSize32 = 4;  ///< sizes of values in bytes
}  // namespace

int get(const SavedGame& game, SavedValue variable) {
    const int index = variable.index;
    switch (variable.type) {
        case Type::i16:
            return short_get(game.scr_hensu, index);
        case Type::u16:
            // The elements are signed, so the mask undoes the sign extension: a stored -1 reads as
            // 65535.
            return short_get(game.scr_hensu, index) & 0xFFFF;
        case Type::i32:
            // The halves have separate indices because `list32` keeps the upper halves in a list
            // of their own.
            return sint_get2(game.scr_hensu, index, variable.high_index);
        case Type::bit16:  // `sint_bit_get` numbers the bits from 1
            return sint_bit_get(game.scr_hensu, index, kOneElement, variable.bit + 1);
        case Type::i8:
            // The cast restores the sign: a byte of 0xFF reads as -1 here, but as 255 for `u8`.
            return static_cast<std::int8_t>(bdat_get(game.scr_flg, index, kSize8));
        case Type::u8:
            return bdat_get(game.scr_flg, index, kSize8);
        case Type::bit8:
            return byte_bit_get(game.scr_flg, index, kOneElement, variable.bit);
        // Reached by empty locations and by the `sys_` types, whose array isn't part of
        // `SavedGame`.
        default:
            return 0;
    }
}

int get(const GameLib& app, SavedValue variable) {
    const int index = variable.index;
    switch (variable.type) {
        case Type::sys_i8:
            return static_cast<std::int8_t>(bdat_get(app.sys_save, index, kSize8));
        case Type::sys_u8:
            return bdat_get(app.sys_save, index, kSize8);
        case Type::sys_i16:
            return static_cast<std::int16_t>(bdat_get(app.sys_save, index, kSize16));
        case Type::sys_u16:
            return bdat_get(app.sys_save, index, kSize16);
        case Type::sys_i32:
            return bdat_get(app.sys_save, index, kSize32);
        case Type::sys_bit:
            return byte_bit_get(app.sys_save, index, kOneElement, variable.bit);
        default:
            // The cast selects the other overload. Without it, this function would call itself
            // forever.
            return get(static_cast<const SavedGame&>(app), variable);
    }
}

void set(GameLib& app, SavedValue variable, int value) {
    const int index = variable.index;
    switch (variable.type) {
        // `SavedList` returns an empty location for an index outside the list, so such a write
        // ends here.
        case Type::none:
            return short_set(app.scr_hensu, -1, value);  // logs the error and does nothing else
        // Signed and unsigned types share a case because the stored bits are the same; the sign
        // matters only in `get`.
        case Type::i16:
        case Type::u16:
            return short_set(app.scr_hensu, index, value);
        case Type::i32:
            return sint_set2(app.scr_hensu, index, variable.high_index, value);
        case Type::bit16:  // `sint_bit_set` numbers the bits from 1
            // Any nonzero value sets the bit, so 2 stores 1.
            return sint_bit_set(app.scr_hensu, index, kOneElement, variable.bit + 1, value != 0);
        case Type::i8:
        case Type::u8:
            return bdat_set(app.scr_flg, index, value, kSize8);
        case Type::bit8:
            return byte_bit_set(app.scr_flg, index, kOneElement, variable.bit, value != 0);
        case Type::sys_i8:
        case Type::sys_u8:
            return bdat_set(app.sys_save, index, value, kSize8);
        case Type::sys_i16:
        case Type::sys_u16:
            return bdat_set(app.sys_save, index, value, kSize16);
        case Type::sys_i32:
            return bdat_set(app.sys_save, index, value, kSize32);
        case Type::sys_bit:
            return byte_bit_set(app.sys_save, index, kOneElement, variable.bit, value != 0);
    }
}

namespace {
constexpr int k48BitElements = 3;  ///< number of elements of a 48-bit value; others have 64 bits
}

std::int64_t get(const SavedGame& game, WideSavedValue variable) {
    // Any count other than 3 takes the 64-bit path, including the default of 0.
    return variable.elements == k48BitElements ? slong_get(game.scr_hensu, variable.index)
                                               : sint64_get(game.scr_hensu, variable.index);
}
std::int64_t get(const GameLib& app, WideSavedValue variable) {
    return get(static_cast<const SavedGame&>(app), variable);
}

void set(GameLib& app, WideSavedValue variable, std::int64_t value) {
    if (variable.elements == k48BitElements) return slong_set(app.scr_hensu, variable.index, value);
    sint64_set(app.scr_hensu, variable.index, value);
}

// The sum is formed in 64 bits because signed `int` overflow is undefined. The cast then wraps it:
// 2147483647 + 1 becomes -2147483648. Narrower types are cut in `set`, so an `i8` of 127 plus 1
// reads back as -128. Adding 1 to a set bit leaves it set.
void add(GameLib& app, SavedValue variable, int value) {
    set(app, variable, static_cast<int>(std::int64_t{get(app, variable)} + value));
}
void add(GameLib& app, WideSavedValue variable, std::int64_t value) {
    // No wider type is at hand here, so the addition is unsigned, where wrapping is well defined.
    const auto sum =
        static_cast<std::uint64_t>(get(app, variable)) + static_cast<std::uint64_t>(value);
    set(app, variable, static_cast<std::int64_t>(sum));
}

}  // namespace seirinki

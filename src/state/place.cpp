/*
 * Reads and changes saved values through a `Place` or `WidePlace`. The form of a `Place` selects
 * the array and the function of `state/packed.h` that does the work. The `GameLib` overload of
 * `get` handles the system forms itself and passes the others to the `SavedGame` overload. `add`
 * is a `get` followed by a `set`, so its result is cut to size in the same way.
 */
#include "state/place.h"

#include "state/game_lib.h"
#include "state/packed.h"

namespace seirinki {

using Form = Place::Form;

int get(const SavedGame& game, Place place) {
    const auto& [form, at, more] = place;
    switch (form) {
        case Form::i16:
            return short_get(game.scr_hensu, at);
        case Form::u16:
            // The mask undoes the sign extension of `short_get`: a stored 0xFFFF gives 65,535
            // instead of −1.
            return short_get(game.scr_hensu, at) & 0xFFFF;
        case Form::i32:
            return sint_get2(game.scr_hensu, at, more);
        case Form::bit16:
            // A `Place` counts bits from 0 but `sint_bit_get` from 1, hence the + 1. The length is
            // 1 because `at` is already the element that holds the bit.
            return sint_bit_get(game.scr_hensu, at, 1, more + 1);
        case Form::i8:
            // `bdat_get` returns a single byte as 0 to 255; the cast turns 255 back into −1.
            return static_cast<std::int8_t>(bdat_get(game.scr_flg, at, 1));
        case Form::u8:
            return bdat_get(game.scr_flg, at, 1);
        case Form::bit8:
            return byte_bit_get(game.scr_flg, at, 1, more);
        default:
            return 0;
    }
}

int get(const GameLib& app, Place place) {
    const auto& [form, at, more] = place;
    switch (form) {
        case Form::sys_i8:
            return static_cast<std::int8_t>(bdat_get(app.sys_save, at, 1));
        case Form::sys_u8:
            return bdat_get(app.sys_save, at, 1);
        case Form::sys_i16:
            return static_cast<std::int16_t>(bdat_get(app.sys_save, at, 2));
        case Form::sys_u16:
            return bdat_get(app.sys_save, at, 2);
        case Form::sys_i32:
            return bdat_get(app.sys_save, at, 4);
        case Form::sys_bit:
            return byte_bit_get(app.sys_save, at, 1, more);
        default:
            // The cast selects the other overload; without it, this function would call itself
            // endlessly.
            return get(static_cast<const SavedGame&>(app), place);
    }
}

void set(GameLib& app, Place place, int value) {
    const auto& [form, at, more] = place;
    switch (form) {
        case Form::none:
            return short_set(app.scr_hensu, -1, value);  // logs the error and does nothing else
        case Form::i16:
        // Signed and unsigned forms share a branch, since both store the same low bits; only
        // reading tells them apart.
        case Form::u16:
            return short_set(app.scr_hensu, at, value);
        case Form::i32:
            return sint_set2(app.scr_hensu, at, more, value);
        case Form::bit16:
            return sint_bit_set(app.scr_hensu, at, 1, more + 1, value != 0);
        case Form::i8:
        case Form::u8:
            return bdat_set(app.scr_flg, at, value, 1);
        case Form::bit8:
            return byte_bit_set(app.scr_flg, at, 1, more, value != 0);
        case Form::sys_i8:
        case Form::sys_u8:
            return bdat_set(app.sys_save, at, value, 1);
        case Form::sys_i16:
        case Form::sys_u16:
            return bdat_set(app.sys_save, at, value, 2);
        case Form::sys_i32:
            return bdat_set(app.sys_save, at, value, 4);
        case Form::sys_bit:
            // Any value but 0 sets the bit, so 2 counts as on although its lowest bit is 0.
            return byte_bit_set(app.sys_save, at, 1, more, value != 0);
    }
}

std::int64_t get(const SavedGame& game, WidePlace place) {
    return place.elements == 3 ? slong_get(game.scr_hensu, place.at)
                               : sint64_get(game.scr_hensu, place.at);
}
std::int64_t get(const GameLib& app, WidePlace place) {
    return get(static_cast<const SavedGame&>(app), place);
}

void set(GameLib& app, WidePlace place, std::int64_t value) {
    if (place.elements == 3) return slong_set(app.scr_hensu, place.at, value);
    sint64_set(app.scr_hensu, place.at, value);
}

// The sum is formed in 64 bits, where two 32-bit numbers can't overflow, and then cut:
// 2,147,483,647 + 1 stores −2,147,483,648 in a 32-bit place.
void add(GameLib& app, Place place, int value) {
    set(app, place, static_cast<int>(std::int64_t{get(app, place)} + value));
}
void add(GameLib& app, WidePlace place, std::int64_t value) {
    // No wider type is at hand here, so the sum is unsigned: it wraps round, whereas signed
    // overflow would be undefined.
    const auto sum =
        static_cast<std::uint64_t>(get(app, place)) + static_cast<std::uint64_t>(value);
    set(app, place, static_cast<std::int64_t>(sum));
}

}  // namespace seirinki

#include "state/saved_value.h"

#include "state/game_lib.h"
#include "state/packed.h"

namespace seirinki {

using Form = SavedValue::Type;

int get(const SavedGame& game, SavedValue variable) {
    const auto& [form, index, second_index] = variable;
    switch (form) {
        case Form::i16:
            return short_get(game.scr_hensu, index);
        case Form::u16:
            return short_get(game.scr_hensu, index) & 0xFFFF;
        case Form::i32:
            return sint_get2(game.scr_hensu, index, second_index);
        case Form::bit16:
            return sint_bit_get(game.scr_hensu, index, 1, second_index + 1);
        case Form::i8:
            return static_cast<std::int8_t>(bdat_get(game.scr_flg, index, 1));
        case Form::u8:
            return bdat_get(game.scr_flg, index, 1);
        case Form::bit8:
            return byte_bit_get(game.scr_flg, index, 1, second_index);
        default:
            return 0;
    }
}

int get(const GameLib& app, SavedValue variable) {
    const auto& [form, index, second_index] = variable;
    switch (form) {
        case Form::sys_i8:
            return static_cast<std::int8_t>(bdat_get(app.sys_save, index, 1));
        case Form::sys_u8:
            return bdat_get(app.sys_save, index, 1);
        case Form::sys_i16:
            return static_cast<std::int16_t>(bdat_get(app.sys_save, index, 2));
        case Form::sys_u16:
            return bdat_get(app.sys_save, index, 2);
        case Form::sys_i32:
            return bdat_get(app.sys_save, index, 4);
        case Form::sys_bit:
            return byte_bit_get(app.sys_save, index, 1, second_index);
        default:
            return get(static_cast<const SavedGame&>(app), variable);
    }
}

void set(GameLib& app, SavedValue variable, int value) {
    const auto& [form, index, second_index] = variable;
    switch (form) {
        case Form::none:
            return short_set(app.scr_hensu, -1, value);  // logs the error and does nothing else
        case Form::i16:
        case Form::u16:
            return short_set(app.scr_hensu, index, value);
        case Form::i32:
            return sint_set2(app.scr_hensu, index, second_index, value);
        case Form::bit16:
            return sint_bit_set(app.scr_hensu, index, 1, second_index + 1, value != 0);
        case Form::i8:
        case Form::u8:
            return bdat_set(app.scr_flg, index, value, 1);
        case Form::bit8:
            return byte_bit_set(app.scr_flg, index, 1, second_index, value != 0);
        case Form::sys_i8:
        case Form::sys_u8:
            return bdat_set(app.sys_save, index, value, 1);
        case Form::sys_i16:
        case Form::sys_u16:
            return bdat_set(app.sys_save, index, value, 2);
        case Form::sys_i32:
            return bdat_set(app.sys_save, index, value, 4);
        case Form::sys_bit:
            return byte_bit_set(app.sys_save, index, 1, second_index, value != 0);
    }
}

std::int64_t get(const SavedGame& game, WideSavedValue variable) {
    return variable.elements == 3 ? slong_get(game.scr_hensu, variable.index)
                                  : sint64_get(game.scr_hensu, variable.index);
}
std::int64_t get(const GameLib& app, WideSavedValue variable) {
    return get(static_cast<const SavedGame&>(app), variable);
}

void set(GameLib& app, WideSavedValue variable, std::int64_t value) {
    if (variable.elements == 3) return slong_set(app.scr_hensu, variable.index, value);
    sint64_set(app.scr_hensu, variable.index, value);
}

void add(GameLib& app, SavedValue variable, int value) {
    set(app, variable, static_cast<int>(std::int64_t{get(app, variable)} + value));
}
void add(GameLib& app, WideSavedValue variable, std::int64_t value) {
    const auto sum =
        static_cast<std::uint64_t>(get(app, variable)) + static_cast<std::uint64_t>(value);
    set(app, variable, static_cast<std::int64_t>(sum));
}

}  // namespace seirinki

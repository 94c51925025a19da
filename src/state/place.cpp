#include "state/place.h"

#include <string>

#include "runtime/log.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

using Form = Place::Form;

void report(int at) {
    rt::log_once("a value was written outside the save areas, at " + std::to_string(at));
}

template <class Elements>
int read(const Elements& elements, int at) {
    return at >= 0 && at < static_cast<int>(elements.size()) ? elements[at] : 0;
}

template <class Elements>
void write(Elements& elements, int at, int value) {
    if (at < 0 || at >= static_cast<int>(elements.size())) return report(at);
    elements[at] = static_cast<typename Elements::value_type>(value);
}

template <class Elements>
void write_bit(Elements& elements, int at, int bit, bool on) {
    const int old = read(elements, at);
    write(elements, at, on ? old | 1 << bit : old & ~(1 << bit));
}

/// Bytes of the system record, the lowest first.
unsigned read_bytes(const GameLib& app, int at, int count) {
    unsigned value = 0;
    for (int i = 0; i < count; ++i) value |= (read(app.sys_save, at + i) & 0xFFu) << 8 * i;
    return value;
}

void write_bytes(GameLib& app, int at, int count, int value) {
    for (int i = 0; i < count; ++i) write(app.sys_save, at + i, value >> 8 * i);
}

}  // namespace

int get(const GameLib& app, Place place) {
    const auto& [form, at, more] = place;
    switch (form) {
        case Form::none:
            return 0;
        case Form::i16:
            return read(app.scr_hensu, at);
        case Form::u16:
            return read(app.scr_hensu, at) & 0xFFFF;
        case Form::i32:
            return static_cast<int>((read(app.scr_hensu, at) & 0xFFFFu) |
                                    (read(app.scr_hensu, more) & 0xFFFFu) << 16);
        case Form::bit16:
            return read(app.scr_hensu, at) >> more & 1;
        case Form::i8:
            return read(app.scr_flg, at);
        case Form::u8:
            return read(app.scr_flg, at) & 0xFF;
        case Form::bit8:
            return read(app.scr_flg, at) >> more & 1;
        case Form::sys_i8:
            return read(app.sys_save, at);
        case Form::sys_u8:
            return read(app.sys_save, at) & 0xFF;
        case Form::sys_i16:
            return static_cast<std::int16_t>(read_bytes(app, at, 2));
        case Form::sys_u16:
            return static_cast<int>(read_bytes(app, at, 2));
        case Form::sys_i32:
            return static_cast<int>(read_bytes(app, at, 4));
        case Form::sys_bit:
            return read(app.sys_save, at) >> more & 1;
    }
    return 0;
}

void set(GameLib& app, Place place, int value) {
    const auto& [form, at, more] = place;
    switch (form) {
        case Form::none:
            return report(at);
        case Form::i16:
        case Form::u16:
            return write(app.scr_hensu, at, value);
        case Form::i32:
            write(app.scr_hensu, at, value);
            return write(app.scr_hensu, more, value >> 16);
        case Form::bit16:
            return write_bit(app.scr_hensu, at, more, value != 0);
        case Form::i8:
        case Form::u8:
            return write(app.scr_flg, at, value);
        case Form::bit8:
            return write_bit(app.scr_flg, at, more, value != 0);
        case Form::sys_i8:
        case Form::sys_u8:
            return write(app.sys_save, at, value);
        case Form::sys_i16:
        case Form::sys_u16:
            return write_bytes(app, at, 2, value);
        case Form::sys_i32:
            return write_bytes(app, at, 4, value);
        case Form::sys_bit:
            return write_bit(app.sys_save, at, more, value != 0);
    }
}

std::int64_t get(const GameLib& app, WidePlace place) {
    std::uint64_t value = 0;
    for (int i = 0; i < place.elements; ++i)
        value |= (read(app.scr_hensu, place.at + i) & std::uint64_t{0xFFFF}) << 16 * i;
    return static_cast<std::int64_t>(value);
}

void set(GameLib& app, WidePlace place, std::int64_t value) {
    for (int i = 0; i < place.elements; ++i)
        write(app.scr_hensu, place.at + i, static_cast<int>(value >> 16 * i & 0xFFFF));
}

void add(GameLib& app, Place place, int value) { set(app, place, get(app, place) + value); }
void add(GameLib& app, WidePlace place, std::int64_t value) {
    set(app, place, get(app, place) + value);
}

}  // namespace seirinki

#include "core/list_cursor.h"

#include <algorithm>

#include "input/drag.h"
#include "input/keys.h"
#include "platform/sound.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

int next_in_list(int current, int count, bool back, bool forward) {
    if (back) return current > 0 ? current - 1 : count - 1;
    if (forward) return current + 1 < count ? current + 1 : 0;
    return current;
}

/// Returns the new position of the cursor in a list in which left and right move through all rows:
/// after the last item of a row comes the first item of the next row.
int next_in_rows(const Selection& list, std::int64_t keys) {
    const int current = list.selNum, count = list.selMax, width = std::max(1, list.selXlen);
    if (keys & kLeft) return current > 0 ? current - 1 : count - 1;
    if (keys & kRight) return current + 1 < count ? current + 1 : 0;
    if (keys & kDown) return current + width < count ? current + width : 0;
    if (keys & kUp) return current >= width ? current - width : count - 1;
    return current;
}

/// Returns the new position of the cursor in a list in which left and right wrap around within the
/// row, and up and down within the column.
int next_in_wrapped_rows(const Selection& list, std::int64_t keys) {
    const int current = list.selNum, count = list.selMax, width = std::max(1, list.selXlen);
    const int first = current / width * width, last = std::min(first + width, count) - 1;
    if (keys & kLeft) return current > first ? current - 1 : last;
    if (keys & kRight) return current < last ? current + 1 : first;
    const int column = current % width;
    if (keys & kDown) return current + width < count ? current + width : column;
    if (!(keys & kUp)) return current;
    if (current >= width) return current - width;
    const int bottom = (count - 1) / width * width + column;
    return bottom < count ? bottom : bottom - width;
}

}  // namespace

void key_proc(GameLib& app) {
    // A held key repeats when its counter exceeds `delay`. The counter then continues from
    // `next_start`, so the following repeats come sooner.
    struct Repeat {
        int delay, next_start;
    };
    constexpr Repeat kConfirmKey{32, 30}, kOtherKeys{11, 4};
    app.joyCnt = app.joyNowTrg;
    if (app.joy && app.joy == app.joy_mem) {
        const Repeat repeat = app.joy & kSelect ? kConfirmKey : kOtherKeys;
        ++app.joyCnt_cnt;
        if (app.joyCnt_cnt > repeat.delay) {
            app.joyCnt_cnt = repeat.next_start;
            app.joyCnt = app.joy;
        }
    } else if (!app.not_flip_cnt && !app.joy_wait) {
        app.joy_mem = app.joy;
        app.joyCnt_cnt = 0;
    }
    const bool list_moves = drag_button_stat_chk(app, 0) || drag_button_stat_chk(app, 1) ||
                            drag_button_stat_chk(app, 2);
    if (!(app.joy & kSelect) || !list_moves) return;
    for (std::int64_t* mask : {&app.joyCnt, &app.joy, &app.joyTrg, &app.joyNowTrg}) {
        *mask &= ~kSelect;
    }
}

int next_selection(const Selection& list, std::int64_t keys) {
    if (list.selMax <= 0) return list.selNum;
    switch (list.selVec) {
        case kVerticalList:
            return next_in_list(list.selNum, list.selMax, keys & kUp, keys & kDown);
        case kGrid:
            return list.selLoopMode ? next_in_wrapped_rows(list, keys) : next_in_rows(list, keys);
        case kDiagonalList:
            return next_in_list(list.selNum, list.selMax, keys & (kUp | kRight),
                                keys & (kDown | kLeft));
        default:
            return next_in_list(list.selNum, list.selMax, keys & kLeft, keys & kRight);
    }
}

int sel_ctrl(GameLib& app) {
    const int next = next_selection(app, app.joyCnt);
    if (next != app.selNum) snd_req_sub(app, sound::cursor, kChannelEffect);
    app.selNum = next;
    return next;
}

}  // namespace seirinki

#include "core/selection.h"

#include <algorithm>

#include "input/drag.h"
#include "input/keys.h"
#include "platform/sound.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

int in_list(int now, int count, bool back, bool on) {
    if (back) return now > 0 ? now - 1 : count - 1;
    if (on) return now + 1 < count ? now + 1 : 0;
    return now;
}

/// Returns the new position of the cursor in a list in which left and right move through all rows:
/// after the last item of a row comes the first item of the next row.
int in_rows(const Selection& list, std::int64_t keys) {
    const int now = list.selNum, count = list.selMax, width = std::max(1, list.selXlen);
    if (keys & kLeft) return now > 0 ? now - 1 : count - 1;
    if (keys & kRight) return now + 1 < count ? now + 1 : 0;
    if (keys & kDown) return now + width < count ? now + width : 0;
    if (keys & kUp) return now >= width ? now - width : count - 1;
    return now;
}

/// Returns the new position of the cursor in a list in which left and right wrap around within the
/// row, and up and down within the column.
int in_closed_rows(const Selection& list, std::int64_t keys) {
    const int now = list.selNum, count = list.selMax, width = std::max(1, list.selXlen);
    const int first = now / width * width, last = std::min(first + width, count) - 1;
    if (keys & kLeft) return now > first ? now - 1 : last;
    if (keys & kRight) return now < last ? now + 1 : first;
    const int column = now % width;
    if (keys & kDown) return now + width < count ? now + width : column;
    if (!(keys & kUp)) return now;
    if (now >= width) return now - width;
    const int bottom = (count - 1) / width * width + column;
    return bottom < count ? bottom : bottom - width;
}

}  // namespace

void key_proc(GameLib& app) {
    app.joyCnt = app.joyNowTrg;
    if (app.joy && app.joy == app.joy_mem) {
        const bool confirming = app.joy & kSelect;
        const int patience = confirming ? 32 : 11;
        if (++app.joyCnt_cnt > patience) {
            app.joyCnt_cnt = confirming ? 30 : 4;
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
        case 0:
            return in_list(list.selNum, list.selMax, keys & kUp, keys & kDown);
        case 2:
            return list.selLoopMode ? in_closed_rows(list, keys) : in_rows(list, keys);
        case 3:
            return in_list(list.selNum, list.selMax, keys & (kUp | kRight), keys & (kDown | kLeft));
        default:
            return in_list(list.selNum, list.selMax, keys & kLeft, keys & kRight);
    }
}

int sel_ctrl(GameLib& app) {
    const int next = next_selection(app, app.joyCnt);
    if (next != app.selNum) snd_req_sub(app, sound::cursor, kChannelEffect);
    return app.selNum = next;
}

}  // namespace seirinki
